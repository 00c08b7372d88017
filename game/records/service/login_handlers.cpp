// Role creation, login and the poll for a new day. Whichever of the last two first sees a new day makes the day
// refresh. The service's day is that of UTC+8, and only its number in the month is compared.
#include <algorithm>

#include "engine/base/date.h"
#include "engine/base/number.h"
#include "game/data/game_day.h"
#include "game/data/text_forms.h"
#include "game/records/day_refresh.h"
#include "game/records/player_messages.h"
#include "game/records/service/base_record.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/reward_grant.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

// Lower energy is raised to this on a new day: 2 becomes 6, while 40 stays.
constexpr int kLeastEnergy = 6;

// Best scores count for a week.
struct WeeklyReset {
  int oneEventId;
  int weekday;  // 1 is Monday
};
// The first is reset on Mondays, the second on Thursdays.
constexpr WeeklyReset kWeeklyResets[] = {{OneEventEnums::ShouhuModelTongGuo, 1}, {OneEventEnums::WujinPataDate, 4}};

// A login also makes up for a weekly reset that the player missed.
enum class Occasion { Login, Poll };

// Copies the sent records, but takes the times among them from the service's clock. Xunlianchang
// has its time in the number, the other two in the text. For the tickets that text is the last day
// refresh, so a new role gets no refresh on the day of its creation.
PlayerOneEventInfo StampedOneEvents(const std::vector<Rec<PlayerOneEventDataServer>>& sent) {
  PlayerOneEventInfo events;
  for (const auto& original : sent) {
    const auto record = events.OneList.emplace_back(New(*original));
    const int id = record->oneEventId;
    if (id == OneEventEnums::Xunlianchang) record->extend = TimeStamp();
    if (id == OneEventEnums::RuchangjuanNum || id == OneEventEnums::PlayerPVPData)
      record->eventStr = std::to_string(TimeStamp());
  }
  return events;
}

void CreateRole(const C2G_CreateRole& request, G2C_CreateRole& reply) {
  const auto troop = [](int id) { return New(PlayerBuduiData{.buduiId = id, .buduiLevel = 1}); };
  const auto skill = [](int id) { return New(PlayerSkillData{.skillId = id, .level = 1}); };
  const auto formation = [](int id) { return New(PlayerFormationData{id, StartingFormation(1001)}); };
  // In this state the mail does not expire, whatever its age.
  const auto welcome =
      New(PlayerMailData{"新手礼包", "新手福利", "1:11:1000|1:12:3000|1:14:1000", TimeStamp(), kMailUnreadWithGift});
  // Eight of the nine families are prepared in the draft before anything is stored, so a failure
  // while one is built leaves no half-made role. The arena card is not among them.
  Draft draft;
  draft.Replace(BaseOfNewRole(*request.playerBase));
  draft.Replace(PlayerBuduiInfo{.BuduiList = {troop(1001), troop(2001), troop(6001)}});
  draft.Replace(StampedOneEvents(request.oneEventList));
  draft.Replace(PlayerHeroInfo{.HeroList = {NewHero(101), NewHero(102)}});
  draft.Replace(PlayerFormationInfo{.FormationList = {formation(kMainFormation), formation(kArenaFormation)}});
  draft.Replace(PlayerSkillsInfo{.SkillList = {skill(124), skill(130)}});
  draft.Replace(PlayerItemInfo{});
  draft.Replace(PlayerMailInfo{.MailList = {welcome}});
  draft.Store();
  reply.playerBase = request.playerBase;
  reply.serverTime = ClientNowSeconds();
}

// Gives 0 without a ticket record or when its text is no number. Of several ticket records, the
// last with a text counts.
int64_t LastRefreshTime(const PlayerOneEventInfo& events) {
  int64_t time = 0;
  for (const auto& record :
       AllWith(events.OneList, &PlayerOneEventDataServer::oneEventId, OneEventEnums::RuchangjuanNum)) {
    if (!record->eventStr.empty()) time = StoredTime(TryParseInt(record->eventStr).value_or(0));
  }
  return time;
}

bool IsWeekOver(const WeeklyReset& reset, Occasion occasion, int64_t now, int64_t lastRefresh) {
  // Days since the weekday of the reset, from 0 to 6; the 7 keeps the difference from being
  // negative. On a Tuesday, the Thursday reset gives (2 - 4 + 7) % 7 = 5, so a login resets if the
  // last refresh is more than five days back. A poll resets only when the result is 0.
  const int daysSince = (GameDate(now).weekday - reset.weekday + 7) % 7;
  return daysSince == 0 || (occasion == Occasion::Login && now - lastRefresh > daysSince * kSecondsADay);
}

