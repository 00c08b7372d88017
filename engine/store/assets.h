// Content by name, later. Each callback comes in a later frame, in the order of the requests, also for a missing name:
// then with none. Whoever asked may be gone by then, so a callback holds a Ref and tests it.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/draw/sprite.h"
#include "engine/store/template.h"

namespace ember {

struct SoundClip;

// The instance arrives at the top level of the scene.
void InstantiateLater(std::string name, std::function<void(Ref<Object>)> arrived);
void LoadTemplate(std::string name, std::function<void(Template)> arrived);
// "Atlas[name]".
void LoadSprite(std::string address, std::function<void(Sprite)> arrived);
// Its sprites are then found by FindSprite.
void LoadAtlas(std::string name, std::function<void(bool exists)> arrived);
void LoadClip(std::string name, std::function<void(const SoundClip*)> arrived);
// A file below content/, such as "tables/Words.json".
void LoadText(std::string path, std::function<void(std::optional<std::string>)> arrived);

}  // namespace ember
