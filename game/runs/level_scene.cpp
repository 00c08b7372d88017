// What a fight asks of its level, each question handed on to whoever owns the answer.
#include "engine/object/types.h"
#include "game/battle/cards/card_effects.h"
#include "game/battle/cards/game_manager.h"
#include "game/battle/combat/field/field_objects.h"
#include "game/battle/units/battle_audio.h"
#include "game/battle/units/spawn_player.h"
#include "game/battle/units/unit_manager.h"
#include "game/records/message_records.h"
#include "game/runs/floor/huanjin_map.h"
#include "game/runs/migong_manager.h"
#include "game/runs/temp_data_save.h"
#include "game/runui/hud/damage_statistic_panel.h"
#include "game/runui/hud/migong_ui.h"
#include "game/runui/screens/result/game_over_screen.h"

namespace ember {
namespace {

// The owners are looked up anew at each call, so the scene keeps no pointer to a manager that has
// gone. Instance is followed without a test: a fight may ask only while the level's managers
// stand.
MiGongManager& Master() { return *MiGongManager::Instance; }
GameManager& Cards() { return *GameManager::Instance; }
SpawnPlayerC& Factory() { return *Master().spawnPlayerC; }
// Reached in two steps, through Master's spawnPlayerC and then its unitManager, so both must be
// set before a unit can be taken off the lists.
UnitManager& Units() { return *Factory().unitManager; }

// Lets the battle code ask through BattleScene without knowing the run, the cards or the screens.
// It keeps no state of its own in these methods; a new question needs a virtual there and an
// override here.
class LevelScene : public BattleScene {
 public:
  EMBER_FIELDS(UIPlaceObj)

  // The lists and the card battle.
  void UnregisterBattleUnit(StatusC& unit, bool left) override { Units().UnregisterBattleUnit(unit, left); }
  bool HasReviveableBattleTroop(BattleTeam side) override { return Units().HasReviveableBattleTroop(side); }
  int ReviveDeadBattleTroops(BattleTeam side, int amount) override {
    return Units().ReviveDeadBattleTroops(side, amount);
  }
  // Goes to the card battle's skillEffectManager, not to the unit lists, so it depends on
  // GameManager rather than on Factory.
  void RegisterKnowledgeSkillUnit(StatusC& unit) override {
    Cards().skillEffectManager->RegisterKnowledgeSkillUnit(unit);
  }

  // Making units.
  void LateChongSheng(StatusC& unit) override { Factory().LateChongSheng(unit); }
  // Gives the new units back to the caller; the summons that follow return nothing.
  UnitList SummonCreature(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                          float lifetime) override {
    return Factory().SummonCreature(caster, place, creatureId, count, strength, lifetime);
  }
  // Place comes before caster here, the other way round from SummonCreature. Count and percent are
  // both int, so exchanging them would compile without a word.
  void SummonHuanXiang(Vec3 place, StatusC& caster, int count, int percent, float lifetime) override {
    Factory().SummonHuanXiang(place, caster, count, percent, lifetime);
  }
  void SummonFuYouZhiXin(Vec3 place, StatusC& caster, int count, int percent) override {
    Factory().SummonFuYouZhiXin(place, caster, count, percent);
  }
  // Both arguments are units of the same type, so their order matters: first the one who died,
  // then the one who raises.
  void SpawnHeiZhiJun(StatusC& dead, StatusC& raiser) override { Factory().SpawnHeiZhiJun(dead, raiser); }
  // Mines, and the swamp, ice and stones below, are placed by free functions of the field and not
  // by Factory.
  void SummonDilei(Vec3 place, const SkillSetting& skill, StatusC& caster, int count) override {
    PlaceMines(place, skill, caster, count);
  }
  void SummonZaoZeDi(Vec3 place, const SkillSetting& skill, StatusC& caster) override {
    PlaceSwamp(place, skill, caster);
  }
  void SummonBingYu(Vec3 place, const SkillSetting& skill, StatusC& caster) override {
    PlaceIceField(place, skill, caster);
  }
  // Has neither skill nor caster, unlike the three before it: the stones get just a place and a
  // lifetime.
  void SummonStone(Vec3 place, float lifetime) override { PlaceStones(place, lifetime); }
  // One death, two steps: the gold for the kill is dropped, then the enemies are refreshed, both
  // for the same unit. JustRefreshEnemy is the way to refresh with no death and no gold.
  void RefreshEnemy(StatusC& dead) override {
    Factory().DropKillGold(dead);
    Factory().RefreshEnemy(dead);
  }
  void JustRefreshEnemy() override { Factory().JustRefreshEnemy(); }
  void RefreshAlly() override { Factory().RefreshAlly(); }
  void RefreshLeaderAddTroop(bool isPlayer) override { Factory().RefreshLeaderAddTroop(isPlayer); }
  int CheckRenZuNum() override { return Factory().CheckRenZuNum(); }
  void ChangeToNoAi() override { Factory().ChangeToNoAi(); }
  void ShowCastleDestory(Vec3 place) override { Factory().ShowCastleDestory(place); }
  void MoveToTarget(int group) override { Factory().MoveToTarget(group); }
  void CancelToControl(int group) override { Factory().CancelToControl(group); }
  int TroopIndexOf(int group) override { return Factory().TroopIndexOf(group); }

