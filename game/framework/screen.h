// A screen is three things: a panel view that holds its widgets (panel_keys.h), a view that fills and binds them, and
// a module that hears its events (screen_table.cpp) and opens it. Its template is made on the first open, and from then
// on only hidden and shown; views and modules live as long as the process.
//
//   class TipsView : public BaseUIView<TipsPanelView> { void OnShow() override; ... };
//   struct TipsViewModule : BaseUIModule<TipsView> {
//     TipsViewModule() { On(UINotifEnum::OPEN_TIPS_PANEL, [this](const std::string& text) { ... }); }
//   };
//   const RegisterScreen<TipsViewModule> kRegistered("TipsPanel");
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <utility>

#include "game/core/events.h"
#include "game/framework/panel_keys.h"
#include "game/framework/screen_table.h"

namespace ember {

// On the root of a screen's template.
class UIView : public SerializableKeyObject {
 public:
  int InstanceID() const { return Owner().Id(); }
};

class IFUIView {
 public:
  virtual ~IFUIView() = default;

  // Once, when the template has arrived and the widgets are bound.
  virtual void OnInit() { ToShow(); }
  // At every open, also of a screen that is shown already.
  virtual void OnShow() = 0;
  virtual void SetUIView(Ref<UIView> uiView) { SelfUIView = uiView; }

  // Both do nothing before the template has arrived.
  virtual void Show();
  virtual void Hide();
  void Reuse();
  // Fills a screen that is stored active; one that is stored hidden is only shown.
  void ToShow();
  bool IsActive() const { return SelfUIView && SelfUIView->Owner().IsActive(); }

  Ref<UIView> SelfUIView;  // none until the template has arrived
};

template <class PanelView>
class BaseUIView : public IFUIView {
 public:
  void SetUIView(Ref<UIView> uiView) override {
    IFUIView::SetUIView(uiView);
    view = BindKeys<PanelView>(uiView->Owner());
  }

  PanelView view;
};

// Behind or in front of the other screens of its layer.
enum class UISortType { First, Last };

class IUIModule : public EventListener {
 public:
  const ScreenInfo& Info() const { return *info_; }
  virtual UISortType SortType() const { return UISortType::Last; }
  virtual IFUIView& View() = 0;
  bool IsActive() { return View().IsActive(); }

  // The screen's open event opens it and its close event hides it, unless On says otherwise.
  void NotificationHandler(const UINotification& event) final;
  // Opens the screen; the callback runs when it is shown. Of several opens before the template has arrived only the
  // last one's callback runs.
  void InstanceOrReuse(std::function<void()> callback = {});
  // The next open makes the template anew.
  void Destroy();

 protected:
  // The handler takes the body, or nothing. An event that the screen's row lacks fails the start.
  template <class Body, class Handler>
  void On(Event<Body> event, Handler handler) {
    handlers_[event] = [handler]([[maybe_unused]] const UINotification& heard) {
      if constexpr (std::invocable<Handler>) {
        handler();
      } else {
        handler(heard.GetParms<Body>());
      }
    };
  }
  // The same for an event that means nothing to a hidden screen.
  template <class Body, class Handler>
  void WhileShown(Event<Body> event, Handler handler) {
    On(event, std::move(handler));
    auto& stored = handlers_[event];
    stored = [this, heard = std::move(stored)](const UINotification& notice) {
      if (IsActive()) heard(notice);
    };
  }
  // The event stores its body in this field of the view, and then opens with the callback.
  template <class Body>
  void OpenWith(Event<Body> event, Body& field, std::function<void()> callback = {}) {
    On(event, [this, &field, callback](Body body) {
      field = std::move(body);
      InstanceOrReuse(callback);
    });
  }

 private:
  friend class UIModuleController;
  void TakeRow(const ScreenInfo& row);
  void InstancePrefab();
  void TakeTemplate(Ref<Object> object, Ref<Object> parent);
  void Sort(Object& object) const;
  void RunCallback() const;

  const ScreenInfo* info_ = nullptr;
  std::map<std::string_view, std::function<void(const UINotification&)>> handlers_;
  bool haveReuse = false;  // the template has been asked for
  std::function<void()> actionCallBack;
};

template <class ViewType>
class BaseUIModule : public IUIModule {
 public:
  IFUIView& View() final { return selfView; }

  ViewType selfView;
};

void RegisterModule(std::string_view prefabName, std::unique_ptr<IUIModule> (*make)());

// Gives a row of the screen table its module.
template <class Module>
struct RegisterScreen {
  explicit RegisterScreen(std::string_view prefabName) {
    RegisterModule(prefabName, []() -> std::unique_ptr<IUIModule> { return std::make_unique<Module>(); });
  }
};

}  // namespace ember
