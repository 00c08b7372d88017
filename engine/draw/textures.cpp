#include "engine/draw/textures.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstdlib>
#include <mutex>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/share_work.h"
#include "engine/draw/paint.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

constexpr double kKeptSeconds = 20;
// Enough for a scene and a screen over it. Where what is in sight takes more, a little is spared all the same.
constexpr int64_t kHeldInPictures = 7, kLeastSpareInPictures = 3;
constexpr size_t kMostHelpers = 3;
constexpr int kSystemLargePage = 2 << 20, kReservedMemory = 160 << 20, kMostFreeMemory = 256 << 20;  // bytes

int64_t AreaOf(glm::ivec2 size) { return int64_t{size.x} * size.y; }

void MakeGrey(std::span<uint32_t> pixels) {
  const auto weight = [](unsigned rgb) { return static_cast<uint32_t>(Greyed(Color::Hex(rgb)).r * 1024); };
  const uint32_t red = weight(0xff0000), green = weight(0x00ff00), blue = weight(0x0000ff);
  for (uint32_t& pixel : pixels) {
    const uint32_t light = ((pixel >> 16 & 255) * red + (pixel >> 8 & 255) * green + (pixel & 255) * blue) / 1024;
    pixel = (pixel & 0xff000000) | light * 0x010101;
  }
}

// Pages come and go all the time, and memory fresh from the system costs several times as much as reading a page into
// it. So the allocator keeps what was freed for the next, whatever its size, and the heap grows at once and asks for
// large pages, each as dear as a few small ones. What is never used of it takes no memory.
void PrepareMemory() {
  if (!mallopt(M_MMAP_MAX, 0)) return;  // under a sanitizer, whose allocator has its own ways
  mallopt(M_TRIM_THRESHOLD, kMostFreeMemory);
  mallopt(M_ARENA_MAX, 1);  // else each thread that reads pages would keep memory of its own
  void* const heap = std::aligned_alloc(kSystemLargePage, kReservedMemory);
  madvise(heap, kReservedMemory, MADV_HUGEPAGE);
  std::free(heap);
}

}  // namespace

void TellFailure(int result) {
  static bool told = false;
  if (result != 0 && !std::exchange(told, true)) LogWarning("画面无法完整显示（{}）。", SDL_GetError());
}

Textures::Textures(SDL_Renderer* renderer, bool software) : renderer_(renderer), software_(software) {
  static std::once_flag prepared;
  std::call_once(prepared, &PrepareMemory);
}

void Textures::Announce(const Page& page, int level, bool grey) {
  copies_[{&page, level, grey}].lastUse = Clock::RealTime();
}

void Textures::ReadAnnounced(glm::ivec2 picture) {
  DropUnused(picture);
  std::vector<std::pair<const Key, Copy>*> files;
  for (auto& entry : copies_) {
    const Page& page = *std::get<const Page*>(entry.first);
    if (page.Levels() > 1 && entry.second.version != page.Version()) files.push_back(&entry);
  }
  ShareWork(files.size(), std::min(files.size() / 2, kMostHelpers),
            [&](size_t i) { Write(files[i]->second, files[i]->first); });
}

PageTexture Textures::Of(const Page& page, int level, bool grey) {
  const Key key{&page, level, grey};
  Copy& copy = copies_.at(key);
  if (copy.version != page.Version()) Write(copy, key);
  if (!software_ && copy.pixels) Upload(copy);
  return {copy.texture.get(), {copy.pixels.get(), copy.size, copy.size.x}, copy.edition};
}

void Textures::Write(Copy& copy, const Key& key) {
  const auto& [page, level, grey] = key;
  copy.version = page->Version();
  copy.edition = ++editions_;
  const glm::ivec2 size = page->Size() >> level;
  const auto count = static_cast<size_t>(AreaOf(size));
  if (size != copy.size) copy.texture.reset();
  if (size != copy.size || !copy.pixels) copy.pixels = std::make_unique_for_overwrite<uint32_t[]>(count);
  copy.size = size;
  const std::span pixels(copy.pixels.get(), count);
  page->WriteLevel(level, pixels);
  if (grey) MakeGrey(pixels);
}

void Textures::Upload(Copy& copy) {
  const auto pixels = std::move(copy.pixels);
  const glm::ivec2 size = copy.size;
  if (!copy.texture) {
    copy.texture.reset(
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, size.x, size.y));
    if (!copy.texture) {
      return LogOnce(fmt::format("no texture of {} by {} pixels: {}", size.x, size.y, SDL_GetError()));
    }
    SDL_SetTextureScaleMode(copy.texture.get(), SDL_ScaleModeLinear);
  }
  TellFailure(SDL_UpdateTexture(copy.texture.get(), nullptr, pixels.get(), size.x * 4));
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
