// What a hero or a boss gives to those whom he leads, and the power that is bought at the war statue.
#include <algorithm>
#include <functional>

#include "game/combat/unit/percent.h"
#include "game/combat/unit/status.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

using enum CampTeam;
using T = TroopAddAttribute;

bool Anyone(const StatusC&) { return true; }
// The limit itself counts as melee: only a range strictly above kRangedAbove is ranged.
bool Ranged(const StatusC& soldier) { return soldier.baseHData.AtkRange > kRangedAbove; }
bool Melee(const StatusC& soldier) { return !Ranged(soldier); }
// Level 7 is already high and 6 is still low, so each soldier gets exactly one of tuanzhanlaojiang
// and jingyingzhanshu.
bool HighTier(const StatusC& soldier) { return soldier.troopLeaderLv >= 7; }
bool LowTier(const StatusC& soldier) { return !HighTier(soldier); }
// Each camp gives its own plain function, which fits the pointer `isFor`.
template <CampTeam camp>
bool Of(const StatusC& soldier) {
  return soldier.myCamp == camp;
}

// On a board some come from the passives of all units, when a fight starts, and not from the hero.
enum OnBoard { kFromHero, kFromTeam };

// One field that is read from the leader's `leaderAddTroopAttri` and written to the same field of
// the soldier's `troopAddAttri`, provided that `isFor` accepts the soldier.
struct Bonus {
  int T::* field;
  bool (*isFor)(const StatusC& soldier) = Anyone;
  OnBoard onBoard = kFromHero;
};

// The rows marked kFromTeam are those that ApplyTeamBonuses writes. A bonus that moves from one
// source to the other must change in both places, or it is written twice or not at all.
constexpr Bonus kBonuses[] = {
    {&T::allHpUp},
    {&T::allAtkUp},
    {&T::allDefUp},
    {&T::hpRecover},
    {&T::qiDaoAdd},
    {&T::atkAdd},
    {&T::kezhijingying},
    {&T::jianshefanghu},
    {&T::tuanzhanlaojiang, LowTier},
    {&T::jingyingzhanshu, HighTier},
    {&T::renzujiahu, Of<Renzu>},
    {&T::renzujiahuP, Of<Renzu>},
    {&T::senlinjiahu, Of<Senlin>},
    {&T::shouzujiahu, Of<Shouzu>},
    {&T::bingxuejiahu, Of<Bingxue>},
    {&T::diyujiahu, Of<Diyu>},
    {&T::wanglingjiahu, Of<Wangling>},
    {&T::nearHpAdd, Melee, kFromTeam},
    {&T::farAtkUp, Ranged, kFromTeam},
    {&T::farDamageDown, Anyone, kFromTeam},
    {&T::nearDamageDown, Anyone, kFromTeam},
    {&T::magicDamageDown, Anyone, kFromTeam},
    {&T::moveAdd, Anyone, kFromTeam},
    {&T::rangeAdd, Anyone, kFromTeam},
    {&T::moji, Anyone, kFromTeam},
};
constexpr bool StatusC::* kTraits[] = {&StatusC::emobudui, &StatusC::tulongzhe};
constexpr int BaseHData::* kPercents[] = {&BaseHData::Hp_P, &BaseHData::Atk_P, &BaseHData::AtkSpeed_P,
                                          &BaseHData::Range_P, &BaseHData::Move_P};
constexpr std::pair<CampTeam, int StatusC::*> kCampBonuses[] = {
    {Renzu, &StatusC::campRenZu},     {Senlin, &StatusC::campSenLin}, {Shouzu, &StatusC::campShouZu},
    {Bingxue, &StatusC::campBingXue}, {Diyu, &StatusC::campDiYu},     {Wangling, &StatusC::campWangLing},
    {JiXie, &StatusC::campJiXie},
};
constexpr int kPercentHealedByPower = 20;

// A soldier who does not qualify gets 0 rather than being skipped, so that the assignment in the
// callers also wipes what an earlier leader gave.
int Given(const Bonus& bonus, const StatusC& leader, const StatusC& soldier) {
  return bonus.isFor(soldier) ? leader.leaderAddTroopAttri.*bonus.field : 0;
}

int ForItsCamp(const StatusC& leader, const StatusC& soldier) {
  return SpawnPlayerC::GetCampAdd(leader, soldier.myCamp);
}

int ForItsKind(const StatusC& leader, const StatusC& soldier) {
  return SpawnPlayerC::GetTroopIdAdd(soldier.characterId, leader.leaderAddTroopAttri.troopIdDict);
}

// TroopAddAttriDo changes only the inputs, so each soldier is recalculated right after it. Empty
// entries are passed over.
void Lead(const StatusC& leader, const UnitList& soldiers) {
  for (const Ref<StatusC>& soldier : soldiers) {
    if (!soldier) continue;
    SpawnPlayerC::TroopAddAttriDo(leader, *soldier);
    soldier->CalculateStatus();
  }
}

