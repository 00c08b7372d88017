#include "engine/draw/textures.h"

#include <malloc.h>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/draw/paint.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

constexpr double kKeptSeconds = 20;
// Enough for a scene and a screen over it. Where what is in sight takes more, a little is spared all the same.
constexpr int64_t kHeldInPictures = 7, kLeastSpareInPictures = 1;
constexpr int kLargestReusedBlock = 32 << 20, kMostFreeMemory = 256 << 20;  // bytes

int64_t AreaOf(glm::ivec2 size) { return int64_t{size.x} * size.y; }

void MakeGrey(std::span<uint32_t> pixels) {
  const auto weight = [](unsigned rgb) { return static_cast<uint32_t>(Greyed(Color::Hex(rgb)).r * 1024); };
  const uint32_t red = weight(0xff0000), green = weight(0x00ff00), blue = weight(0x0000ff);
  for (uint32_t& pixel : pixels) {
    const uint32_t light = ((pixel >> 16 & 255) * red + (pixel >> 8 & 255) * green + (pixel & 255) * blue) / 1024;
    pixel = (pixel & 0xff000000) | light * 0x010101;
  }
}

void WritePixels(std::span<uint32_t> into, const Page& page, int level, bool grey) {
  page.WriteLevel(level, into);
  if (grey) MakeGrey(into);
}

}  // namespace

PixelRows PixelsOf(SDL_Texture* texture) {
  void* own = nullptr;
  int pitch = 0;
  if (SDL_LockTexture(texture, nullptr, &own, &pitch) != 0) Fail("{}", SDL_GetError());
  SDL_UnlockTexture(texture);
  PixelRows pixels{.first = static_cast<uint32_t*>(own), .stride = pitch / 4};
  SDL_QueryTexture(texture, nullptr, nullptr, &pixels.size.x, &pixels.size.y);
  return pixels;
}

// Pages come and go all the time. Memory fresh from the system costs several times as much as reading a page into it,
// so the allocator keeps what was freed for the next.
Textures::Textures(SDL_Renderer* renderer, bool software) : renderer_(renderer), software_(software) {
  mallopt(M_MMAP_THRESHOLD, kLargestReusedBlock);
  mallopt(M_TRIM_THRESHOLD, kMostFreeMemory);
}

void Textures::Announce(const Page& page, int level, bool grey) {
  copies_[{&page, level, grey}].lastUse = Clock::RealTime();
}

PageTexture Textures::Of(const Page& page, int level, bool grey) {
  Copy& copy = copies_[{&page, level, grey}];
  if (copy.version != page.Version()) Fill(copy, page, level, grey);
  return {copy.texture.get(), copy.edition};
}

void Textures::Fill(Copy& copy, const Page& page, int level, bool grey) {
  copy.version = page.Version();
  copy.edition = ++editions_;
  if (const glm::ivec2 size = page.Size() >> level; size != copy.size) {
    copy.size = size;
    const SDL_TextureAccess access = software_ ? SDL_TEXTUREACCESS_STREAMING : SDL_TEXTUREACCESS_STATIC;
    copy.texture.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, access, size.x, size.y));
    if (!copy.texture) LogOnce(fmt::format("no texture of {} by {} pixels: {}", size.x, size.y, SDL_GetError()));
  }
  SDL_Texture* const texture = copy.texture.get();
  if (!texture) return;
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  const auto count = static_cast<size_t>(AreaOf(copy.size));
  if (software_) return WritePixels({PixelsOf(texture).first, count}, page, level, grey);
  std::vector<uint32_t> pixels(count);
  WritePixels(pixels, page, level, grey);
  SDL_UpdateTexture(texture, nullptr, pixels.data(), copy.size.x * 4);
}

void Textures::DropUnused(glm::ivec2 picture) {
  const double now = Clock::RealTime();
  std::erase_if(copies_, [&](const auto& entry) { return now - entry.second.lastUse > kKeptSeconds; });
  int64_t room = kHeldInPictures * AreaOf(picture);
  std::multimap<double, Key, std::greater<>> spare;
  for (const auto& [key, copy] : copies_) {
    const auto& [page, level, grey] = key;
    // Glyph pages and ready frames, which come in one level, cost more to make again, and keep budgets of their own.
    if (copy.lastUse < now && page->Levels() > 1) {
      spare.emplace(copy.lastUse, key);
    } else {
      room -= AreaOf(copy.lastUse < now ? copy.size : page->Size() >> level);
    }
  }
  room = std::max(room, kLeastSpareInPictures * AreaOf(picture));
  for (const auto& [lastUse, key] : spare) {
    room -= AreaOf(copies_.at(key).size);
    if (room < 0) copies_.erase(key);
  }
}

}  // namespace ember
