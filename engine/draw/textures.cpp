#include "engine/draw/textures.h"

#include "engine/base/log.h"
#include "engine/draw/paint.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

constexpr double kKeptSeconds = 20;
constexpr int64_t kSpareInPictures = 4;

void MakeGrey(std::vector<uint32_t>& pixels) {
  const auto weight = [](unsigned rgb) { return static_cast<uint32_t>(Greyed(Color::Hex(rgb)).r * 1024); };
  const uint32_t red = weight(0xff0000), green = weight(0x00ff00), blue = weight(0x0000ff);
  for (uint32_t& pixel : pixels) {
    const uint32_t light = ((pixel >> 16 & 255) * red + (pixel >> 8 & 255) * green + (pixel & 255) * blue) / 1024;
    pixel = (pixel & 0xff000000) | light * 0x010101;
  }
}

}  // namespace

void SetLook(SDL_Texture* texture, SDL_BlendMode blend, SDL_Color tint) {
  SDL_SetTextureBlendMode(texture, blend);
  SDL_SetTextureColorMod(texture, tint.r, tint.g, tint.b);
  SDL_SetTextureAlphaMod(texture, tint.a);
}

PageTexture Textures::Of(const Page& page, int level, bool grey) {
  Copy& copy = copies_[{&page, level, grey}];
  if (copy.version != page.Version()) Fill(copy, page, level, grey);
  copy.lastUse = Clock::RealTime();
  return {copy.texture.get(), copy.edition};
}

void Textures::Fill(Copy& copy, const Page& page, int level, bool grey) {
  copy.version = page.Version();
  copy.edition = ++editions_;
  if (const glm::ivec2 size = page.Size() >> level; size != copy.size) {
    copy.size = size;
    copy.texture.reset(
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, size.x, size.y));
    if (!copy.texture) LogOnce(fmt::format("no texture of {} by {} pixels: {}", size.x, size.y, SDL_GetError()));
  }
  if (!copy.texture) return;
  std::vector<uint32_t> pixels = page.LevelPixels(level);
  if (grey) MakeGrey(pixels);
  SDL_SetTextureScaleMode(copy.texture.get(), SDL_ScaleModeLinear);
  SDL_UpdateTexture(copy.texture.get(), nullptr, pixels.data(), copy.size.x * 4);
}

void Textures::DropUnused(glm::ivec2 picture) {
  const double now = Clock::RealTime();
  std::erase_if(copies_, [&](const auto& entry) { return now - entry.second.lastUse > kKeptSeconds; });
  // Glyph pages and ready frames, which come in one level, keep budgets of their own.
  std::multimap<double, Key, std::greater<>> spare;
  for (const auto& [key, copy] : copies_) {
    if (copy.lastUse < now && std::get<const Page*>(key)->Levels() > 1) spare.emplace(copy.lastUse, key);
  }
  int64_t room = kSpareInPictures * picture.x * picture.y;
  for (const auto& [lastUse, key] : spare) {
    room -= copies_.at(key).size.x * copies_.at(key).size.y;
    if (room < 0) copies_.erase(key);
  }
}

}  // namespace ember
