/*
 * Reads a PNG into a page of its own with one sprite over the whole of it, and keeps it under its
 * path, so that later calls for that path get the same sprite.
 */
#include "engine/draw/picture_file.h"

#include <SDL_image.h>

#include <algorithm>
#include <map>
#include <memory>

#include "engine/base/files.h"
#include "engine/base/immortal.h"

namespace ember {
namespace {

using OwnedSurface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

class FilePage : public Page {
 public:
  // The sprite points back at this page, so a FilePage must stay where it was built.
  FilePage(std::string name, OwnedSurface pixels) : pixels_(std::move(pixels)) {
    const Vec2 size = Size();
    sprite = {.name = std::move(name), .page = this, .source = {Vec2(0), size}, .size = size};
  }

  glm::ivec2 Size() const final { return {pixels_->w, pixels_->h}; }
  // Rows of four bytes a pixel have no gap between them.
  void WriteLevel(int /*level*/, std::span<uint32_t> into) const override {
    std::copy_n(static_cast<const uint32_t*>(pixels_->pixels), into.size(), into.begin());
  }

  SpriteData sprite;

 private:
  OwnedSurface pixels_;
};

// Null for bytes that are no PNG.
OwnedSurface Decode(const std::string& bytes) {
  SDL_RWops* const stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  const OwnedSurface read(stream ? IMG_LoadPNG_RW(stream) : nullptr, &SDL_FreeSurface);
  // IMG_LoadPNG_RW leaves the stream open.
  if (stream) SDL_RWclose(stream);
  // Whatever the PNG's own format, the pixels end as 0xAARRGGBB, four bytes each, which WriteLevel
  // copies as they are.
  return {read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr, &SDL_FreeSurface};
}

}  // namespace

Sprite SpriteOfFile(const std::filesystem::path& file) {
  auto& pages = Immortal<std::map<std::filesystem::path, FilePage>>();
  if (const auto known = pages.find(file); known != pages.end()) return &known->second.sprite;
  OwnedSurface pixels = Decode(ReadFile(file).value_or(""));
  if (!pixels) return nullptr;
  // The page is built in its map node, which never moves, so the pointer stays good as others are
  // added.
  return &pages.try_emplace(file, file.stem().string(), std::move(pixels)).first->second.sprite;
}

}  // namespace ember
