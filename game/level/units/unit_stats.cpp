// Identity and base values of heroes, troops and monsters. Grown values are rounded, those of monsters truncated.
#include <algorithm>
#include <array>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using enum EquipAddType;
using A = BaseSkillAttribute;
using T = TroopAddAttribute;

// The other kinds are read with every recalculation.
constexpr std::pair<EquipAddType, int A::*> kWornForHimself[] = {
    {DamageUp, &A::damageUp},
    {WuKang, &A::wukang},
    {MagicDamageUp, &A::magicDamageUp},
    {CritAtkP, &A::critAtkPercent},
    {CirtHurt, &A::critAtkHurt},
    {MoChuang, &A::mochuan},
    {RenXing, &A::renxing},
    {HeroWuliXixue, &A::xixue},
    {ChuanTou, &A::chuanTou},
    {Dodge, &A::dodge},
    {MingZhong, &A::mingzhong},
    {Fanshang, &A::fanshang},
    {ZhenShang, &A::zhenshang},
    {HeroHpRecover, &A::hpRecover},
};
constexpr std::pair<EquipAddType, int T::*> kWornForTroops[] = {
    {TroopsAtk, &T::allAtkUp}, {TroopsDef, &T::allDefUp}, {TroopsHp, &T::allHpUp}, {TroopHpRecover, &T::hpRecover}};
constexpr int kMostToughness = 80;
constexpr std::array kKillGold{30, 40, 50, 70, 90, 120, 150, 180, 220};  // by quality, from 1
constexpr int kLeastKillGold = 5;
constexpr int kLastHeroId = 200;

// The factor is applied before the only rounding, so no rounding error is multiplied. Troops leave
// points and rank at 0.
int Grown(int base, float growth, int level, float factor, int points = 0, int rank = 0) {
  return Round(PlayerDataController::SetCretureSingleCalculatedValue(base, growth, level, points, rank) * factor);
}

// The table holds whole numbers: AtkCd 15 becomes 1.5, Move 250 becomes 2.5 and Range 150 becomes
// 1.5.
void SetPace(BaseHData& values, const Creature& creature) {
  values.AtkCd = creature.AtkCd / 10.f;
  values.Move = creature.Move * 0.01f;
  values.AtkRange = creature.Range * 0.01f;
}

// Of a monster's attack, defence and magic.
int PercentOfLevel() {
  // Outside a level the table's values count in full.
  const Rec<Migong> level = ThisLevel();
  return level ? level->DiffXiShu : 100;
}

// Those that the boss's skills do not name, at the level that fits the floor.
std::string OwnSkillsOfBossHero(const Creature& hero, std::string_view bossSkill) {
  std::vector<SkillEntry> own;
  for (const SkillEntry& entry : ParseSkillSlots(hero.Skill)) {
    if (entry.id <= 0 || Contains(bossSkill, std::to_string(entry.id))) continue;
    // The level written in the hero's row is dropped in favour of the one the run works out.
    own.push_back({entry.id, ThisRun().CalWuJinSkillLv(entry.id)});
  }
  return SkillListText(own);
}

}  // namespace

// Shared by the three ways of setting base values. The flyOrLand field is filled before
// SetFlyOrLand(), which is given no argument.
void SpawnPlayerC::SetIdentity(StatusC& unit, const Creature& creature) {
  unit.characterId = creature.ID;
  unit.characterName = creature.Name;
  unit.iconStr = creature.Icon;
  unit.quality = creature.Quality;
  unit.myCamp = static_cast<CampTeam>(creature.Camp);
  unit.onlyId = GetOnlyId();
  unit.flyOrLand = creature.FlyOrLand;
  unit.SetFlyOrLand();
}

// Health starts at the base value here, since the totals are not calculated in this step. The
// growth is added to what baseHData already holds, so calling this twice on the same values counts
// it twice.
void SpawnPlayerC::JustSetBaseData(StatusC& unit, Rec<Creature> creature, Rec<PlayerHeroData> hero, float factor) {
  SetIdentity(unit, *creature);
  unit.myLevel = hero->heroLv;
  CalBaseData(unit.baseHData, creature, hero, factor);
  SetPace(unit.baseHData, *creature);
  unit.curHp = unit.baseHData.Hp;
}

// Adds to the values instead of replacing them: Hp of 200 with a grown 300 becomes 500. Health
// takes no points of its own, hence the 0, while attack, defence and magic each use the hero's.
// The hero's rank enters all four.
void SpawnPlayerC::CalBaseData(BaseHData& values, Rec<Creature> creature, Rec<PlayerHeroData> hero, float factor) {
  const auto grown = [&](int base, float growth, int points) {
    return Grown(base, growth, hero->heroLv, factor, points, hero->heroRank);
  };
  values.Hp = ClampedSum(values.Hp, grown(creature->HP, creature->UpHP, 0));
  values.Atk += grown(creature->Atk, creature->UpAtk, hero->atkup);
  values.Def = ClampedSum(values.Def, grown(creature->Def, creature->UpDef, hero->defup));
  values.Ap += grown(creature->Ap, creature->UpAp, hero->apup);
}

// The last digit of the id is the leader level, so 1203 gives 3.
void SpawnPlayerC::JustSetCeBaseData(StatusC& unit, Rec<Creature> creature, int level, float factor) {
  SetIdentity(unit, *creature);
  unit.troopLeaderLv = creature->ID % 10;
  unit.myLevel = level;
  CalCeBaseData(unit.baseHData, creature, level, factor);
  unit.curHp = unit.baseHData.Hp;
}

