/*
 * Draws one frame into plain memory through a Renderer made for that call alone, and writes it as
 * a PNG when asked.
 */
#include "engine/draw/picture.h"

#include <SDL_image.h>

#include <memory>

#include "engine/base/failure.h"
#include "engine/draw/renderer.h"

namespace ember {
namespace {

using OwnedSurface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// The surface borrows the snapshot's pixels, so they must outlive it and not be resized meanwhile.
OwnedSurface SurfaceOver(Snapshot& picture) {
  return {SDL_CreateRGBSurfaceWithFormatFrom(picture.pixels.data(), picture.size.x, picture.size.y, 32,
                                             picture.size.x * 4, SDL_PIXELFORMAT_RGB888),
          &SDL_FreeSurface};
}

}  // namespace

Snapshot TakePicture(glm::ivec2 size) {
  Snapshot picture{size.x > 0 && size.y > 0 ? size : glm::ivec2(CanvasSize())};
  picture.pixels.resize(static_cast<size_t>(picture.size.x) * picture.size.y);
  const OwnedSurface surface = SurfaceOver(picture);
  // Declared after the surface, so that it is destroyed before what it draws into.
  Renderer renderer(SDL_CreateSoftwareRenderer(surface.get()));
  renderer.DrawFrame(false);
  return {picture.size, renderer.ReadPixels()};
}

void SavePicture(const std::filesystem::path& file, glm::ivec2 size) {
  Snapshot picture = TakePicture(size);
  // A bare file name has no folder to make.
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  if (IMG_SavePNG(SurfaceOver(picture).get(), file.c_str()) != 0) Fail("{}: {}", file.string(), SDL_GetError());
}

}  // namespace ember
