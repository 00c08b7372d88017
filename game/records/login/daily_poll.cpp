/*
 * Polls the record service for a change of day and, when one is reported, repeats that change in
 * the filled player model. Each AddResPro starts a poll and then schedules itself again, so a
 * single call keeps the polling going. A poll runs through GetResTimes to BeginNewDay and then
 * tells the screens by events.
 */
#include "game/records/login/daily_poll.h"

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/data/player_data_controller.h"
#include "game/framework/events.h"
#include "game/framework/time_helper.h"
#include "game/records/day_refresh.h"
#include "game/records/messages.h"
#include "game/records/requests/asking.h"

namespace ember {
namespace {

// Nothing is sent: the stored records have had the same change.
void BeginNewDay(const PlayerBaseDataServer& base) {
  TakePartOfBase(base, CarriedFields::kDayRefresh);
  for (const auto& [id, record] : Player().GetOneEventData()) ApplyDailyReset(id, record->EventStr, record->Extend);
  const auto tickets = Player().GetFindOneEventData(OneEventEnums::RuchangjuanNum);
  if (!tickets) return;
  tickets->EventStr = std::to_string(Player().NowServerTime());
  tickets->Extend = ClampedSum(tickets->Extend, kDailyTickets);
  // With 4 tickets left, the daily 6 make 10, and the grants of 1 and 2 bring them to 13.
  for (const DailyGrant& grant : kDailyGrants) tickets->Extend = ClampedSum(tickets->Extend, grant.tickets);
}

// An error is not shown: it would come again with every poll.
Task<> GetResTimes(bool afterLogin) {
  const auto reply = co_await Session().Call(New<C2G_GetResTime>());
  if (!reply->isKuaTian) co_return;
  BeginNewDay(*reply->playerBase);
  if (afterLogin) {
    ResetVaultRefreshes();
    SendEvent(UINotifEnum::CLOSE_TASK_PANEL);
  }
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);
}

}  // namespace

void LoginHelper::AddResPro() {
  // Not awaited, so a slow answer does not hold up the scheduling of the next poll.
  GetResTimes(true);
  TimeHelper::Invoke(&LoginHelper::AddResPro, 60);
}

void RegisterHelper::AddResPro() {
  GetResTimes(false);
  TimeHelper::Invoke(&RegisterHelper::AddResPro, 30);
}

void ResetVaultRefreshes() {
  // The user id in the key keeps the players of one device apart, so the player model must be
  // filled before this runs.
  Preferences::SetInt(fmt::format("baokushangdianshuaxin{}", Player().PlayerBaseData->userid), 0);
}

}  // namespace ember
