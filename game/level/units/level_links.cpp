/*
 * Answers questions of the units about the run, the card battle and the board, and passes news
 * back to them. Most functions first look whether the manager they need exists and otherwise
 * return a neutral value or leave the unit as it is. The bonuses are written straight into the
 * soldier's fields, without a recalculation.
 */
#include "game/level/units/level_links.h"

#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/level/cards/board.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"

namespace ember {
namespace {

// Takes the wanted part as a pointer to member, so that a missing card battle and a missing part
// both end as an empty Ref, and one test is enough for the caller.
template <class T>
Ref<T> OfCardBattle(Ref<T> GameManager::* part) {
  return GameManager::Instance ? Game().*part : Ref<T>();
}

int PowerOfRun(int kind) { return MiGongManager::Instance ? Master().GetExtrePower(kind, 0) : 0; }

}  // namespace

int HeroPowerOfRun() { return PowerOfRun(0); }

int TroopPowerOfRun() { return PowerOfRun(1); }

// Round 1 is index 0.
int YearIndex() { return GameManager::Instance ? Game().RealRound() - 1 : -1; }

bool IsEnemyCell(Ref<MyGrid> cell) { return Board().IsEnemyGrid(cell); }

bool IsHeroAtAnEvent() {
  const Ref<MiGongEvent> event = MiGongManager::Instance ? Master().tempCurEvent : Ref<MiGongEvent>();
  return event && event->IsHeroThere();
}

void ApplyEventBuffs(StatusC& unit) {
  if (const auto events = OfCardBattle(&GameManager::randomEventManager)) {
    // The flag tells the events whether the unit stands on the red side.
    events->ApplyActiveRandomEventBuff(unit, unit.myTeam == BattleTeam::RedTeam);
  }
}

// Without a team the fields keep their values. Otherwise they are overwritten, so a second call
// does not double them. The attack range is handed over where the bonus depends on it.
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

void PresentBoss(StatusC& boss) {
  // The id and the boss are stored before the panel opens.
  Battle().nowbossid = boss.characterId;
  Battle().shownBoss = boss;
  View().ShowBossPanel(boss);
}

}  // namespace ember
