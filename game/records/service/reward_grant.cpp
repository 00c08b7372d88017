/*
 * Turns reward entries into changes of a draft. Getaward hands an entry to the grant for its type;
 * a hero already owned, or a skill at its last level, becomes its worth and ends in GrantItem as a
 * balance. Granted notes the heroes, skills and troop cards that were really given. Nothing here
 * calls Draft::Store, so the changes last only if the caller does.
 */
#include "game/records/service/reward_grant.h"

#include "engine/base/number.h"
#include "game/data/experience.h"
#include "game/data/rewards.h"
#include "game/records/service/service_tables.h"
#include "game/records/service/stored_lists.h"

namespace ember {
namespace {

constexpr int kStartingBondsRow = 1016;

constexpr std::pair<int, int PlayerBaseInfo::*> kBalances[] = {
    {kGems, &PlayerBaseInfo::Crystal},        {kGold, &PlayerBaseInfo::Money},
    {kEnergy, &PlayerBaseInfo::Energy},       {kSkillPoints, &PlayerBaseInfo::SkillPoint},
    {kPlayerExp, &PlayerBaseInfo::PlayerExp}, {kHeroExp, &PlayerBaseInfo::ExpGoin},
};

void GrantWorth(Draft& draft, const RewardEntry& prize) {
  // The type of the worth is not looked at: its id is taken for an item's, and one that kBalances
  // lacks adds nothing.
  const RewardEntry worth = WorthOf(ServiceTables(), prize);
  GrantItem(draft.Change<PlayerBaseInfo>(), worth.id, worth.count);
}

void GrantHero(Draft& draft, Granted& granted, int id) {
  // Read, not Change: a hero who is already there must not mark the hero family as changed.
  if (LastWith(draft.Read<PlayerHeroInfo>().HeroList, &PlayerHeroData::heroId, id)) {
    return GrantWorth(draft, {RewardType::Hero, id});
  }
  draft.Change<PlayerHeroInfo>().HeroList.push_back(NewHero(id));
  granted.heroes = true;
}

void GrantSkillLevel(Draft& draft, Granted& granted, int id) {
  auto& books = draft.Change<PlayerSkillsInfo>().SkillList;
  const auto owned = AllWith(books, &PlayerSkillData::skillId, id);
  // Of several records with this id the last one decides, and then all are raised: levels 2 and 3
  // become 3 and 4. If the last is at its end, none is raised.
  if (!owned.empty() && IsAtLastLevel(ServiceTables(), *owned.back())) {
    return GrantWorth(draft, {RewardType::Skill, id});
  }
  for (const auto& book : owned) book->level = ClampedSum(book->level, 1);
  if (owned.empty()) books.push_back(New(PlayerSkillData{.skillId = id, .level = 1}));
  granted.skills.push_back(id);
}

void GrantTroopCards(Draft& draft, Granted& granted, int id, int cards) {
  if (cards < 1) return;
  auto& troops = draft.Change<PlayerBuduiInfo>().BuduiList;
  auto owned = AllWith(troops, &PlayerBuduiData::buduiId, id);
  // The new record joins owned, so the loop below gives it its cards like the others.
  if (owned.empty()) owned.push_back(troops.emplace_back(New(PlayerBuduiData{.buduiLevel = 1})));
  for (const auto& troop : owned) AddCards(*troop, id, cards);
  granted.troops.push_back({id, cards});
}

}  // namespace

void GrantItem(PlayerBaseInfo& base, int id, int count) {
  for (const auto& [item, balance] : kBalances) {
    if (item == id) base.*balance = ClampedSum(base.*balance, count);
  }
  if (id != kPlayerExp) return;
  const auto levels = ServiceTables().GetPlayerEXPList();
  // Runs after the loop, so that the new experience already counts towards the level.
  RaiseLevel(base.PlayerLevel, base.PlayerExp, levels, std::ssize(levels));
}

void Getaward(Draft& draft, Granted& granted, const std::vector<RewardEntry>& rewards) {
  // The count matters for items and troops alone: a hero entry with count 3 still gives one hero,
  // and a skill entry one level.
  for (const auto& [type, id, count] : rewards) {
    if (type == RewardType::Item) GrantItem(draft.Change<PlayerBaseInfo>(), id, count);
    if (type == RewardType::Hero) GrantHero(draft, granted, id);
    if (type == RewardType::Skill) GrantSkillLevel(draft, granted, id);
    if (type == RewardType::Troop) GrantTroopCards(draft, granted, id, count);
  }
}

Rec<PlayerHeroData> NewHero(int heroId) {
  return New(
      PlayerHeroData{.heroId = heroId, .heroLv = 1, .skills = ServiceTables().GetBaseCreatureDataByID(heroId)->Skill});
}

std::string StartingFormation(int firstTroopId) {
  // With troop 301 and a Value2 of "7+8" this gives "101+0+0|301+2001+6001|7+8".
  return fmt::format("101+0+0|{}+2001+6001|{}", firstTroopId, ServiceTables().GetGlobalByID(kStartingBondsRow)->Value2);
}

}  // namespace ember
