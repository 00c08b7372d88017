// A battle makes and drops hundreds of units and effects. Pools keep them hidden and hand them out again, one pool for
// each name: a creature's, or an effect's.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/ordered_map.h"
#include "engine/object/object.h"

namespace ember {

class ObjectPool {
 public:
  // Makes a new element below the holder, which is hidden.
  using Maker = std::function<Ref<Object>(Object& holder)>;

  ObjectPool(Maker make, Object& holder, int defaultCapacity, int maxSize);

  // The one that has waited longest, or a new one: shown, and without a parent. None when all are out.
  Ref<Object> Get();
  // Also takes what it has not made.
  void Return(Ref<Object> element);
  // Destroys those that wait.
  void Clear();
  int Count() const { return static_cast<int>(waiting_.size()); }
  int TotalCreated() const { return totalCreated_; }
  Ref<Object> Holder() const { return holder_; }

 private:
  void MakeOne();

  Maker make_;
  Ref<Object> holder_;
  std::deque<Ref<Object>> waiting_;
  int maxSize_;
  int totalCreated_ = 0;
};

struct PoolInfo {
  std::string PoolName;
  int AvailableCount = 0;
  int TotalCreated = 0;

  std::string ToString() const;
};

class PoolManager : public Component {
 public:
  static constexpr int kUsualCapacity = 10;
  static constexpr int kUsualMaxSize = 200;

  // Of a name that has a pool, it gives that one. Without a parent the holder lies under "PoolRoot".
  ObjectPool& CreatePool(const std::string& name, ObjectPool::Maker make, int defaultCapacity = kUsualCapacity,
                         int maxSize = kUsualMaxSize, Ref<Object> parent = {}, bool keepAcrossScenes = false);
  // Null without one.
  ObjectPool* GetPool(const std::string& name);
  bool HasPool(const std::string& name) const { return pools_.contains(name); }
  Ref<Object> Get(const std::string& name);
  void Return(const std::string& name, Ref<Object> element);
  bool RemovePool(const std::string& name);
  void ClearAllPools();
  OrderedMap<std::string, PoolInfo> GetAllPoolInfo() const;

 private:
  OrderedMap<std::string, std::unique_ptr<ObjectPool>> pools_;
};

}  // namespace ember
