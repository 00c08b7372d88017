// How the play modes differ: one row each (mode_rules.cpp), which code asks in place of comparing modes. Only what a
// single mode has to itself is told by its number, where it happens.
#pragma once

#include <optional>
#include <string>

#include "game/core/event_names.h"
#include "game/level/runs/level_clock.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

class MiGongManager;
struct Passing;

struct ModeRules {
  int mode = 0;  // a WanFaType

  // The run.
  void (TempDataSave::*start)(const Migong& level) = &TempDataSave::StartPlainly;
  bool hasFloors = false;  // with the level's experience and finds
  bool hasWaves = false;   // which the top line counts, and whose strength is the chosen difficulty

  // The level.
  bool isRealTime = false;                   // fought without cards
  void (MiGongManager::*setUp)() = nullptr;  // puts there who does not come by cards
  LevelClock::Kind clock = LevelClock::Kind::None;
  int stratagemPool = 0;           // 0 is the one that the player has chosen
  bool playsSecondValues = false;  // of the stratagems, with their second texts

  // The end.
  int playerExp = 0;           // for a win
  std::optional<int> attempt;  // that a win takes: its place among those of the daily modes
  void (Passing::*payWin)() = nullptr;
  // Pays what a run that is given up has earned, and gives it as a reward list: none before its first stage is passed.
  std::optional<std::string> (MiGongManager::*settle)() = nullptr;
  bool canPlayAgain = true;  // after a defeat
  EventName home = UINotifEnum::OPEN_MAIN_PANEL;

  static const ModeRules kAll[];
};

const ModeRules& RulesOfMode(int mode);
// Of the run that is played.
const ModeRules& Rules();

}  // namespace ember