  // The level.
  Vec3 CheckInBoundPos(Vec3 place) override { return MiGongManager::CheckInBoundPos(place); }
  void SitPlace(bool isFly, Object& object, Vec3 place) override { Master().SitPlace(isFly, object, place); }
  void AddStone(int amount) override { Master().AddStone(amount); }
  bool CheckIsSenLin() override { return Master().CheckIsSenLin(); }
  int GetRanDonMosId(int level) override { return Master().GetRanDonMosId(level); }
  UnitList GetNewestAllys(bool refresh) override { return Master().GetNewestAllys(refresh); }
  UnitList GetNewestEnemys(bool refresh) override { return Master().GetNewestEnemys(refresh); }
  int GetAllDeathNum() override { return Master().GetAllDeathNum(); }
  // Asked of the class and not of Master(), so this call itself needs no instance.
  int GetHeroMaxLv() override { return MiGongManager::GetHeroMaxLv(); }
  void TimeBackGo(int floors) override { Master().TimeBackGo(floors); }

  // The run.
  RunValues& Run() override { return *TempDataSave::Instance; }
  Template GetUnitPrefab(std::string_view icon, int creatureId) override {
    return TempDataSave::GetUnitPrefab(icon, creatureId);
  }
  // The main hero is the first of the run's list. The list must be filled before a fight asks, for
  // at(0) throws on an empty one.
  int MainHeroLevel() override { return TempDataSave::Instance->tempHeroDataList.at(0)->heroLv; }
  // Answered by Factory, although it stands among the questions about the run.
  int GetRewardMonId() override { return Factory().GetRewardMonId(); }
  void RefreshOuterRewardShow() override { Cards().huanJinMap->RefreshOuterRewardShow(); }

  // What the player is shown and hears.
  void RecordDamage(StatusC& attacker, int damage, DamageType kind) override {
    // There may be no meter. The damage is then not counted, and the fight goes on.
    if (const auto meter = DamageMeter()) meter->RecordDamage(attacker, damage, kind);
  }
  // Counts for the unit that was hit, where RecordDamage counts for the one that struck.
  void RecordBearDamage(StatusC& unit, int damage) override {
    if (const auto meter = DamageMeter()) meter->RecordBearDamage(unit, damage);
  }
  // Unlike the meter, this panel and the result screen are not tested for, so they must be there
  // when a boss appears or the fight ends.
  void ShowBossHp(std::string_view text, float fill) override { MiGongUI::Instance->ShowBossHp(text, fill); }
  void CloseBossHpShow() override { MiGongUI::Instance->CloseBossHpShow(); }
  void EndShow(bool won) override { UIGameOverScreen::Instance->EndShow(won); }
  void RequestAttackSound(std::string_view clip, float volume, float pitchRange) override {
    Non3DBattleAudioManager::Instance->RequestAttackSound(clip, volume, pitchRange);
  }
};

// The class sits in an unnamed namespace, so no other source file can name it. This constant,
// built as the program starts, makes it known by its text name.
const RegisterComponent<LevelScene> kRegistered("LevelScene");

}  // namespace
}  // namespace ember
