/*
 * Passes each request for content to the engine's loaders and wraps the caller's callback so that
 * the finished load is counted by name in one shared LoadHistory. Instances, sprites and atlases
 * are counted before the callback runs, the other assets after it, and not at all when the caller
 * asks for release.
 */
#include "game/framework/asset_systems.h"

#include "engine/base/immortal.h"

namespace ember {
namespace {

LoadHistory& History() { return AssetLoadManager::Instance().loadHistory; }

// The lambda holds copies of name and callback, as it runs after the call has returned. Counting
// first lets the callback already find the load in the history.
template <class Asset>
std::function<void(Asset)> RecordThen(std::string name, std::function<void(Asset)> callback) {
  return [=](Asset asset) {
    History().Add(name);
    callback(asset);
  };
}

template <class Asset>
std::function<void(Asset)> ThenRecord(std::string name, std::function<void(Asset)> callback, bool release) {
  return [=](Asset asset) {
    callback(std::move(asset));
    // The callback runs before the count, so it does not yet see its own load in the history.
    if (!release) History().Add(name);
  };
}

}  // namespace

int LoadHistory::Release(const std::string& name) {
  // Extract removes the whole entry: after three loads of a name the first call gives 3 and the
  // next gives 0.
  const auto entry = aohMap.extract(name);
  return entry ? entry.mapped() : 0;
}

AssetLoadManager& AssetLoadManager::Instance() { return Immortal<AssetLoadManager>(); }

void AssetLoadSystem::InstantiateAsync(const std::string& name, std::function<void(Ref<Object>)> callback) const {
  InstantiateLater(name, RecordThen(name, std::move(callback)));
}

void AssetLoadSystem::LoadAssetAsync(const std::string& name, std::function<void(Template)> callback,
                                     bool release) const {
  LoadTemplate(name, ThenRecord(name, std::move(callback), release));
}

void AssetLoadSystem::LoadAssetAsync(const std::string& name, std::function<void(const SoundClip*)> callback,
                                     bool release) const {
  LoadClip(name, ThenRecord(name, std::move(callback), release));
}

void AssetLoadSystem::LoadAssetAsync(const std::string& name, std::function<void(std::optional<std::string>)> callback,
                                     bool release) const {
  LoadText(name, ThenRecord(name, std::move(callback), release));
}

void UILoadAsssetSystem::LoadSprite(const std::string& atlasName, const std::string& spriteName,
                                    std::function<void(Sprite)> callback) const {
  // The load is counted under the joined name, such as "Common[skill_A]", and Release needs that
  // same text.
  LoadTexture(atlasName + "[" + spriteName + "]", std::move(callback));
}

void UILoadAsssetSystem::LoadTexture(const std::string& textureName, std::function<void(Sprite)> callback) const {
  // The qualifier is needed because the member LoadSprite would hide the free function.
  ember::LoadSprite(textureName, RecordThen(textureName, std::move(callback)));
}

void UILoadAsssetSystem::LoadSpriteAtlas(const std::string& atlasName, std::function<void(bool)> callback) const {
  LoadAtlas(atlasName, RecordThen(atlasName, std::move(callback)));
}

}  // namespace ember
