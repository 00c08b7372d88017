// Content by name. Every callback comes in a later frame, with none for a name that has no asset.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/store/assets.h"
#include "game/core/locator.h"

namespace ember {

// The completed loads by name. Local content holds no memory for a load, so a handle is no more than a count.
class LoadHistory {
 public:
  void Add(const std::string& name) { ++aohMap[name]; }
  bool Contains(const std::string& name) const { return aohMap.contains(name); }
  // Gives the number of handles released.
  int Release(const std::string& name);

 private:
  std::map<std::string, int> aohMap;
};

struct AssetLoadManager {
  static AssetLoadManager& Instance();
  LoadHistory loadHistory;
};

class AssetLoadSystem : public IFSystem {
 public:
  // The instance arrives at the top level of the scene.
  void InstantiateAsync(const std::string& name, std::function<void(Ref<Object>)> callback) const;

  // The callback's parameter says which kind of asset is meant; a text is named by its path below content/.
  // With `release` the load leaves no handle behind.
  void LoadAssetAsync(const std::string& name, std::function<void(Template)> callback, bool release) const;
  void LoadAssetAsync(const std::string& name, std::function<void(const SoundClip*)> callback, bool release) const;
  void LoadAssetAsync(const std::string& name, std::function<void(std::optional<std::string>)> callback,
                      bool release) const;
};
using ILoadAsssetSystem = AssetLoadSystem;

class UILoadAsssetSystem : public IFSystem {
 public:
  void LoadSprite(const std::string& atlasName, const std::string& spriteName,
                  std::function<void(Sprite)> callback) const;
  // A picture outside the game's atlases, by its address.
  void LoadTexture(const std::string& textureName, std::function<void(Sprite)> callback) const;
  void LoadSpriteAtlas(const std::string& atlasName, std::function<void(bool exists)> callback) const;
};
using IUILoadAsssetSystem = UILoadAsssetSystem;

}  // namespace ember
