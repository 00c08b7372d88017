/*
 * Keeps a list of listeners for each event name and hands a notification to them in turn; the free
 * functions at the end reach it through the service. The listeners are not owned and cannot be
 * removed, so each must outlive the last send of its names.
 */
#include "game/core/events.h"

#include <algorithm>

#include "engine/base/log.h"

namespace ember {

void UIModuleSystem::RegisterEvent(std::string_view name, EventListener& listener) {
  auto& listeners = moduleNotifyMap[std::string(name)];
  if (std::ranges::count(listeners, &listener) > 0) {
    return LogError("!!!Error 多个相同的UIModuleNotification注册同一个方法 请检查:{}", name);
  }
  listeners.push_back(&listener);
}

void UIModuleSystem::DispatchEvent(std::string_view name, std::any body) const {
  const auto entry = moduleNotifyMap.find(name);
  if (entry == moduleNotifyMap.end()) return;
  // The notification's Name views the key in the map and not the caller's text. Map entries stay
  // in place even when a listener subscribes to new names meanwhile.
  const UINotification event{entry->first, std::move(body)};
  // By index and with a fixed count: who subscribes meanwhile hears the next send.
  for (size_t i = 0, count = entry->second.size(); i < count; ++i) entry->second[i]->NotificationHandler(event);
}

int UIModuleSystem::RegisterUISwitchEvent(std::function<void(std::type_index, int, bool)> handler) {
  return uiSwitchEvent.Add(std::move(handler));
}

void SendEvent(EventName event) { Service<IUIModuleSystem>().DispatchEvent(event); }

void ShowTips(std::string_view text) { SendEvent(UINotifEnum::OPEN_TIPS_PANEL, std::string(text)); }

}  // namespace ember
