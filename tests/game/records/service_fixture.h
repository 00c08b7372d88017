// What the tests of the record service share.
#pragma once

#include <gmock/gmock.h>

#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/records/player_messages.h"
#include "game/records/service/record_store.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"
#include "game/records/session.h"
#include "tests/game/support/new_player.h"
#include "tests/support/support.h"

namespace ember {

inline constexpr int kNow = static_cast<int>(kTestCalendar);
inline constexpr int kHour = 3600, kDay = 24 * kHour;
inline constexpr const char* kDataErrorText = "服务器 数据错误";

template <class T>
Rec<typename T::Reply> Send(T request) {
  return Finish(Session().Call(New(std::move(request))));
}

template <class Family>
Family Stored() {
  return DataCacheComponent::Get<Family>();
}
template <class Family>
void ChangeStored(const auto& change) {
  auto family = Stored<Family>();
  change(family);
  DataCacheComponent::Set(family);
}
inline Rec<PlayerOneEventDataServer> StoredEvent(int id) { return OneEvent(Stored<PlayerOneEventInfo>(), id); }
void StoreEvent(int id, std::string text, int extend = 0);
// The texts of all families.
std::string AllStoredTexts();

inline void UseTable(std::string_view name, std::string_view json) {
  GameCofigComponent::Inst().tables.TakeTable(name, json);
}

// The events that open something, from the first call on: "OPEN_TIPS_PANEL 货币不足".
std::vector<std::string>& Heard();
// Of the last OPEN_COMMON_PANEL among them.
Rec<NoticeAction> LastNotice();

}  // namespace ember
