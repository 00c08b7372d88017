/*
 * Carries a screen from the events it hears to an object on a canvas. NotificationHandler chooses
 * between a module's own handler, an open and a hide. The first open asks the asset system for the
 * template, and TakeTemplate later places it, binds the view and calls OnInit; later opens go
 * through Reuse. haveReuse separates the two paths, and SelfUIView stays null while the template
 * is on its way.
 */
#include "game/framework/screen.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "game/framework/asset_systems.h"
#include "game/framework/screen_controller.h"

namespace ember {
namespace {

const RegisterComponent<UIView> kRegistered("UIView");

bool Closes(const ScreenInfo& screen, std::string_view name) {
  const auto first = std::ranges::find_if(screen.events, [](auto event) { return event.starts_with("CLOSE_"); });
  return first != screen.events.end() && *first == name;
}

}  // namespace

void IFUIView::Show() {
  if (SelfUIView) SelfUIView->Owner().SetActive(true);
}

void IFUIView::Hide() {
  if (SelfUIView) SelfUIView->Owner().SetActive(false);
}

void IFUIView::Reuse() {
  Show();
  OnShow();
}

void IFUIView::ToShow() { IsActive() ? OnShow() : Show(); }

void IUIModule::TakeRow(const ScreenInfo& row) {
  // Keeps a pointer, so the row must outlive the module. The check needs handlers_ to be filled
  // already, which is why On belongs in the module's constructor.
  info_ = &row;
  for (const auto& [name, handler] : handlers_) {
    if (std::ranges::count(row.events, name) == 0) Fail("the row of {} lacks the event {}", row.prefabName, name);
  }
}

void IUIModule::NotificationHandler(const UINotification& event) {
  // An own handler replaces the default, even for the open and close events, so it must call
  // InstanceOrReuse itself if it is to open the screen.
  if (const auto own = handlers_.find(event.Name); own != handlers_.end()) return own->second(event);
  if (event.Name == Info().events.front()) return InstanceOrReuse();
  if (Closes(Info(), event.Name)) View().Hide();
}

void IUIModule::InstanceOrReuse(std::function<void()> callback) {
  actionCallBack = std::move(callback);
  // The flag is set at once: a second open during the load finds it true, finds no SelfUIView
  // below, and leaves without asking for a second template.
  if (!std::exchange(haveReuse, true)) return InstancePrefab();
  if (!View().SelfUIView) return;
  Sort(View().SelfUIView->Owner());
  View().Reuse();
  RunCallback();
}

void IUIModule::Destroy() {
  haveReuse = false;
  if (const Ref<UIView> root = std::exchange(View().SelfUIView, nullptr)) ember::Destroy(Ref(root->Owner()));
  LogMessage("{} - Destroy", Info().prefabName);
}

void IUIModule::InstancePrefab() {
  const Ref<UIRoot> root = Screens().Root();
  const Ref<Object> parent = root ? root->GetPanelRoot(Info().canvasType) : nullptr;
  Service<ILoadAsssetSystem>().InstantiateAsync(std::string(Info().prefabName),
                                                [this, parent](Ref<Object> object) { TakeTemplate(object, parent); });
}

void IUIModule::TakeTemplate(Ref<Object> object, Ref<Object> parent) {
  if (!object || !object->Get<UIView>()) {
    LogError("the screen {} cannot be made", Info().prefabName);
    ember::Destroy(object);
    // Lets the next open ask for the template again.
    haveReuse = false;
    return;
  }
  LogMessage("go 加载完毕 {}", Info().prefabName);
  object->SetParent(parent, Keep::LocalPlacement);
  if (const Ref<Rect> rect = object->Get<Rect>()) rect->SetOffsets({});
  object->SetLocalScale(Vec3(1));
  Sort(*object);
  // Must precede OnInit, whose default goes on to Show or OnShow and so needs SelfUIView and the
  // bound widgets.
  View().SetUIView(object->Get<UIView>());
  View().OnInit();
  RunCallback();
}

void IUIModule::Sort(Object& object) const {
  SortType() == UISortType::Last ? object.MakeLastSibling() : object.MakeFirstSibling();
}

// On a copy: the callback may open the screen again.
void IUIModule::RunCallback() const {
  if (const auto callback = actionCallBack) callback();
}

}  // namespace ember
