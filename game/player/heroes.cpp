/*
 * Works out the values shown for a hero from his table row, his own record and his equipment, and
 * orders heroes for lists. Stats that grow with level share one formula and are described by a
 * small table; the others have their own rules in a switch.
 */
#include "game/player/heroes.h"

#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// A hero whose range is above this gains range from equipment; at 400 or less it stays as in the
// row.
constexpr int kLongestMeleeRange = 400;

// Ties a stat to the members that feed its formula, so another growing stat needs only a new row
// below.
struct GrowingStat {
  EquipAddType stat;
  int Creature::* base;
  float Creature::* growth;
  int PlayerHeroData::* points;  // null: takes none
};
constexpr GrowingStat kGrowingStats[] = {
    {EquipAddType::HeroHp, &Creature::HP, &Creature::UpHP, nullptr},
    {EquipAddType::HeroAtk, &Creature::Atk, &Creature::UpAtk, &PlayerHeroData::atkup},
    {EquipAddType::HeroDef, &Creature::Def, &Creature::UpDef, &PlayerHeroData::defup},
    {EquipAddType::HeroAp, &Creature::Ap, &Creature::UpAp, &PlayerHeroData::apup},
};

}  // namespace

float HeroValue(const Creature& row, const PlayerHeroData& hero, EquipAddType stat) {
  const float worn = PlayerDataController::SetPlayerHeroEquipDataNumType(hero.equipList, stat);
  if (const auto rule = std::ranges::find(kGrowingStats, stat, &GrowingStat::stat); rule != std::end(kGrowingStats)) {
    const int points = rule->points ? hero.*rule->points : 0;
    return worn + PlayerDataController::SetCretureSingleCalculatedValue(row.*rule->base, row.*rule->growth, hero.heroLv,
                                                                        points, hero.heroRank);
  }
  switch (stat) {
    case EquipAddType::Move: return row.Move + worn;
    case EquipAddType::AtkRange: return row.Range > kLongestMeleeRange ? row.Range + worn : row.Range;
    // Equipment adds a percentage: a rate of 2 with 20 worn gives 2.4.
    case EquipAddType::AtkCd: return (worn / 100 + 1) * AttackRateOf(row);
    // Other stats have no value of their own and come from equipment alone.
    default: return worn;
  }
}

float LeadershipOf(const Creature& row, const PlayerHeroData& hero) {
  return PlayerDataController::SetCretureSingleCalculatedValue(row.Leader, row.UpLeader, hero.heroLv, 0, 0);
}

// The fraction is dropped, so 300 gives 3. A cooldown of 0 or less gives 0 and avoids dividing by
// zero.
int AttackRateOf(const Creature& row) { return row.AtkCd > 0 ? 1000 / row.AtkCd : 0; }

std::vector<Rec<Creature>> HeroesOwnedFirst() {
  return SortedBy(Tables().GetHeroDataList(), [](const Creature& row) {
    const Rec<PlayerHeroData> hero = Player().GetPlayerHeroDataByID(row.ID);
    // False sorts before true, which puts owned heroes first, and the negated level puts higher
    // levels ahead.
    return std::pair(hero->heroId == 0, -hero->heroLv);
  });
}

}  // namespace ember
