/*
 * Tells the play modes apart by a constant table and finds the row of a mode in it. A row names
 * just the fields in which its mode departs from the defaults of ModeRules. What a mode does at
 * its start, set-up, win or settling is a pointer to a member function, so whoever calls it must
 * bring the TempDataSave, MiGongManager or Passing to act on. The lookup by number serves both
 * entry points; one of them takes the number from the run that is played.
 */
#include "game/level/runs/mode_rules.h"

#include <algorithm>

#include "engine/base/failure.h"
#include "game/data/rewards.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/passing.h"

namespace ember {

using namespace UINotifEnum;

// Built at compile time, so static initializers elsewhere can read it in whatever order they run.
// Fields must be named in the order of their declaration. A pointer left out stays null, as
// `payWin` does in both Pvp rows, and has to be tested before the call. `attempt = 0` is a real
// place, unlike no attempt.
constinit const ModeRules ModeRules::kAll[] = {
    {.mode = WanFaType::Normal,
     .start = &TempDataSave::StartCampaign,
     .hasFloors = true,
     .setUp = &MiGongManager::SetUpCampaignFloor,
     .playerExp = kExpOfCampaignWin,
     .payWin = &Passing::Campaign,
     .home = OPEN_MAIN_PANEL},
    {.mode = WanFaType::HuanJin,
     .start = &TempDataSave::StartTower,
     .hasFloors = true,
     .playsSecondValues = true,
     .payWin = &Passing::Tower,
     .settle = &MiGongManager::SettleTower,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::WuJing,
     .start = &TempDataSave::StartGuardWar,
     .hasFloors = true,
     .hasWaves = true,
     .clock = LevelClock::Kind::Elapsed,
     .playsSecondValues = true,
     .payWin = &Passing::GuardWar,
     .settle = &MiGongManager::SettleGuardWar,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::GoldDungeon,
     .stratagemPool = 1,
     .playsSecondValues = true,
     .payWin = &Passing::Dungeon,
     .canPlayAgain = false,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::SkillDungeon,
     .stratagemPool = 2,
     .playsSecondValues = true,
     .payWin = &Passing::Dungeon,
     .canPlayAgain = false,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::ExpDungeon,
     .stratagemPool = 3,
     .playsSecondValues = true,
     .payWin = &Passing::Dungeon,
     .canPlayAgain = false,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::EquipDungeon,
     .stratagemPool = 4,
     .playsSecondValues = true,
     .payWin = &Passing::EquipDungeon,
     .home = OPEN_WANFA_PANEL},
    {.mode = WanFaType::OnlyTroop,
     .isRealTime = true,
     .setUp = &MiGongManager::SetUpTroopOfTheDay,
     .attempt = 1,
     .payWin = &Passing::TroopOfTheDay,
     .home = OPEN_HUODONG_PANEL},
    {.mode = WanFaType::OnlyBoss,
     .isRealTime = true,
     .setUp = &MiGongManager::SetUpBossTrial,
     .clock = LevelClock::Kind::BossTrial,
     .attempt = 0,
     .payWin = &Passing::GemBoss,
     .home = OPEN_HUODONG_PANEL},
    {.mode = WanFaType::JiXieWuJing,
     .start = &TempDataSave::StartEndlessField,
     .hasWaves = true,
     .isRealTime = true,
     .setUp = &MiGongManager::SetUpEndlessField,
     .clock = LevelClock::Kind::Elapsed,
     .attempt = 2,
     .payWin = &Passing::EndlessField,
     .settle = &MiGongManager::SettleEndlessField,
     .home = OPEN_HUODONG_PANEL},
    {.mode = WanFaType::OnlyBossEquip,
     .isRealTime = true,
     .setUp = &MiGongManager::SetUpBossTrial,
     .clock = LevelClock::Kind::BossTrial,
     .attempt = 3,
     .payWin = &Passing::EquipBoss,
     .home = OPEN_HUODONG_PANEL},
    {.mode = WanFaType::PvpFormation, .home = OPEN_PVP_PANEL},
    {.mode = WanFaType::PvpZhanGuo,
     .start = &TempDataSave::StartArenaAttack,
     .setUp = &MiGongManager::SetUpArenaAttack,
     .clock = LevelClock::Kind::Arena,
     .canPlayAgain = false,
     .home = OPEN_PVP_PANEL},
};

const ModeRules& RulesOfMode(int mode) {
  // The first match wins, so a second row for the same mode would never be found.
  const auto* rules = std::ranges::find(ModeRules::kAll, mode, &ModeRules::mode);
  // A mode without a row stops here, instead of reading past the table's end.
  if (rules == std::end(ModeRules::kAll)) Fail("there is no play mode {}", mode);
  return *rules;
}

// Looks the row up anew at each call, so it follows a change of the run's `wanfa`.
const ModeRules& Rules() { return RulesOfMode(ThisRun().wanfa); }

}  // namespace ember
