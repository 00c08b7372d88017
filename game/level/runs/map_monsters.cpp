// The unit factory's side of a map's enemies: groups, elites and bosses, and what they are worth.
#include <algorithm>
#include <cmath>

#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/draws.h"
#include "game/level/runs/monster_group.h"
#include "game/level/runs/reward_generator.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"

namespace ember {
namespace {

constexpr std::array kKillGold{30, 40, 50, 70, 90, 120, 150, 180, 220};  // by quality, from 1
constexpr int kLeastKillGold = 5;
constexpr int kLastHeroId = 200;
constexpr float kBossScale = 1.8f, kAuraScale = 0.9f;
constexpr float kRuinSeconds = 3;

TempDataSave& Run() { return *TempDataSave::Instance; }

// In a square, row by row.
Vec3 PlaceInGroup(int index, int groupSize) {
  const int side = static_cast<int>(std::sqrt(groupSize));
  return (Vec3(index % side, 0, index / side) - Vec3(side, 0, side) * 0.5f) * SpawnPlayerC::unitSize;
}

void GiveAura(StatusC& unit) {
  const Ref<Object> aura = ShowEffectOn(GetSkillPerfab("AuraSimpleFire"), unit.Owner());
  if (aura) aura->SetLocalScale(Vec3(kAuraScale));
}

}  // namespace

// Whoever has been met can be found as a troop.
Rec<Creature> SpawnPlayerC::DrawMonster(std::string_view ids) {
  const int id = AnyOf(ParseInts(ids, '|')), kind = TroopIdWithoutBranch(id);
  if (std::ranges::count(rewardMonsterIdList, kind) == 0) rewardMonsterIdList.push_back(kind);
  return Tables().GetBaseCreatureDataByID(id);
}

StatusC& SpawnPlayerC::MakeMonster(Object& point, const Creature& creature, int index, int groupSize) {
  StatusC& unit = BaseSpawnOneMonster(point.Position() + PlaceInGroup(index, groupSize), point.Rotation(),
                                      TempDataSave::GetUnitPrefab(creature.Icon, creature.ID), false, false, 1);
  unit.Owner().SetName(fmt::format("Monster_{}{}", creature.Icon, index));
  LetFight(unit);
  return unit;
}

StatusC& SpawnPlayerC::MakeBoss(Object& point, const Creature& creature) {
  StatusC& boss = BaseSpawnOneMonster(point.Position(), point.Rotation(),
                                      TempDataSave::GetUnitPrefab(creature.Icon, creature.ID), false, false, 1);
  bossStatus = boss;
  LetFight(boss);
  GiveAura(boss);
  return boss;
}

void SpawnPlayerC::SpawnSingleMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult,
                                      bool isSpecail, bool isAgress, bool isJingYing) {
  const Rec<Creature> creature = DrawMonster(monsterStr);
  for (int i = 0; i < monsterNum; ++i) {
    StatusC& unit = MakeMonster(startTrans, *creature, i, monsterNum);
    unit.isAggress = isAgress;
    unit.isJingYing = isJingYing && i == 0;
    if (isJingYing) GiveAura(unit);
    SetMiGongMonsterData(creature, unit, isSpecail ? diffcult * 2 : diffcult, isSpecail, monsterNum, "", false);
  }
}

void SpawnPlayerC::SpawnRandomMonster(Object& startTrans, std::string_view monsterStr, int monsterNum, float diffcult) {
  for (int i = 0; i < monsterNum; ++i) {
    const Rec<Creature> creature = DrawMonster(monsterStr);
    SetMiGongMonsterData(creature, MakeMonster(startTrans, *creature, i, monsterNum), diffcult, false, 0, "", false);
  }
}

// Each group has a point of its own, as long as there are enough.
void SpawnPlayerC::SpawnBossMonster(Points spawnTrans, int bossMonsterNum, std::string_view bossMonster,
                                    bool isAgress) {
  for (int i = 0; i < bossMonsterNum; ++i) {
    const MonsterGroup group(bossMonster);
    const Ref<Object> point = spawnTrans.size() == 1 ? spawnTrans.front() : TakeAnyOf(spawnTrans);
    SpawnSingleMonster(*point, group.ids, group.count, group.strength, false, isAgress, false);
  }
}

void SpawnPlayerC::SpawnSingleBoss(Object& startTrans, std::string_view bossInfo, std::string_view bossSkill,
                                   bool isAgress, bool needBoss) {
  const std::vector<std::string> info = Split(bossInfo, '+');
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(ParseInt(info[0]));
  StatusC& boss = MakeBoss(startTrans, *creature);
  boss.Owner().SetName("Boss" + creature->Icon);
  boss.Owner().SetLocalScale(Vec3(kBossScale));
  boss.isBoss = needBoss;
  boss.isAggress = isAgress;
  SetMiGongMonsterData(creature, boss, ParseFloat(info.at(1)), false, 0, bossSkill, needBoss);
  if (needBoss) ShowBossPanel(boss);
}

