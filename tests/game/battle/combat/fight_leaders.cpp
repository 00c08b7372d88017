// What the troops of the tests' scene get from their leader: the player's from his hero, the enemies from their boss.
#include <algorithm>

#include "tests/game/battle/combat/fight_scene.h"

namespace ember {
namespace {

using Bonus = int TroopAddAttribute::*;
using T = TroopAddAttribute;

// Passed on to every soldier, whatever his camp, range or level. A new bonus that depends on none
// of these belongs here.
constexpr Bonus kForAll[] = {&T::qiDaoAdd, &T::atkAdd,   &T::farDamageDown, &T::nearDamageDown, &T::magicDamageDown,
                             &T::moveAdd,  &T::rangeAdd, &T::moji,          &T::kezhijingying,  &T::jianshefanghu,
                             &T::allHpUp,  &T::allAtkUp, &T::allDefUp,      &T::hpRecover};

// What one camp gets: a percentage read from the leader's own fields and up to two protections.
// Places left empty are null and get skipped.
struct Race {
  CampTeam camp;
  int StatusC::* percent;
  std::array<Bonus, 2> protections;
};

constexpr Race kRaces[] = {
    {CampTeam::Renzu, &StatusC::campRenZu, {&T::renzujiahu, &T::renzujiahuP}},
    {CampTeam::Senlin, &StatusC::campSenLin, {&T::senlinjiahu}},
    {CampTeam::Shouzu, &StatusC::campShouZu, {&T::shouzujiahu}},
    {CampTeam::Bingxue, &StatusC::campBingXue, {&T::bingxuejiahu}},
    {CampTeam::Diyu, &StatusC::campDiYu, {&T::diyujiahu}},
    {CampTeam::Wangling, &StatusC::campWangLing, {&T::wanglingjiahu}},
    {CampTeam::JiXie, &StatusC::campJiXie, {}},
};

// Relies on the order of SummonType: kinds listed after BuyTroops don't count as army.
bool IsOfTheArmy(const Ref<StatusC>& unit) {
  return unit && !unit->isHero && unit->summonType <= SummonType::BuyTroops;
}

}  // namespace

void FightScene::TroopAddAttriDo(const StatusC& leader, StatusC& soldier) {
  const TroopAddAttribute& given = leader.leaderAddTroopAttri;
  // Cleared first, so a second call doesn't add up, and a bonus the leader has lost disappears.
  TroopAddAttribute& got = soldier.troopAddAttri = {};
  const auto pass = [&](Bonus bonus) {
    if (bonus) got.*bonus = given.*bonus;
  };
  std::ranges::for_each(kForAll, pass);
  // Each soldier gets one of the two by his range, and below one of two by his level: 7 and above
  // the first, 6 and below the second.
  pass(soldier.baseHData.AtkRange > kRangedAbove ? &T::farAtkUp : &T::nearHpAdd);
  pass(soldier.troopLeaderLv > 6 ? &T::jingyingzhanshu : &T::tuanzhanlaojiang);
  if (const Race* race = std::ranges::find(kRaces, soldier.myCamp, &Race::camp); race != std::end(kRaces)) {
    got.campAdd = leader.*race->percent;
    std::ranges::for_each(race->protections, pass);
  }
  // All tiers of a troop count as its first.
  const auto own = given.troopIdDict.find(soldier.characterId / 1000 * 1000 + soldier.characterId % 10);
  // The key drops the tens and hundreds: 12345 looks for 12005. Without an entry the value stays
  // as cleared above.
  if (own != given.troopIdDict.end()) got.troopIdAdd = own->second;

  for (const auto percent :
       {&BaseHData::Hp_P, &BaseHData::Atk_P, &BaseHData::AtkSpeed_P, &BaseHData::Range_P, &BaseHData::Move_P}) {
    soldier.baseHData.*percent = leader.baseHData.*percent;
  }
  soldier.emobudui = leader.emobudui;
  soldier.tulongzhe = leader.tulongzhe;
}

void FightScene::RefreshLeaderAddTroop(bool isPlayer) {
  const Ref<StatusC> leader = isPlayer ? playerStatus : boss;
  if (!leader) return;
  for (const Ref<StatusC>& unit : UnitsOf(leader->myTeam)) {
    // The leader stands among the units of his own team and must not receive his own gifts.
    if (!IsOfTheArmy(unit) || unit == leader) continue;
    TroopAddAttriDo(*leader, *unit);
    // Comes after the bonuses are written, so that the recalculated values include them.
    unit->CalculateStatus();
  }
}

int FightScene::CheckRenZuNum() {
  return std::ranges::count_if(
      allLeftUnits, [](const Ref<StatusC>& unit) { return IsOfTheArmy(unit) && unit->myCamp == CampTeam::Renzu; });
}

}  // namespace ember
