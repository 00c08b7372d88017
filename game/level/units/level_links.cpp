#include "game/level/units/level_links.h"

#include <fmt/core.h>

#include "engine/ui/slider.h"
#include "game/combat/skills/skill_window.h"
#include "game/hud/comon_tip.h"
#include "game/hud/health_bar_canvas.h"
#include "game/hud/migong_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

template <class T>
Ref<T> OfCardBattle(Ref<T> GameManager::* part) {
  return GameManager::Instance ? (*GameManager::Instance).*part : Ref<T>();
}

int PowerOfRun(int kind) { return MiGongManager::Instance ? MiGongManager::Instance->GetExtrePower(kind, 0) : 0; }

}  // namespace

int HeroPowerOfRun() { return PowerOfRun(0); }

int TroopPowerOfRun() { return PowerOfRun(1); }

int YearIndex() { return GameManager::Instance ? GameManager::Instance->RealRound - 1 : -1; }

bool IsEnemyCell(Ref<MyGrid> cell) { return Board().IsEnemyGrid(cell); }

void ApplyEventBuffs(StatusC& unit) {
  if (const auto events = OfCardBattle(&GameManager::randomEventManager)) {
    events->ApplyActiveRandomEventBuff(unit, unit.myTeam == BattleTeam::RedTeam);
  }
}

void ApplyTeamBonuses(StatusC& soldier) {
  const Ref<SkillEffectManager> team = OfCardBattle(&GameManager::skillEffectManager);
  if (!team) return;
  const float range = soldier.baseHData.AtkRange;
  TroopAddAttribute& bonuses = soldier.troopAddAttri;
  bonuses.campAdd = team->GetBattleCampLeaderAdd(soldier.myCamp);
  bonuses.troopIdAdd = team->GetBattleTroopAttributeAdd(soldier.characterId);
  bonuses.nearHpAdd = team->GetBattleMeleeHpAdd(range);
  bonuses.farAtkUp = team->GetBattleRangedDamageAdd(range);
  bonuses.farDamageDown = team->GetBattleRangedProtectionAdd();
  bonuses.nearDamageDown = team->GetBattleMeleeProtectionAdd();
  bonuses.magicDamageDown = team->GetBattleMagicProtectionAdd();
  bonuses.moveAdd = team->GetBattleTroopMoveAdd();
  bonuses.rangeAdd = team->GetBattleTroopRangeAdd(range);
  bonuses.moji = team->GetBattleTroopMagicStrikeAdd();
}

void RefreshBonds() {
  if (const auto bonds = OfCardBattle(&GameManager::skillGroupManager)) bonds->UpdateSkillGroup();
}

void ShowLevelTip(MyGrid& cell) {
  if (ComonTip::Instance) ComonTip::Instance->ShowTroopLevelTip(cell);
}

void ShowHeroPanel(StatusC& hero, Ref<HeroExp> experience) {
  const Ref<Object> holder = MiGongManager::Instance ? MiGongManager::Instance->HealthBarPanel : nullptr;
  const Ref<HealthBarCanvasC> panel = holder ? holder->GetBelow<HealthBarCanvasC>(Hidden::Include) : nullptr;
  if (!panel) return;
  panel->stat = hero;
  panel->heroExp = experience;
  panel->InitHeroIcon();
}

void ShowBossPanel(const StatusC& boss) {
  if (!MiGongUI::Instance) return;
  MiGongUI::Instance->SetBossHpData(fmt::format("{}:{}:{}:{}/{}:{}", boss.characterId, boss.iconStr, boss.characterName,
                                                boss.curHp, boss.totalHData.Hp, boss.skillWindow->mySkills));
}

void GiveHealthBar(StatusC& unit) {
  if (!MiGongUI::Instance) return;
  MiGongUI::Instance->CreateHpBar(unit, unit.isHero, unit.isBoss, unit.myTeam == BattleTeam::RedTeam);
  if (unit.myProgress) unit.myProgress->Owner().SetActive(false);
}

}  // namespace ember
