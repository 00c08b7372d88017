// The level of the tests and of the fight runner: the scene "Fight" (tests/data/fight/scene.xml) with the least that
// a fight needs around it. It makes units, keeps the two lists, brings the dead back and sums the damage.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/base/random.h"
#include "game/battle/combat/battle_scene.h"
#include "game/battle/combat/unit/status.h"

namespace ember {

struct UnitOrder {
  int creatureId = 0;
  BattleTeam side = BattleTeam::BlueTeam;
  Vec3 place{0};
  int level = 1;
  std::optional<std::string> skills;  // in place of the creature's own
  std::optional<BaseHData> values;    // in place of the creature's own
  SummonType summonType = SummonType::normalTroops;
  bool listed = true;
  std::string figure;  // in place of the creature's own; with it a hero's creature is made as a soldier
};

class FightScene : public BattleScene {
 public:
  enum class Winner { Open, Left, Right, None };
  struct Score {
    int count = 0, lost = 0;
    int64_t dealt = 0, taken = 0;
  };

  // Opens the scene anew, with the tables loaded and the wall switched off.
  static FightScene& Open();

  // unit_maker.cpp. The first hero of the player's side becomes `playerStatus`.
  StatusC& Make(const UnitOrder& order);
  // One frame for the starts of the components, then set-up and start.
  void Begin();
  // What the end of a card battle does to a unit.
  static void ResetAfterFight(StatusC& unit);
  // Open while both lists hold somebody.
  Winner Result() const;
  // Across the whole field at x = 0, for walkers and flyers.
  void SetWall(bool standing);

  std::map<std::pair<BattleTeam, int>, Score> scores;  // by side and creature
  int gold = 0;
  int floorsBack = 0;
  bool isForest = false;
  std::vector<std::string> sounds;  // as they were asked for
  Ref<SoundSource> speaker;         // with one they are heard too
  std::vector<Vec3> ruins;
  std::string bossBar;  // its text and fill; empty while it is closed
  Ref<StatusC> boss;    // whose bonuses the enemies take

  void UnregisterBattleUnit(StatusC& unit, bool left) override;
  bool HasReviveableBattleTroop(BattleTeam side) override;
  int ReviveDeadBattleTroops(BattleTeam side, int amount) override;
  void LateChongSheng(StatusC& unit) override;
  void ChangeToNoAi() override;
  void MoveToTarget(int group) override;
  void CancelToControl(int group) override;
  int GetRewardMonId() override { return 1001; }
  Vec3 CheckInBoundPos(Vec3 place) override;
  void SitPlace(bool isFly, Object& object, Vec3 place) override;
  void AddStone(int amount) override { gold += amount; }
  bool CheckIsSenLin() override { return isForest; }
  UnitList GetNewestAllys(bool refresh) override;
  UnitList GetNewestEnemys(bool refresh) override;
  int GetAllDeathNum() override;
  int GetHeroMaxLv() override { return 60; }
  void TimeBackGo(int floors) override { floorsBack -= floors; }
  Template GetUnitPrefab(std::string_view icon, int creatureId) override;
  void RecordDamage(StatusC& attacker, int damage, DamageType kind) override;
  void RecordBearDamage(StatusC& unit, int damage) override;
  void ShowCastleDestory(Vec3 place) override { ruins.push_back(place); }
  void ShowBossHp(std::string_view text, float fill) override;
  void CloseBossHpShow() override { bossBar.clear(); }
  void EndShow(bool won) override;
  void RequestAttackSound(std::string_view clip, float volume, float pitchRange) override;

  // fight_summons.cpp
  UnitList SummonCreature(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                          float lifetime) override;
  void SummonHuanXiang(Vec3 place, StatusC& caster, int count, int percent, float lifetime) override;
  void SummonFuYouZhiXin(Vec3 place, StatusC& caster, int count, int percent) override;
  void SpawnHeiZhiJun(StatusC& dead, StatusC& raiser) override;
  void SummonDilei(Vec3 place, const SkillSetting& skill, StatusC& caster, int count) override;
  void SummonZaoZeDi(Vec3 place, const SkillSetting& skill, StatusC& caster) override;
  void SummonBingYu(Vec3 place, const SkillSetting& skill, StatusC& caster) override;
  void SummonStone(Vec3 place, float lifetime) override;
  int GetRanDonMosId(int level) override;

  // fight_leaders.cpp
  void RefreshLeaderAddTroop(bool isPlayer) override;
  int CheckRenZuNum() override;

 private:
  // Gives the soldier what holds for it of the leader's bonuses. The caller recalculates.
  static void TroopAddAttriDo(const StatusC& leader, StatusC& soldier);
  StatusC& MakeSummon(const StatusC& caster, UnitOrder order);
  Routine WatchFuYouZhiXinOwner(Ref<StatusC> owner, Ref<StatusC> heart);
  Score& ScoreOf(const StatusC& unit) { return scores[{unit.myTeam, unit.characterId}]; }
  UnitList Reviveable(BattleTeam side) const;
  Routine ChongSheng(Ref<StatusC> unit);

  UnitList fallen_;
  std::optional<bool> ended_;
  int nextOnlyId_ = 0;
  Dice pitches_{1};
};

}  // namespace ember
