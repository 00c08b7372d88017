// A map's enemies: groups, elites and bosses, and whether any is left.
#include <algorithm>
#include <cmath>

#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/draws.h"
#include "game/level/level_parts.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/monster_group.h"
#include "game/level/runs/reward_generator.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"

namespace ember {
namespace {

// Turns the text and tables that describe a map's enemies into units on the field, and tells when
// none of them is left. A spawn call settles which creature comes, has the factory build the unit
// through MakeMonster or MakeBoss, and only then gives it its numbers, since those are written
// into the finished unit. Creatures drawn for ordinary groups are also noted in
// rewardMonsterIdList, from which GetRewardMonId later picks. Deaths come back through
// RefreshEnemy, which only raises a flag; the count that decides the win is made by
// CheckAliveEnemyToWin when the watching routine asks.
constexpr float kBossScale = 1.8f, kAuraScale = 0.9f;
constexpr float kRuinSeconds = 3;

// In a square, row by row.
Vec3 PlaceInGroup(int index, int groupSize) {
  // The root is cut to a whole number, so a group that is no square gets further rows: 5 units
  // give side 2, and the fifth (index 4) stands at column 0, row 2. The group size must be at
  // least 1, or the side would be 0 and the division fail; the callers' loops ensure that.
  const int side = static_cast<int>(std::sqrt(groupSize));
  return (Vec3(index % side, 0, index / side) - Vec3(side, 0, side) * 0.5f) * SpawnPlayerC::unitSize;
}

void GiveAura(StatusC& unit) {
  // The effect may not come into being, so the reference is tested before it is scaled.
  const Ref<Object> aura = ShowEffectOn(GetSkillPerfab("AuraSimpleFire"), unit.Owner());
  if (aura) aura->SetLocalScale(Vec3(kAuraScale));
}

}  // namespace

// Whoever has been met can be found as a troop.
Rec<Creature> MapSpawner::DrawMonster(std::string_view ids) {
  // The ids are separated by '|' and one is picked at random. What is remembered is the id without
  // its branch, and just once, so meeting a kind often doesn't make it a likelier reward.
  const int id = AnyOf(ParseInts(ids, '|')), kind = TroopIdWithoutBranch(id);
  if (std::ranges::count(rewardMonsterIdList, kind) == 0) rewardMonsterIdList.push_back(kind);
  return Tables().GetBaseCreatureDataByID(id);
}

// Leaves the unit without its fighting values: each caller must set them afterwards.
StatusC& MapSpawner::MakeMonster(Object& point, const Creature& creature, int index, int groupSize) {
  StatusC& unit =
      factory->BaseSpawnOneMonster(point.Position() + PlaceInGroup(index, groupSize), point.Rotation(),
                                   TempDataSave::GetUnitPrefab(creature.Icon, creature.ID), false, false, 1);
  unit.Owner().SetName(fmt::format("Monster_{}{}", creature.Icon, index));
  SpawnPlayerC::LetFight(unit);
  return unit;
}

StatusC& MapSpawner::MakeBoss(Object& point, const Creature& creature) {
  StatusC& boss = factory->BaseSpawnOneMonster(
      point.Position(), point.Rotation(), TempDataSave::GetUnitPrefab(creature.Icon, creature.ID), false, false, 1);
  // The factory knows one boss at a time, so a later one takes the place of an earlier one here,
  // even one spawned with needBoss false.
  factory->bossStatus = boss;
  SpawnPlayerC::LetFight(boss);
  GiveAura(boss);
  return boss;
}

void MapSpawner::SpawnSingleMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult,
                                    bool isSpecail, bool isAgress, bool isJingYing) {
  // Drawn once before the loop, so the whole group is of one kind. SpawnRandomMonster draws inside
  // its loop instead and may mix kinds.
  const Rec<Creature> creature = DrawMonster(monsterStr);
  for (int i = 0; i < monsterNum; ++i) {
    StatusC& unit = MakeMonster(startTrans, *creature, i, monsterNum);
    unit.isAggress = isAgress;
    // In an elite group all units wear the aura, but the first alone counts as the elite.
    unit.isJingYing = isJingYing && i == 0;
    if (isJingYing) GiveAura(unit);
    // Special monsters get double difficulty: 1.5 becomes 3.
    factory->SetMiGongMonsterData(creature, unit, isSpecail ? diffcult * 2 : diffcult, isSpecail, monsterNum, "",
                                  false);
  }
}

void MapSpawner::SpawnRandomMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult) {
  for (int i = 0; i < monsterNum; ++i) {
    const Rec<Creature> creature = DrawMonster(monsterStr);
    factory->SetMiGongMonsterData(creature, MakeMonster(startTrans, *creature, i, monsterNum), diffcult, false, 0, "",
                                  false);
  }
}

