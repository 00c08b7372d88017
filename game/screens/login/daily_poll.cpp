#include "game/screens/login/daily_poll.h"

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/core/time_helper.h"
#include "game/player/player_data_controller.h"
#include "game/player/requests/asking.h"
#include "game/records/day_refresh.h"
#include "game/records/player_messages.h"

namespace ember {
namespace {

void Refresh(const NewDay& day, int oneEventId, std::string& text, int& extend) {
  day.Reset(oneEventId, text, extend);
  if (oneEventId != OneEventEnums::RuchangjuanNum) return;
  for (const DailyGrant& grant : kDailyGrants) extend = ClampedSum(extend, grant.tickets);
}

// Nothing is sent: the stored records have had the same change. Records that wait to be stored were copied from the
// model yesterday, and would bring that day back.
void BeginNewDay(const G2C_GetResTime& reply) {
  TakePartOfBase(*reply.playerBase, CarriedFields::kDayRefresh);
  const NewDay day{Player().NowServerTime(), reply.weeklyResets};
  for (const auto& [id, record] : Player().GetOneEventData()) Refresh(day, id, record->EventStr, record->Extend);
  for (const auto& push : Session().Waiting<C2G_UpdateOneEvent>()) {
    for (const auto& record : push->oneEventList) Refresh(day, record->oneEventId, record->eventStr, record->extend);
  }
}

// An error is not shown: it would come again with every poll.
Task<> GetResTimes() {
  const auto reply = co_await Session().Call(New<C2G_GetResTime>());
  if (!reply->isKuaTian) co_return;
  BeginNewDay(*reply);
  ResetVaultRefreshes();
  SendEvent(UINotifEnum::CLOSE_TASK_PANEL);
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

}  // namespace

void LoginHelper::AddResPro() {
  GetResTimes();
  TimeHelper::Invoke(&LoginHelper::AddResPro, 60);
}

void RegisterHelper::AddResPro() {
  GetResTimes();
  TimeHelper::Invoke(&RegisterHelper::AddResPro, 30);
}

void ResetVaultRefreshes() { Preferences::SetInt(PreferenceKey::VaultRefreshes(Player().PlayerBaseData->userid), 0); }

}  // namespace ember