// The percent replaces the former one and is not added to it. The hit point display comes last,
// because it follows the recalculation.
void SetPower(StatusC& unit, int percent) {
  unit.levelUpPower = percent;
  unit.CalculateStatus();
  unit.UpdateHpShow();
}

}  // namespace

// A camp without a row in the table gives 0.
int SpawnPlayerC::GetCampAdd(const StatusC& leader, CampTeam camp) {
  const auto row = std::ranges::find_if(kCampBonuses, [&](const auto& bonus) { return bonus.first == camp; });
  return row == std::end(kCampBonuses) ? 0 : leader.*row->second;
}

// The dictionary is searched by the id without its branch, so all branches of a troop share one
// entry.
int SpawnPlayerC::GetTroopIdAdd(int troopId, const std::map<int, int>& troopIdDict) {
  const auto found = troopIdDict.find(TroopIdWithoutBranch(troopId));
  return found == troopIdDict.end() ? 0 : found->second;
}

// Everything is assigned and nothing is added up, so it may run again for the same soldier
// whenever the leader changes.
void SpawnPlayerC::TroopAddAttriDo(const StatusC& leader, StatusC& soldier) {
  for (const Bonus& bonus : kBonuses) soldier.troopAddAttri.*bonus.field = Given(bonus, leader, soldier);
  for (const auto trait : kTraits) soldier.*trait = leader.*trait;
  // These overwrite the soldier's own percents in `baseHData`, not just his bonuses.
  for (const auto percent : kPercents) soldier.baseHData.*percent = leader.baseHData.*percent;
  soldier.troopAddAttri.campAdd = ForItsCamp(leader, soldier);
  soldier.troopAddAttri.troopIdAdd = ForItsKind(leader, soldier);
}

// The percents of the base values come from buildings there.
void SpawnPlayerC::TakeBestOfLeaders(const UnitList& heroes, StatusC& soldier) {
  // Each bonus is compared by itself, so one soldier can profit from several heroes: if one gives
  // 5 attack and 10 hit points and another 8 and 3, he gets 8 and 10. The search starts at 0,
  // which is also the result without heroes. The list must hold no empty entries.
  const auto best = [&](auto given) {
    int most = 0;
    for (const Ref<StatusC>& hero : heroes) most = std::max<int>(most, given(*hero, soldier));
    return most;
  };
  for (const Bonus& bonus : kBonuses) {
    if (bonus.onBoard == kFromHero) soldier.troopAddAttri.*bonus.field = best(std::bind_front(Given, bonus));
  }
  // As numbers the flags are 0 or 1, so the soldier has a trait as soon as one hero has it.
  for (const auto trait : kTraits) soldier.*trait = best([&](const StatusC& hero, auto&) { return hero.*trait; });
  // In a fight these two are the team's.
  if (Battle().inCardFight) return;
  soldier.troopAddAttri.campAdd = best(ForItsCamp);
  soldier.troopAddAttri.troopIdAdd = best(ForItsKind);
}

void SpawnPlayerC::RefreshLeaderAddTroop(bool isHero) {
  if (isHero) {
    if (Battle().playerStatus) Lead(*Battle().playerStatus, SquadSoldiers());
    unitManager->RefreshPlayerGridLeaderBonus();
  } else if (bossStatus) {
    UnitList enemies = Battle().GetNewestEnemys(true);
    // The dead are left out here, while empty entries stay in the list and are skipped by Lead.
    std::erase_if(enemies, [](Ref<StatusC> unit) { return unit && unit->isDead; });
    Lead(*bossStatus, enemies);
  }
}

// The player's hero must exist.
void SpawnPlayerC::HeroUpPower(int percent) { SetPower(*Battle().playerStatus, percent); }

void SpawnPlayerC::TroopUpPower(int percent) {
  for (const Ref<StatusC>& soldier : SquadSoldiers()) {
    // Other soldiers of the squads, such as bought ones, keep their percent here, whereas
    // RefreshLevelUpPower sets it for the whole squad.
    if (soldier->summonType == SummonType::normalTroops) SetPower(*soldier, percent);
  }
}

void SpawnPlayerC::RefreshLevelUpPower(int percent) {
  for (const Ref<StatusC>& soldier : SquadSoldiers()) {
    // The amount is fixed before SetPower recalculates the totals: of 500 hit points it is 100,
    // even if the new percent raises the total.
    const int healed = PercentOf(soldier->totalHData.Hp, kPercentHealedByPower);
    SetPower(*soldier, percent);
    soldier->Heal(healed);
  }
}

}  // namespace ember