// Each group has a point of its own, as long as there are enough.
void MapSpawner::SpawnBossMonster(Points spawnTrans, int bossMonsterNum, std::string_view bossMonster, bool isAgress) {
  // The points come as a copy, so taking from them leaves the caller's list whole. The last point
  // is never taken but shared: with 2 points and 3 groups, the second and third group stand at the
  // same one. There must be at least one point.
  for (int i = 0; i < bossMonsterNum; ++i) {
    const MonsterGroup group(bossMonster);
    const Ref<Object> point = spawnTrans.size() == 1 ? spawnTrans.front() : TakeAnyOf(spawnTrans);
    SpawnSingleMonster(*point, group.ids, group.count, group.strength, false, isAgress, false);
  }
}

void MapSpawner::SpawnSingleBoss(Object& startTrans, std::string_view bossInfo, std::string_view bossSkill,
                                 bool isAgress, bool needBoss) {
  // The text is an id and a difficulty joined by '+', so "1203+2.5" means creature 1203 at 2.5.
  // Both parts are required. The id is looked up directly and not through DrawMonster, so this
  // boss doesn't join the reward list.
  const std::vector<std::string> info = Split(bossInfo, '+');
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(ParseInt(info[0]));
  StatusC& boss = MakeBoss(startTrans, *creature);
  boss.Owner().SetName("Boss" + creature->Icon);
  boss.Owner().SetLocalScale(Vec3(kBossScale));
  boss.isBoss = needBoss;
  boss.isAggress = isAgress;
  factory->SetMiGongMonsterData(creature, boss, ParseFloat(info.at(1)), false, 0, bossSkill, needBoss);
  if (needBoss) PresentBoss(boss);
}

// Makes one boss out of the enemy's whole hero list: the first hero gives the body and the main
// values, the others add a share to them. The list must not be empty.
void MapSpawner::SpawnPvpBoss(Object& startTrans) {
  const HeroList& heroes = ThisRun().pvpHeroDataList;
  huanJinBoss = heroes.at(0)->heroId;
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(huanJinBoss);
  StatusC& boss = MakeBoss(startTrans, *creature);
  boss.Owner().SetName("Boss");
  boss.isBoss = boss.isAggress = true;
  factory->JustSetBaseData(boss, creature, heroes.front(), SpawnPlayerC::pvpUpF);
  // Starts at 1 because the hero at 0 has already been set in full; the rest go into the same
  // baseHData at kSubHeroShare.
  for (size_t i = 1; i < heroes.size(); ++i) {
    SpawnPlayerC::CalBaseData(boss.baseHData, Tables().GetBaseCreatureDataByID(heroes[i]->heroId), heroes[i],
                              SpawnPlayerC::kSubHeroShare);
  }
  boss.skillWindow->InitPlayerSkill(boss, ThisRun().pvpHero1SkillStr);
  boss.myEquipAddDict = ThisRun().pvpEquipDictDict;
  // Equipment is applied after its dictionary is set and before the totals are calculated. Health
  // is filled last, because it is copied from those totals.
  SpawnPlayerC::EquipAddPower(boss);
  boss.CalculateStatus();
  boss.curHp = boss.totalHData.Hp;
  PresentBoss(boss);
}

void MapSpawner::SpawnPvpBossMonster(const Points& spawnTrans) {
  // All troops gather at the first point, however many points there are.
  for (const Rec<PlayerBuduiData>& troop : ThisRun().pvpEnemyTroopList) SpawnPvpSingleMonster(*spawnTrans.at(0), troop);
}

void MapSpawner::SpawnPvpSingleMonster(Object& startTrans, Rec<PlayerBuduiData> pvpPlData) {
  const int baseId = pvpPlData->buduiId, count = ThisRun().pvpTroopDict.at(baseId);
  // The troop's level selects the table id, and the number from GetJinHuaNum is added to it. The
  // count, by contrast, is kept under the base id, which must be in pvpTroopDict.
  const int id = Tables().GetTrueTroopidByBaseID(baseId, pvpPlData->buduiLevel) + ThisRun().GetJinHuaNum(baseId);
  // An id that is already there keeps its first level.
  factory->pvpTroopUpLvDict.try_emplace(id, pvpPlData->buduiLevel);
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(id);
  for (int i = 0; i < count; ++i) {
    StatusC& unit = MakeMonster(startTrans, *creature, i, count);
    unit.isAggress = true;
    factory->SetMiGongTroopData(creature, unit, 0, true);
  }
}

