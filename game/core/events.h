// Screens are opened, closed and refreshed only through named events. Delivery is at once, on the sender's stack and
// in the order of subscription; what a listener throws ends the send and reaches the sender.
#pragma once

#include <any>
#include <concepts>
#include <map>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/handlers.h"
#include "game/core/event_names.h"
#include "game/core/locator.h"

namespace ember {

// Valid only while its listeners run.
struct UINotification {
  std::string_view Name;
  std::any body;

  // T's default when there is no body; throws for a body of another type. Texts are std::string.
  template <class T>
  T GetParms() const {
    if (!body.has_value()) return T{};
    if (const T* value = std::any_cast<T>(&body)) return *value;
    Fail("the body of {} is of another type", Name);
  }
};

struct EventListener {
  virtual ~EventListener() = default;
  virtual void NotificationHandler(const UINotification& event) = 0;
};

class UIModuleSystem : public IFSystem {
 public:
  // For the life of the process. A listener that hears the name already is refused.
  void RegisterEvent(std::string_view name, EventListener& listener);
  void DispatchEvent(std::string_view name, std::any body = {}) const;

  // A hook for switches between screens, which nothing raises yet. The number serves for unregistering.
  int RegisterUISwitchEvent(std::function<void(std::type_index, int, bool)> handler);
  void UnRegisterUISwitchEvent(int number) { uiSwitchEvent.Remove(number); }

 private:
  std::map<std::string, std::vector<EventListener*>, std::less<>> moduleNotifyMap;
  Handlers<std::type_index, int, bool> uiSwitchEvent;
};
using IUIModuleSystem = UIModuleSystem;

// Whoever expects a body gets its type's default.
void SendEvent(EventName event);

template <class Body, std::convertible_to<Body> Given>
  requires requires(Given given) { Body{given}; }  // nothing is narrowed
void SendEvent(Event<Body> event, Given body) {
  Service<IUIModuleSystem>().DispatchEvent(event, Body{std::move(body)});
}

// The toast: the game's usual way to tell of a refusal or a failure.
void ShowTips(std::string_view text);

}  // namespace ember
