// The world's picture: the running drawables that lie on no canvas, by their order and then by age.
#include "engine/draw/drawable.h"

#include <algorithm>
#include <set>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/draw/camera.h"

namespace ember {
namespace {

struct InWorld : std::set<Ref<Drawable>> {};  // oldest first

void PaintWorld(Paint& paint) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  // Every picture begins black.
  if (camera->background != Color::Hex(0)) paint.AddArea({}, {Vec2(0), CanvasSize()}, camera->background);
  std::vector<const Drawable*> drawables;
  for (const Ref<Drawable>& drawable : Immortal<InWorld>()) {
    // An object can become a canvas after its drawables were enabled.
    if (drawable && !drawable->Owner().IsOnCanvas()) drawables.push_back(drawable.Get());
  }
  std::ranges::stable_sort(drawables, {}, &Drawable::order);
  for (const Drawable* drawable : drawables) {
    const Object& object = drawable->Owner();
    Guarded([&] { return object.Path(); }, [&] { drawable->Draw(paint, camera->UprightPlane(object), 1); });
  }
}

const Painter kWorld(PaintLayer::World, &PaintWorld);

}  // namespace

void Drawable::OnEnabled() {
  if (!Owner().IsOnCanvas()) Immortal<InWorld>().insert(this);
}

void Drawable::OnDisabled() { Immortal<InWorld>().erase(this); }

void Drawable::OnParentChanged() {
  Drawable::OnDisabled();
  if (IsRunning()) Drawable::OnEnabled();
}

}  // namespace ember
