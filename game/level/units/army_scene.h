// A battle scene whose units are made and kept by the part "LevelField": it hands on to their keeper and their factory
// what a fight asks of them. What it asks of the run, the land and the HUD is left to the class that derives from it.
#pragma once

#include "game/combat/battle_scene.h"

namespace ember {

class SpawnPlayerC;
class UnitManager;

class ArmyScene : public BattleScene {
 public:
  void OnCreated() override;

  void UnregisterBattleUnit(StatusC& unit, bool left) override;
  bool HasReviveableBattleTroop(BattleTeam side) override;
  int ReviveDeadBattleTroops(BattleTeam side, int amount) override;
  void LateChongSheng(StatusC& unit) override;

  UnitList SummonCreature(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                          float lifetime) override;
  void SummonHuanXiang(Vec3 place, StatusC& caster, int count, int percent, float lifetime) override;
  void SummonFuYouZhiXin(Vec3 place, StatusC& caster, int count, int percent) override;
  void SpawnHeiZhiJun(StatusC& dead, StatusC& raiser) override;
  void SummonDilei(Vec3 place, const SkillSetting& skill, StatusC& caster, int count) override;
  void SummonZaoZeDi(Vec3 place, const SkillSetting& skill, StatusC& caster) override;
  void SummonBingYu(Vec3 place, const SkillSetting& skill, StatusC& caster) override;
  void SummonStone(Vec3 place, float lifetime) override;

  void RefreshEnemy(StatusC& dead) override;
  void JustRefreshEnemy() override;
  void RefreshAlly() override;
  void RefreshLeaderAddTroop(bool isPlayer) override;
  int CheckRenZuNum() override;
  void ChangeToNoAi() override;
  int TroopIndexOf(int group) override;
  void MoveToTarget(int group) override;
  void CancelToControl(int group) override;

  Template GetUnitPrefab(std::string_view icon, int creatureId) override;
  void RequestAttackSound(std::string_view clip, float volume, float pitchRange) override;

  // Both are found when the scene is created.
  Ref<UnitManager> unitManager;
  Ref<SpawnPlayerC> spawnPlayerC;
};

}  // namespace ember