// Makes a unit that can neither move nor strike: attack, ability power, speed and range are all
// zero. Only defence and health grow with the difficulty, and fractions are cut off, so a defence
// of 25 at 1.5 gives 37.
void MapSpawner::SetMiGongCastleData(Rec<Creature> creature, StatusC& unit, float difficult,
                                     std::string_view bossSkill) {
  unit.summonType = SummonType::Summon;
  // With no reward on him, DropKillGold leaves nothing at his death.
  unit.stoneReward = 0;
  unit.myCamp = static_cast<CampTeam>(creature->Camp);
  unit.flyOrLand = creature->FlyOrLand;
  unit.SetFlyOrLand();
  BaseHData& base = unit.baseHData;
  base.Atk = base.Ap = base.Move = base.AtkRange = 0;
  base.ApDef = 0;
  base.Def = Truncate(creature->Def * difficult);
  base.Hp = Truncate(creature->HP * difficult);
  unit.skillWindow->InitCreatureSkill(unit, MonsterSkills(*creature, bossSkill));
  unit.CalculateStatus();
  // Must follow CalculateStatus, as the total is what fills the current health.
  unit.curHp = unit.totalHData.Hp;
}

void MapSpawner::SetMiGongAllyData(Rec<Creature> creature, StatusC& unit, float diffcult) {
  unit.summonType = SummonType::Summon;
  unit.stoneReward = 0;
  factory->JustSetMoBaseData(unit, creature, false, diffcult, 1);
  unit.skillWindow->InitCreatureSkill(unit, creature->Skill);
  unit.CalculateStatus();
}

// Joins two skill lists without changing either. A worn skill replaces a known one in its place
// only if its level is higher, and a tie keeps the known one; unknown ones go to the end. Skills 7
// (level 2) and 9 (level 1) with worn 7 (level 3) and 4 (level 1) give 7 (level 3), 9, 4.
std::vector<Rec<Skills>> MapSpawner::mergeSkill(const std::vector<Rec<Skills>>& beforeskills,
                                                const std::vector<Rec<Skills>>& equipSkills) {
  std::vector<Rec<Skills>> merged = beforeskills;
  for (const Rec<Skills>& worn : equipSkills) {
    bool isNew = true;
    for (size_t i = 0; i < beforeskills.size(); ++i) {
      if (beforeskills[i]->ID != worn->ID) continue;
      isNew = false;
      if (worn->Level > beforeskills[i]->Level) merged[i] = worn;
    }
    if (isNew) merged.push_back(worn);
  }
  return merged;
}

void MapSpawner::RefreshEnemy(const StatusC& dead) {
  DropKillGold(dead);
  // While more monsters are still to be spawned, an empty field is no win, so the flag stays down.
  // WatchForTheEnd clears it when it reads it.
  if (battleWinTpye == BattleWinType::killAllEnemy && isLastSpawnMonster) isGoToCheckWin = true;
}

void MapSpawner::DropKillGold(const StatusC& dead) const {
  if (PlayMode() != WanFaType::JiXieWuJing || dead.stoneReward <= 0) return;
  const Ref<Object> generator = Instantiate(rewardPrefab, {.position = dead.Position()});
  DestroyAfter(*generator, RewardGenerator::kLifetime);
  generator->Get<RewardGenerator>()->GenerStone(dead.stoneReward);
}

// Gives 0 when no monster has been drawn yet, so callers must be ready for an id that names no
// creature.
int MapSpawner::GetRewardMonId() { return rewardMonsterIdList.empty() ? 0 : AnyOf(rewardMonsterIdList); }

void MapSpawner::SetAllEnemyFaKuang() {
  // Reaches only those on the field now; whoever is spawned later keeps the flag his spawner gave
  // him.
  for (const Ref<StatusC>& enemy : Battle().GetNewestEnemys(true)) enemy->isAggress = true;
}

bool MapSpawner::CheckAliveEnemyToWin() {
  // Buildings don't count, so a map can be won while some still stand. The count is also left in
  // aliveEnemyNum for others to read.
  aliveEnemyNum = static_cast<int>(std::ranges::count_if(
      Battle().GetNewestEnemys(true), [](const Ref<StatusC>& enemy) { return !enemy->isBuild && !enemy->isDead; }));
  // Enemies counted in enemyChongShengNum hold the win back: with nobody alive but one in that
  // count, the sum is 1 and the fight goes on.
  return Battle().enemyChongShengNum + aliveEnemyNum <= 0;
}

void MapSpawner::ShowCastleDestory(Vec3 vfxPos) {
  ShowEffect(castleDestoryVfxPrefab, {.position = vfxPos}, kRuinSeconds);
}

}  // namespace ember
