/*
 * Keeps a list of the canvases in the order of their creation, fits them to the screen, and hands
 * out the running ones in drawing order. It also makes the tweens that fade a group or a drawable.
 */
#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/base/immortal.h"
#include "engine/draw/canvas_size.h"
#include "engine/object/types.h"
#include "engine/ui/rect.h"

namespace ember {
namespace {

const RegisterComponent<Canvas> kCanvas("Canvas");
const RegisterComponent<OwnOrder> kOwnOrder("OwnOrder");
const RegisterComponent<Mask> kMask("Mask");
const RegisterComponent<FadeGroup> kFadeGroup("FadeGroup");

std::vector<Ref<Canvas>>& AllCanvases() {
  auto& all = Immortal<std::vector<Ref<Canvas>>>();
  // Destroyed canvases are dropped at each access, so callers may use every entry without asking.
  std::erase_if(all, [](const Ref<Canvas>& canvas) { return !canvas; });
  return all;
}

void Fit(Object& canvas) {
  canvas.GetOrAdd<Rect>()->SetSize(CanvasSize());
  // The position is the middle of the screen: a size of 1920 by 1080 puts it at 960, 540.
  canvas.SetPosition({CanvasSize() / 2.f, 0});
}

}  // namespace

void Canvas::OnCreated() {
  Owner().MarkAsCanvas();
  AllCanvases().push_back(this);
  Fit(Owner());
}

Ref<Object> MakeCanvas(std::string name, int order, Ref<Object> parent) {
  const Ref<Object> object = Object::Make(std::move(name), parent);
  object->Add<Canvas>()->order = order;
  return object;
}

std::vector<Ref<Canvas>> Canvases() {
  std::vector<Ref<Canvas>> running = AllCanvases();
  std::erase_if(running, [](const Ref<Canvas>& canvas) { return !canvas->IsRunning(); });
  // Must be stable: canvases of equal order stay in order of creation, so the younger comes later
  // and covers the older.
  std::ranges::stable_sort(running, {}, [](const Ref<Canvas>& canvas) { return canvas->order; });
  return running;
}

void FitCanvases() {
  for (const Ref<Canvas>& canvas : AllCanvases()) Fit(canvas->Owner());
}

Ref<Tween> FadeTo(Ref<FadeGroup> group, float alpha, float seconds) {
  // The owner is the tween's target, so KillTweensOf on that object stops the fade too.
  return TweenValue(
      group->Owner(), alpha, seconds, [=] { return group->alpha; }, [=](float now) { group->alpha = now; });
}

Ref<Tween> FadeTo(Ref<Drawable> drawable, float alpha, float seconds) {
  return TweenValue(
      drawable->Owner(), alpha, seconds, [=] { return drawable->color.a; },
      [=](float now) { drawable->color.a = now; });
}

}  // namespace ember
