/*
 * Turns the engine's immediate look-ups of objects, templates, sprites, atlases, clips and text
 * files into requests answered through a callback. The functions hand name, callback and loader to
 * one helper, which posts a single task; the loading itself happens inside that task, not at the
 * call.
 */
#include "engine/store/assets.h"

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/sound/sound.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

// The callback comes even when loading throws.
template <class Asset, class Load>
void Later(std::string name, std::function<void(Asset)> arrived, Load load) {
  Post([name = std::move(name), arrived = std::move(arrived), load] {
    // When load throws, this value-initialised asset is what the callback gets: a null pointer,
    // false or an empty optional, depending on the type.
    Asset asset{};
    Guarded(name, [&] { asset = load(name); });
    if (arrived) arrived(std::move(asset));
  });
}

}  // namespace

void InstantiateLater(std::string name, std::function<void(Ref<Object>)> arrived) {
  Later(std::move(name), std::move(arrived), [](std::string_view wanted) { return Instantiate(wanted); });
}

void LoadTemplate(std::string name, std::function<void(Template)> arrived) {
  Later(std::move(name), std::move(arrived), &FindTemplate);
}

void LoadSprite(std::string address, std::function<void(Sprite)> arrived) {
  Later(std::move(address), std::move(arrived), [](std::string_view wanted) { return FindSprite(wanted); });
}

void LoadAtlas(std::string name, std::function<void(bool)> arrived) {
  Later(std::move(name), std::move(arrived), &HasAtlas);
}

void LoadClip(std::string name, std::function<void(const SoundClip*)> arrived) {
  Later(std::move(name), std::move(arrived), &FindClip);
}

void LoadText(std::string path, std::function<void(std::optional<std::string>)> arrived) {
  Later(std::move(path), std::move(arrived), [](std::string_view file) { return ReadFile(ContentFolder() / file); });
}

}  // namespace ember
