// Everything that a fight asks of the level that it takes place in. Plain values are its fields; each operation does
// nothing or gives a neutral answer until a level overrides it, so units fight the same in a run and in a test.
// It also sees to it that every fight of two listed sides ends (fight_clock.cpp).
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"
#include "game/combat/run_values.h"
#include "game/combat/step_order.h"
#include "game/combat/unit/kinds.h"

namespace ember {

class AttackTriggerC;
class ExampleActor;
class SkillWindowC;
class StatusC;
struct SkillSetting;

using UnitList = std::vector<Ref<StatusC>>;

class BattleScene : public Component {
 public:
  static constexpr int kOrder = kBattleSceneOrder;

  // For the units of both lists: passives on, march prepared and held. Sets `inCardFight`.
  void SetUpFight();
  // Sets `isGameStart`, lets the march go, and brings the companions of the player's heroes.
  void StartFight();
  // Takes back `isGameStart` and `inCardFight`, and removes the shots, rains, areas, mines and stones that are left:
  // they would strike the units on the board, or those of the next fight. The units are the level's to reset.
  void EndFight();
  bool IsFighting() const { return isGameStart && !isGameOver; }
  // Somebody has lost hit points: the fight is not stuck.
  void NoteHarm() { quietTime_ = 0; }

  void OnCreated() override;
  void Step() override;

  // The lists.
  UnitList allLeftUnits, allRightUnits;
  bool inCardFight = false;  // from a card battle's set-up until it is cleared away; other modes list nobody
  UnitList& UnitsOf(BattleTeam side) { return side == BattleTeam::BlueTeam ? allLeftUnits : allRightUnits; }
  // A copy of both, without those that are gone.
  UnitList ListedUnits() const;
  bool HasNoEnemyUnits(BattleTeam side) { return inCardFight && UnitsOf(Opposite(side)).empty(); }
  virtual void UnregisterBattleUnit(StatusC& /*unit*/, bool /*left*/) {}
  virtual bool HasReviveableBattleTroop(BattleTeam /*side*/) { return false; }
  virtual int ReviveDeadBattleTroops(BattleTeam /*side*/, int /*amount*/) { return 0; }

  // The card battle.
  int heroDeathCount = 0;
  float CurGameSpeed = 1;
  virtual void RegisterKnowledgeSkillUnit(StatusC& /*unit*/) {}

  // The player's hero, and making units.
  Ref<StatusC> playerStatus;
  Ref<SkillWindowC> playerSkillWindow;
  Ref<AttackTriggerC> playerAttackC;
  Ref<ExampleActor> exActor;
  bool isPlayerAiMove = false;
  UnitList canFuhuoList;  // those who can save a dying friend
  int AllyCount = 0;      // escorted allies alive
  int enemyChongShengNum = 0;
  bool isAtkCastle = false;  // heroes and followers tell buildings from units when they choose a target
  virtual void LateChongSheng(StatusC& /*unit*/) {}
  // A lifetime of 0 or less has no end.
  virtual UnitList SummonCreature(StatusC& /*caster*/, Vec3 /*place*/, int /*creatureId*/, int /*count*/,
                                  float /*strength*/, float /*lifetime*/) {
    return {};
  }
  virtual void SummonHuanXiang(Vec3 /*place*/, StatusC& /*caster*/, int /*count*/, int /*percent*/,
                               float /*lifetime*/) {}
  virtual void SummonFuYouZhiXin(Vec3 /*place*/, StatusC& /*caster*/, int /*count*/, int /*percent*/) {}
  virtual void SpawnHeiZhiJun(StatusC& /*dead*/, StatusC& /*raiser*/) {}
  virtual void SummonDilei(Vec3 /*place*/, const SkillSetting& /*skill*/, StatusC& /*caster*/, int /*count*/) {}
  virtual void SummonZaoZeDi(Vec3 /*place*/, const SkillSetting& /*skill*/, StatusC& /*caster*/) {}
  virtual void SummonBingYu(Vec3 /*place*/, const SkillSetting& /*skill*/, StatusC& /*caster*/) {}
  virtual void SummonStone(Vec3 /*place*/, float /*lifetime*/) {}
  virtual void RefreshEnemy(StatusC& /*dead*/) {}
  virtual void JustRefreshEnemy() {}
  virtual void RefreshAlly() {}
  // True: the player's troops take their hero's bonuses anew. False: the enemies those of their boss.
  virtual void RefreshLeaderAddTroop(bool /*isPlayer*/) {}
  virtual int CheckRenZuNum() { return 0; }
  virtual void ChangeToNoAi() {}
  virtual void ShowCastleDestory(Vec3 /*place*/) {}

