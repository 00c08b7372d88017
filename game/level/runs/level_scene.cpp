// What a fight asks of its level, each question handed on to whoever owns the answer. Those about units
// are answered by ArmyScene.
#include "engine/object/types.h"
#include "game/combat/unit/status.h"
#include "game/data/player_records.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/army_scene.h"
#include "game/level/units/level_links.h"

namespace ember {
namespace {

// Looks its owners up anew at each call and keeps none of them. A new question to the level
// belongs here as an override that hands it on.
class LevelScene : public ArmyScene {
 public:
  EMBER_FIELDS(marchBounds)

  // The card battle and the map.
  void RegisterKnowledgeSkillUnit(StatusC& unit) override {
    Game().skillEffectManager->RegisterKnowledgeSkillUnit(unit);
  }
  void RefreshEnemy(StatusC& dead) override {
    // The map is told first, then the base class does its own part. This override replaces the
    // base method, so without the second call that part would be skipped.
    Map().RefreshEnemy(dead);
    ArmyScene::RefreshEnemy(dead);
  }
  void ShowCastleDestory(Vec3 place) override { Map().ShowCastleDestory(place); }

  // The level.
  Vec3 CheckInBoundPos(Vec3 place) override { return MiGongManager::CheckInBoundPos(place); }
  void SitPlace(bool isFly, Object& object, Vec3 place) override { Master().SitPlace(isFly, object, place); }
  void AddStone(int amount) override { Master().AddStone(amount); }
  bool CheckIsSenLin() override { return Master().CheckIsSenLin(); }
  int GetRanDonMosId(int level) override { return Master().GetRanDonMosId(level); }
  UnitList GetNewestAllys(bool refresh) override { return Master().GetNewestAllys(refresh); }
  UnitList GetNewestEnemys(bool refresh) override { return Master().GetNewestEnemys(refresh); }
  int GetAllDeathNum() override { return Master().GetAllDeathNum(); }
  // Asked of the class, not of Master(), since it needs no instance.
  int GetHeroMaxLv() override { return MiGongManager::GetHeroMaxLv(); }
  void TimeBackGo(int floors) override { Master().TimeBackGo(floors); }
  void PauseGame() override { Game().PauseGame(); }
  void ContinueGame() override { Game().ContinueGame(); }

  // The run.
  RunValues& Run() override { return ThisRun(); }
  // The main hero stands first in the run's list. On an empty list at() throws, so the heroes must
  // be filled in before a fight asks.
  int MainHeroLevel() override { return ThisRun().tempHeroDataList.at(0)->heroLv; }
  int GetRewardMonId() override { return Map().GetRewardMonId(); }
  void RefreshOuterRewardShow() override { TowerMap().RefreshOuterRewardShow(); }

  // What the player is shown and hears.
  void RecordDamage(StatusC& attacker, int damage, DamageType kind) override {
    View().RecordDamage(attacker, damage, kind);
  }
  void RecordBearDamage(StatusC& unit, int damage) override { View().RecordBearDamage(unit, damage); }
  void ShowBossHp(std::string_view text, float fill) override { View().ShowBossHp(text, fill); }
  void CloseBossHpShow() override {
    // 0 and an empty reference stand for no boss on show. They are reset together with the view,
    // so that the record and the bar do not disagree.
    nowbossid = 0;
    shownBoss = {};
    View().CloseBossHpShow();
  }
  void ShowNextBoss() override {
    // Clears the old boss first, so the bar stays closed if no other is found.
    CloseBossHpShow();
    for (const Ref<StatusC>& enemy : GetNewestEnemys(true)) {
      // Of a common enemy, a dead boss and two living bosses, the first living one is taken.
      if (!enemy->isBoss || enemy->isDead) continue;
      PresentBoss(*enemy);
      // The boss has to be presented before its health is shown. Returning here leaves further
      // bosses for a later call.
      return enemy->UpdateHpShow();
    }
  }
  // A lost fight comes through here too, with `won` false.
  void EndShow(bool won) override { Master().EndLevel(won); }
};

const RegisterComponent<LevelScene> kRegistered("LevelScene");

}  // namespace
}  // namespace ember