// Unlike CalBaseData this overwrites, so it can be repeated for another level without anything
// piling up.
void SpawnPlayerC::CalCeBaseData(BaseHData& values, Rec<Creature> creature, int level, float factor) {
  values.Hp = Grown(creature->HP, creature->UpHP, level, factor);
  values.Atk = Grown(creature->Atk, creature->UpAtk, level, factor);
  values.Def = Grown(creature->Def, creature->UpDef, level, factor);
  values.Ap = Grown(creature->Ap, creature->UpAp, level, factor);
  values.ApDef = 0;
  SetPace(values, *creature);
}

// Attack, defence and magic follow both the strength and the level's percentage; health follows
// the strength and bossUp only. With strength 1.5 and 120 percent an attack of 40 becomes 72,
// while 500 health with bossUp 2 becomes 1500. Summons ignore the level's percentage. Attack and
// defence never fall below 1, magic may be 0.
void SpawnPlayerC::JustSetMoBaseData(StatusC& unit, Rec<Creature> creature, bool isSummon, float strength,
                                     float bossUp) {
  SetIdentity(unit, *creature);
  unit.troopLeaderLv = creature->ID % 10;
  // Divided last: with the share taken first, single precision loses a point.
  const int percent = isSummon ? 100 : PercentOfLevel();
  const auto scaled = [&](int value) { return Truncate(value * strength * percent / 100); };
  BaseHData& values = unit.baseHData;
  values.Atk = std::max(scaled(creature->Atk), 1);
  values.Def = std::max(scaled(creature->Def), 1);
  values.Ap = scaled(creature->Ap);
  values.Hp = Truncate(creature->HP * strength * bossUp);
  SetPace(values, *creature);
  unit.curHp = values.Hp;
}

// Needs the totals calculated first, as they are the upper bound: 900 on a unit with a total of
// 700 gives 700. Zero or less leaves the unit as it is.
void SpawnPlayerC::StartHurt(StatusC& unit, int hp) {
  if (hp <= 0) return;
  unit.curHp = std::min(hp, unit.totalHData.Hp);
  unit.UpdateHpShow();
}

// Adds the worn values onto the attributes present, each rounded by itself, so it must run once
// per fresh set of attributes.
void SpawnPlayerC::EquipAddPower(StatusC& unit) {
  EquipValues worn = unit.myEquipAddDict.value_or(EquipValues());
  for (const auto& [kind, field] : kWornForHimself) unit.baseSkillAttr.*field += Round(worn[kind]);
  for (const auto& [kind, field] : kWornForTroops) unit.leaderAddTroopAttri.*field += Round(worn[kind]);
  // Capped after the sum, so toughness the unit had before counts too: 70 and a worn 20 end at 80.
  unit.baseSkillAttr.renxing = std::min(unit.baseSkillAttr.renxing, kMostToughness);
}

// The boss's skills come first, then the creature's own, joined by a bar. Only ids below
// kHeroIdsBelow have their own list filtered and levelled; other creatures keep the text of their
// row. An empty side is left out together with the bar, so no empty entry arises.
std::string MonsterSkills(const Creature& creature, std::string_view bossSkill) {
  if (IsEmptyList(bossSkill)) return creature.Skill;
  const std::string own = creature.ID < kHeroIdsBelow ? OwnSkillsOfBossHero(creature, bossSkill) : creature.Skill;
  return IsEmptyList(own) ? std::string(bossSkill) : fmt::format("{}|{}", bossSkill, own);
}

// Quality 3 pays 50; a quality outside 1 to 9 pays the least, 5.
int SpawnPlayerC::SpRewardStone(int quality) {
  return quality >= 1 && quality <= std::ssize(kKillGold) ? kKillGold[quality - 1] : kLeastKillGold;
}

// Ids up to 200 pay as quality 1. Above that, every full hundred lifts the quality by 3, the
// division being done in whole numbers first: id 450 of quality 2 counts as 2 + 2 * 3 - 1 = 7 and
// pays 150.
int SpawnPlayerC::SpRewardStone(int cretauteId, int quality) {
  return SpRewardStone(cretauteId <= kLastHeroId ? 1 : quality + (cretauteId - kLastHeroId) / 100 * 3 - 1);
}

// The order matters: base values, skills and the boss's bonus must be in place before
// CalculateStatus turns them into totals. A boss has double health.
void SpawnPlayerC::SetMiGongMonsterData(Rec<Creature> creature, StatusC& unit, float diffcult, bool isSpecial,
                                        int spPkNum, std::string_view bossSkill, bool isBoss) {
  unit.isBoss = isBoss;
  // A special group shares one reward, rounded down: quality 4 among 3 gives 70 / 3 = 23 each. A
  // group size of 0 gives nothing and must be caught before the division.
  unit.stoneReward = !isSpecial ? levelStone : spPkNum == 0 ? 0 : SpRewardStone(creature->Quality) / spPkNum;
  JustSetMoBaseData(unit, creature, false, diffcult, isBoss ? 2 : 1);
  unit.skillWindow->InitCreatureSkill(unit, MonsterSkills(*creature, bossSkill));
  if (bossStatus) TroopAddAttriDo(*bossStatus, unit);
  unit.CalculateStatus();
  // JustSetMoBaseData filled health from the base value; this raises it to the total, bonuses
  // included.
  unit.curHp = unit.totalHData.Hp;
}

}  // namespace ember
