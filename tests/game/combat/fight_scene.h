// The level of the tests and of the fight runner: the scene "Fight" (tests/data/fight/scene.xml) with the least that
// a fight needs around it. Its units are made, listed and brought back by the game's own classes; it sums the damage.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "game/combat/unit/status.h"
#include "game/level/units/army_scene.h"

namespace ember {

struct Creature;

struct UnitOrder {
  int creatureId = 0;
  BattleTeam side = BattleTeam::BlueTeam;
  Vec3 place{0};
  int level = 1;
  std::optional<std::string> skills;  // in place of the creature's own
  std::optional<BaseHData> values;    // in place of the creature's own
  bool listed = true;
};

class FightScene : public ArmyScene {
 public:
  enum class Winner { Open, Left, Right, None };
  struct Score {
    int count = 0, lost = 0;
    int64_t dealt = 0, taken = 0;
  };

  // Opens the scene anew, with the tables loaded and the wall switched off.
  static FightScene& Open();

  // The first hero of the player's side becomes `playerStatus`, and that side's soldiers are his one squad.
  StatusC& Make(const UnitOrder& order);
  // One frame for the starts of the components, then set-up and start.
  void Begin();
  // What the end of a card battle does to a unit.
  static void ResetAfterFight(StatusC& unit);
  // Open while both lists hold somebody.
  Winner Result() const;
  // Across the whole field at x = 0, for walkers and flyers.
  void SetWall(bool standing);
  // By side and creature.
  std::map<std::pair<BattleTeam, int>, Score> Scores() const;

  int gold = 0;
  int floorsBack = 0;
  bool isForest = false;
  std::vector<std::string> sounds;  // as they were asked for
  std::vector<Vec3> ruins;
  std::string bossBar;  // its text and fill; empty while it is closed

  void OnCreated() override;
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
  void RecordDamage(StatusC& attacker, int damage, DamageType kind) override;
  void RecordBearDamage(StatusC& unit, int damage) override;
  void ShowCastleDestory(Vec3 place) override { ruins.push_back(place); }
  void ShowBossHp(std::string_view text, float fill) override;
  void CloseBossHpShow() override { bossBar.clear(); }
  void EndShow(bool won) override;
  void RequestAttackSound(std::string_view clip, float volume, float pitchRange) override;
  int GetRanDonMosId(int level) override;

 private:
  struct Tally {
    std::pair<BattleTeam, int> kind;
    int64_t dealt = 0, taken = 0;
  };

  StatusC& MakeHero(const Rec<Creature>& creature, const UnitOrder& order);
  StatusC& MakeSoldier(const Rec<Creature>& creature, const UnitOrder& order);
  Tally& TallyOf(StatusC& unit);

  std::map<Ref<StatusC>, Tally> tallies_;
  std::optional<bool> ended_;
};

}  // namespace ember