void SpawnPlayerC::SpawnPvpBoss(Object& startTrans) {
  const HeroList& heroes = Run().pvpHeroDataList;
  huanJinBoss = heroes.at(0)->heroId;
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(huanJinBoss);
  StatusC& boss = MakeBoss(startTrans, *creature);
  boss.Owner().SetName("Boss");
  boss.isBoss = boss.isAggress = true;
  JustSetBaseData(boss, creature, heroes.front(), pvpUpF);
  for (size_t i = 1; i < heroes.size(); ++i) {
    CalBaseData(boss.baseHData, Tables().GetBaseCreatureDataByID(heroes[i]->heroId), heroes[i], kSubHeroShare);
  }
  boss.skillWindow->InitPlayerSkill(boss, Run().pvpHero1SkillStr);
  boss.myEquipAddDict = Run().pvpEquipDictDict;
  EquipAddPower(boss);
  boss.CalculateStatus();
  boss.curHp = boss.totalHData.Hp;
  ShowBossPanel(boss);
}

void SpawnPlayerC::SpawnPvpBossMonster(const Points& spawnTrans) {
  for (const Rec<PlayerBuduiData>& troop : Run().pvpEnemyTroopList) SpawnPvpSingleMonster(*spawnTrans.at(0), troop);
}

void SpawnPlayerC::SpawnPvpSingleMonster(Object& startTrans, Rec<PlayerBuduiData> pvpPlData) {
  const int baseId = pvpPlData->buduiId, count = Run().pvpTroopDict.at(baseId);
  const int id = Tables().GetTrueTroopidByBaseID(baseId, pvpPlData->buduiLevel) + Run().GetJinHuaNum(baseId);
  pvpTroopUpLvDict.try_emplace(id, pvpPlData->buduiLevel);
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(id);
  for (int i = 0; i < count; ++i) {
    StatusC& unit = MakeMonster(startTrans, *creature, i, count);
    unit.isAggress = true;
    SetMiGongTroopData(creature, unit, 0, true);
  }
}

void SpawnPlayerC::SetMiGongCastleData(Rec<Creature> creature, StatusC& unit, float difficult,
                                       std::string_view bossSkill) {
  unit.summonType = SummonType::Summon;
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
  unit.curHp = unit.totalHData.Hp;
}

void SpawnPlayerC::SetMiGongAllyData(Rec<Creature> creature, StatusC& unit, float diffcult) {
  unit.summonType = SummonType::Summon;
  unit.stoneReward = 0;
  JustSetMoBaseData(unit, creature, false, diffcult, 1);
  unit.skillWindow->InitCreatureSkill(unit, creature->Skill);
  unit.CalculateStatus();
}

std::vector<Rec<Skills>> SpawnPlayerC::mergeSkill(const std::vector<Rec<Skills>>& beforeskills,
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

int SpawnPlayerC::SpRewardStone(int quality) {
  return quality >= 1 && quality <= std::ssize(kKillGold) ? kKillGold[quality - 1] : kLeastKillGold;
}

int SpawnPlayerC::SpRewardStone(int cretauteId, int quality) {
  return SpRewardStone(cretauteId <= kLastHeroId ? 1 : quality + (cretauteId - kLastHeroId) / 100 * 3 - 1);
}

void SpawnPlayerC::DropKillGold(const StatusC& dead) const {
  if (Run().wanfa != WanFaType::JiXieWuJing || dead.stoneReward <= 0) return;
  const Ref<Object> generator = Instantiate(rewardPrefab, {.position = dead.Position()});
  DestroyAfter(*generator, RewardGenerator::kLifetime);
  generator->Get<RewardGenerator>()->GenerStone(dead.stoneReward);
}

int SpawnPlayerC::GetRewardMonId() { return rewardMonsterIdList.empty() ? 0 : AnyOf(rewardMonsterIdList); }

void SpawnPlayerC::SetAllEnemyFaKuang() {
  for (const Ref<StatusC>& enemy : Battle().GetNewestEnemys(true)) enemy->isAggress = true;
}

bool SpawnPlayerC::CheckAliveEnemyToWin() {
  aliveEnemyNum = static_cast<int>(std::ranges::count_if(
      Battle().GetNewestEnemys(true), [](const Ref<StatusC>& enemy) { return !enemy->isBuild && !enemy->isDead; }));
  return Battle().enemyChongShengNum + aliveEnemyNum <= 0;
}

void SpawnPlayerC::ShowCastleDestory(Vec3 vfxPos) {
  ShowEffect(castleDestoryVfxPrefab, {.position = vfxPos}, kRuinSeconds);
}

}  // namespace ember
