/*
 * Proves that a login brings back what the player had. NoteBelongings writes each record as JSON
 * text, and CheckBelongings compares such a note with the present state, after adding the gifts of
 * a new day to it. A note is sound only when AreBelongingsStored holds, since otherwise changes
 * may still be on their way to the disk.
 */
#include "tests/play/traveller/belongings.h"

#include <algorithm>
#include <iterator>

#include "engine/base/failure.h"
#include "engine/base/text.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/records/day_refresh.h"
#include "game/records/session.h"

namespace ember::traveller {
namespace {

constexpr int kLeastEnergyOfADay = 6;

void AddDaysGifts(PlayerBaseData& base) {
  // Energy is lifted to the least before the gifts are added: 3 becomes 6 and 10 stays, then both
  // gain the same.
  base.energy = std::max(base.energy, kLeastEnergyOfADay);
  for (const DailyGrant& gift : kDailyGrants) {
    base.energy += gift.energy;
    base.crystal += Tables().GetShopDataById(gift.shopId)->DayGive;
  }
}

std::vector<std::string> SortedTexts(const Belongings& belongings) {
  // Sorted, so that the order in which records are listed makes no difference, and so that Beyond
  // can work on them.
  std::vector<std::string> texts = belongings.records;
  texts.push_back(WriteJson(belongings.base));
  std::ranges::sort(texts);
  return texts;
}

// Both lists must be sorted. Copies are counted: a text found twice in the first and once in the
// second is left once.
std::string Beyond(const std::vector<std::string>& some, const std::vector<std::string>& others) {
  std::vector<std::string> rest;
  std::ranges::set_difference(some, others, std::back_inserter(rest));
  return Join(rest, "\n");
}

}  // namespace

bool AreBelongingsStored() {
  return Player().PlayerBaseData && !Session().HasWaitingRequests() && !Preferences::HasUnwrittenChanges();
}

Belongings NoteBelongings(int day) {
  Belongings note{day, *Player().PlayerBaseData};
  for (const auto& [id, hero] : Player().GetIPlayerHeroDict()) note.records.push_back(WriteJson(*hero));
  for (const auto& [id, troop] : Player().GetPlayerBuduiDict()) note.records.push_back(WriteJson(*troop));
  for (const auto& piece : Player().ReturePlayerItemList()) note.records.push_back(WriteJson(*piece));
  return note;
}

void CheckBelongings(Belongings noted, int day) {
  // Given once, however many days have passed. The note came by value, so the caller's own stays
  // as it was.
  if (day > noted.day) AddDaysGifts(noted.base);
  const std::vector<std::string> before = SortedTexts(noted), after = SortedTexts(NoteBelongings(day));
  // A changed record appears twice, in its new form and in its old one.
  if (before != after) Fail("the login has made\n{}\nof\n{}", Beyond(after, before), Beyond(before, after));
}

}  // namespace ember::traveller