NewDay DayThatBegins(Occasion occasion, int64_t now, int64_t lastRefresh) {
  // The cast makes the time negative from 2038 on; StoredTime is used wherever such a number is
  // read back.
  NewDay day{.time = static_cast<int>(now)};
  for (const WeeklyReset& reset : kWeeklyResets) {
    if (IsWeekOver(reset, occasion, now, lastRefresh)) day.weeklyResets.push_back(reset.oneEventId);
  }
  return day;
}

// The number of the ticket record is the count of tickets. Each grant's shopId must have a row in
// the shop table, because DayGive is read from it without a test.
void MakeDailyGrants(PlayerBaseInfo& base, PlayerOneEventDataServer& tickets) {
  for (const DailyGrant& grant : kDailyGrants) {
    tickets.extend = ClampedSum(tickets.extend, grant.tickets);
    base.Energy = ClampedSum(base.Energy, grant.energy);
    base.Crystal = ClampedSum(base.Crystal, ServiceTables().GetShopDataById(grant.shopId)->DayGive);
  }
}

// None when no refresh was due.
std::optional<NewDay> RefreshDay(Draft& draft, Occasion occasion) {
  const int64_t now = ClientNowSeconds();
  // Has to be read before the resets below, which can change the ticket text that it comes from.
  const int64_t lastRefresh = LastRefreshTime(draft.Read<PlayerOneEventInfo>());
  if (GameDate(now).day == GameDate(lastRefresh).day) return {};
  // Nothing is marked as changed before this point, so a poll on a day already refreshed leaves
  // the draft without changes.
  auto& base = draft.Change<PlayerBaseInfo>();
  auto& events = draft.Change<PlayerOneEventInfo>();
  // Comes before the grants, which are added on top: energy 2 with a grant of 5 ends at 11, not at
  // 7.
  base.Energy = std::max(base.Energy, kLeastEnergy);
  const NewDay day = DayThatBegins(occasion, now, lastRefresh);
  for (const auto& record : events.OneList) day.Reset(record->oneEventId, record->eventStr, record->extend);
  // The grants follow the resets, so that a reset cannot wipe them out. Without a ticket record
  // they are left out altogether, energy and crystals included.
  if (const auto tickets = OneEvent(events, OneEventEnums::RuchangjuanNum)) MakeDailyGrants(base, *tickets);
  return day;
}

// After a visit with a clock that was ahead, what goes by the time since then would stand still until that date.
void LetTimePassFromNow(const PlayerOneEventInfo& events) {
  for (const int id : {OneEventEnums::Xunlianchang, OneEventEnums::ZhucheTime}) {
    const auto record = OneEvent(events, id);
    if (record && StoredTime(record->extend) > ClientNowSeconds()) record->extend = TimeStamp();
  }
}

void LoginGate(const C2G_LoginGateGame&, G2C_LoginGateGame& reply) {
  if (!DataCacheComponent::Has<PlayerBaseInfo>()) Refuse(kNoRole);
  Draft draft;
  reply.serverTime = ClientNowSeconds();
  // Runs before the reply is filled, so that the base record and the events sent already show the
  // grants and resets.
  reply.isKuaTian = RefreshDay(draft, Occasion::Login).has_value();
  reply.playerBase = WholeBase(draft.Read<PlayerBaseInfo>());
  LetTimePassFromNow(draft.Change<PlayerOneEventInfo>());
  reply.oneEventList = draft.Read<PlayerOneEventInfo>().OneList;
  for (const auto& record : reply.oneEventList) {
    if (record->oneEventId == OneEventEnums::PlayerPVPData && record->eventStr.empty()) record->eventStr = "100";
  }
  reply.fromationList = draft.Read<PlayerFormationInfo>().FormationList;
  draft.Store();
}

void GetResTime(const C2G_GetResTime&, G2C_GetResTime& reply) {
  Draft draft;
  if (draft.Read<PlayerOneEventInfo>().OneList.empty()) Refuse(kDataError);
  const auto day = RefreshDay(draft, Occasion::Poll);
  reply.isKuaTian = day.has_value();
  // The poll names only the ids that were reset, whereas a login sends the whole event list.
  if (day) reply.weeklyResets = day->weeklyResets;
  // Without a new day no field is copied, so the zeros in the reply say nothing about the stored
  // balances.
  reply.playerBase =
      PartOfBase(draft.Read<PlayerBaseInfo>(), reply.isKuaTian ? BaseFields(CarriedFields::kDayRefresh) : BaseFields());
  draft.Store();
}

const RegisterHandlers kHandlers(&CreateRole, &LoginGate, &GetResTime);

}  // namespace
}  // namespace ember
