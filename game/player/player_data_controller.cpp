// The game's clock and the one-event records.
#include "game/player/player_data_controller.h"

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "game/core/preference_keys.h"
#include "game/data/game_day.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

// A save may be older than the campaign's last chapters.
void FillUpMarks(std::string& marks) {
  const int levels = Tables().GetMigongZhangjieCount() * kLevelsPerChapter;
  // There is one entry more than there are separators. With 4 levels, "3|2" becomes "3|2|0|0"; a
  // list that is long enough stays as it is.
  for (auto entries = std::ranges::count(marks, '|') + 1; entries < levels; ++entries) marks += "|0";
}

}  // namespace

// Both values must belong to the same moment, because NowServerTime works with their difference.
void PlayerDataController::StartClock(int64_t serverTime) {
  LoginTime = serverTime;
  Preferences::SetInt(PreferenceKey::kSteadySecondsAtLogin, Truncate(Clock::Steady()));
}

int PlayerDataController::NowServerTime() const {
  // Steady time does not follow changes of the device's date. Logged in at 1000 with a steady 50,
  // a steady 80 now gives 1030.
  return static_cast<int>(LoginTime - Preferences::GetInt(PreferenceKey::kSteadySecondsAtLogin) +
                          Truncate(Clock::Steady()));
}

Date PlayerDataController::GetNowDateTime() const {
  // The offset is taken at second 0, so it is one fixed value whatever the season.
  const int64_t zoneOffset = UtcSeconds(LocalDate(0));
  return UtcDate(zoneOffset + StoredTime(NowServerTime()));
}

Rec<PlayerOneEventData> PlayerDataController::GetFindOneEventData(int id) const { return ValueOrEmpty(oneEvents_, id); }

void PlayerDataController::SetSingOneEventDataDict(Rec<PlayerOneEventData> record) {
  oneEvents_[record->OneEventId] = record;
}

void PlayerDataController::SetOneEventDataIoacl(const Records<PlayerOneEventData>& records) {
  for (const Rec<PlayerOneEventData>& record : records) {
    const int id = record->OneEventId;
    // The marks are filled up in the record itself, so a text that is about to be sent is
    // completed too.
    if (id == OneEventEnums::ThreeStarPass || id == OneEventEnums::PVEKunNan) FillUpMarks(record->EventStr);
    SetSingOneEventDataDict(record);
  }
}

void PlayerDataController::SingerUpDatePlayerOneEventServerDict(const Records<PlayerOneEventData>& records) {
  SetOneEventDataIoacl(records);
  Records<PlayerOneEventDataServer> sent;
  for (const Rec<PlayerOneEventData>& record : records) {
    // The fields stand in another order here than in PlayerOneEventData: the text comes before the
    // id.
    sent.push_back(New(PlayerOneEventDataServer{record->EventStr, record->OneEventId, record->Extend}));
  }
  OneEventHelper::OnUpdateOneEventAsync(std::move(sent));
}

void PlayerDataController::CreateOneEvent(int id, int extend, std::string text) {
  // The record takes the text before `extend`, the reverse of the parameters.
  SingerUpDatePlayerOneEventServerDict({New(PlayerOneEventData{id, std::move(text), extend})});
}

bool PlayerDataController::CheckExchanged(std::string_view code) const {
  const auto redeemed = GetFindOneEventData(OneEventEnums::ExchangeCode);
  // Whole entries are compared, so "AB" is not found in "ABC|D".
  return redeemed && std::ranges::count(Split(redeemed->EventStr, '|'), code) > 0;
}

void PlayerDataController::AddExchanged(const std::string& code) {
  if (CheckExchanged(code)) return;
  const auto redeemed = GetFindOneEventData(OneEventEnums::ExchangeCode);
  // The first code becomes the whole text; later ones are appended behind a separator.
  if (!redeemed) return CreateOneEvent(OneEventEnums::ExchangeCode, 0, code);
  redeemed->EventStr += "|" + code;
  SingerUpDatePlayerOneEventServerDict({redeemed});
}

void PlayerDataController::CheckExchangeCode(std::string code) const {
  ExchangeHelper::OnGetExchangeAwardAsync(std::move(code));
}

// The record must already be there. Index 1 turns "3|2|5" into "3|1|5"; an index outside the list
// changes no number, yet the record is still sent.
void PlayerDataController::huodongkouchishu(int index) {
  const auto record = GetFindOneEventData(OneEventEnums::HuodongData);
  std::vector<std::string> attempts = Split(record->EventStr, '|');
  if (index >= 0 && index < std::ssize(attempts)) {
    attempts[index] = std::to_string(ClampedSum(ParseInt(attempts[index]), -1));
  }
  record->EventStr = Join(attempts, "|");
  SingerUpDatePlayerOneEventServerDict({record});
}

}  // namespace ember