  // The hero's followers, in groups. Each group has an object at whose place it gathers.
  std::vector<Ref<Object>> TeamTranList;
  // `group` counts the buttons of the groups. Gives the place of its object in the list.
  virtual int TroopIndexOf(int group) { return group; }
  virtual void MoveToTarget(int /*group*/) {}
  virtual void CancelToControl(int /*group*/) {}

  // The level.
  bool isGameStart = false;
  bool isGameOver = false;
  Vec2 marchBounds{-1000, 1000};  // the x at which a march ends at the latest, so that nobody walks out of the picture
  bool showsPictures = true;      // false where nobody watches: what is only a picture is not made
  // Entry 0 is raised by heroes and holds for all others, entry 1 is raised by bosses and holds for heroes.
  std::array<int, 2> zhiYueMoFaList{};                    // seconds more of cooldown
  std::array<int, 2> tanSheXiShouList{};                  // bounces less
  int canAtkInCastlePlayer = 0, canAtkInCastleEnemy = 0;  // fallen buildings of each side
  virtual Vec3 CheckInBoundPos(Vec3 place) { return place; }
  // Moves the object to where it can stand near that place.
  virtual void SitPlace(bool /*isFly*/, Object& object, Vec3 place) { object.SetPosition(place); }
  virtual void AddStone(int /*amount*/) {}
  virtual bool CheckIsSenLin() { return false; }
  virtual int GetRanDonMosId(int /*level*/) { return 0; }
  // All units with the side's tag, as last listed or listed anew.
  virtual UnitList GetNewestAllys(bool /*refresh*/) { return {}; }
  virtual UnitList GetNewestEnemys(bool /*refresh*/) { return {}; }
  virtual int GetAllDeathNum() { return 0; }
  virtual int GetHeroMaxLv() { return 1; }
  virtual void TimeBackGo(int /*floors*/) {}
  virtual void PauseGame();
  virtual void ContinueGame();

  // The run.
  virtual RunValues& Run() { return ownRun_; }
  virtual Template GetUnitPrefab(std::string_view /*icon*/, int /*creatureId*/) { return nullptr; }
  virtual int MainHeroLevel() { return 1; }
  virtual int GetRewardMonId() { return 0; }
  virtual void RefreshOuterRewardShow() {}

  // What the player is shown and hears.
  Ref<Object> UIPlaceObj;  // on a canvas: holds what floats over the field
  int nowbossid = 0;
  Ref<StatusC> shownBoss;  // whose hit points stand at the top of the screen
  virtual void RecordDamage(StatusC& /*attacker*/, int /*damage*/, DamageType /*kind*/) {}
  virtual void RecordBearDamage(StatusC& /*unit*/, int /*damage*/) {}
  virtual void ShowBossHp(std::string_view /*text*/, float /*fill*/) {}
  virtual void CloseBossHpShow() {}
  // `shownBoss` has fallen.
  virtual void ShowNextBoss() { CloseBossHpShow(); }
  virtual void EndShow(bool /*won*/) {}
  virtual void RequestAttackSound(std::string_view /*clip*/, float /*volume*/, float /*pitchRange*/) {}

 private:
  void BreakStandoff();
  void WearDown(int percent);

  RunValues ownRun_;
  double fightTime_ = 0;
  double quietTime_ = 0;
  int wornSeconds_ = 0;
};

// That of the open scene. Outside a level a neutral one answers, in which no fight ever starts.
BattleScene& Battle();

}  // namespace ember
