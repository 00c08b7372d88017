/*
 * Keeps objects for reuse in queues with a name. A pool makes some in advance under an inactive
 * holder, hands out the front of its queue and takes objects back at the end. When none waits it
 * makes another, up to its limit. The manager owns the pools and passes calls on by name; an
 * unknown name yields nothing.
 */
#include "game/level/units/pools.h"

#include "engine/base/log.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<PoolManager> kRegistered("PoolManager");

// An existing root is taken as it is, so `keepAcrossScenes` counts only for the call that makes
// it.
Ref<Object> PoolRoot(bool keepAcrossScenes) {
  for (const Ref<Object>& root : RootObjects()) {
    if (root->Name() == "PoolRoot") return root;
  }
  const Ref<Object> root = Object::Make("PoolRoot");
  if (keepAcrossScenes) KeepAcrossScenes(*root);
  return root;
}

}  // namespace

ObjectPool::ObjectPool(Maker make, Object& holder, int defaultCapacity, int maxSize)
    : make_(std::move(make)), holder_(holder), maxSize_(maxSize) {
  // The holder is switched off before the first elements are made below it, so they are hidden
  // from the start.
  holder.SetActive(false);
  for (int i = 0; i < defaultCapacity; ++i) MakeOne();
}

// The limit applies to all that were made since the last Clear, not to those that wait: with a
// limit of 200 and all 200 handed out, nothing more is made.
void ObjectPool::MakeOne() {
  if (totalCreated_ >= maxSize_) return LogMessage("对象池已达到最大容量 {}，无法创建新对象", maxSize_);
  waiting_.push_back(make_(*holder_));
  ++totalCreated_;
}

// Waiting elements that have been destroyed elsewhere are dropped from the front first, so what is
// handed out exists.
Ref<Object> ObjectPool::Get() {
  while (!waiting_.empty() && !waiting_.front()) waiting_.pop_front();
  if (waiting_.empty()) MakeOne();
  if (waiting_.empty()) return {};
  const Ref<Object> element = waiting_.front();
  waiting_.pop_front();
  element->SetActive(true);
  element->SetParent({});
  return element;
}

void ObjectPool::Return(Ref<Object> element) {
  // An element that already lies under the holder is waiting, and a second entry would hand it out
  // twice.
  if (!element || element->Parent() == holder_) return;
  element->SetParent(holder_);
  element->SetLocalPosition(Vec3(0));
  waiting_.push_back(element);
}

void ObjectPool::Clear() {
  // Only the waiting ones are destroyed; those handed out stay in the scene.
  for (const Ref<Object>& element : std::exchange(waiting_, {})) Destroy(element);
  totalCreated_ = 0;
}

std::string PoolInfo::ToString() const {
  return fmt::format("{}: Available={}, Total={}", PoolName, AvailableCount, TotalCreated);
}

ObjectPool& PoolManager::CreatePool(const std::string& name, ObjectPool::Maker make, int defaultCapacity, int maxSize,
                                    Ref<Object> parent, bool keepAcrossScenes) {
  if (ObjectPool* existing = GetPool(name)) {
    LogWarning("对象池 {} 已存在，返回现有池", name);
    return *existing;
  }
  const Ref<Object> holder = Object::Make("Pool_" + name, parent ? parent : PoolRoot(keepAcrossScenes));
  return *(pools_[name] = std::make_unique<ObjectPool>(std::move(make), *holder, defaultCapacity, maxSize));
}

ObjectPool* PoolManager::GetPool(const std::string& name) {
  const std::unique_ptr<ObjectPool>* pool = pools_.Find(name);
  return pool ? pool->get() : nullptr;
}

Ref<Object> PoolManager::Get(const std::string& name) {
  ObjectPool* pool = GetPool(name);
  return pool ? pool->Get() : nullptr;
}

void PoolManager::Return(const std::string& name, Ref<Object> element) {
  if (ObjectPool* pool = GetPool(name)) pool->Return(element);
}

bool PoolManager::RemovePool(const std::string& name) {
  // The holder is reached through the pool, so it must be destroyed before the entry is erased.
  if (const ObjectPool* pool = GetPool(name)) Destroy(pool->Holder());
  return pools_.erase(name);
}

void PoolManager::ClearAllPools() {
  for (const auto& [name, pool] : pools_) Destroy(pool->Holder());
  pools_.clear();
}

OrderedMap<std::string, PoolInfo> PoolManager::GetAllPoolInfo() const {
  OrderedMap<std::string, PoolInfo> all;
  for (const auto& [name, pool] : pools_) all[name] = {name, pool->Count(), pool->TotalCreated()};
  return all;
}

}  // namespace ember
