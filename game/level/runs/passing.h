// The passing of one level. Its first operations pay a win, each that of a mode (mode_rules.cpp); the others are the
// steps that they share.
#pragma once

#include "game/data/rewards.h"
#include "game/level/runs/level_pass.h"

namespace ember {

class TempDataSave;

struct Passing {
  void Campaign();
  void Tower();
  void GuardWar();
  void Dungeon();
  void EquipDungeon();
  void TroopOfTheDay();
  void GemBoss();
  void EndlessField();
  void EquipBoss();

  void PayDungeon();
  void ShowGroup(LevelReward which, float delay = 0);
  // The clear reward, and that of a floor or wave so many times.
  void ShowStages(int stages);
  // All but boxes, and then the finds of the run.
  void ShowNormalReward(const std::vector<RewardEntry>& rewards, float delay);
  void Show3StarReward();
  // Each box among them becomes a piece, which goes into the bag or is sold at once.
  void ShowEquipReward(std::vector<RewardEntry> boxes, float delay, int levelBonus = 0);

  const Migong& level;
  TempDataSave& run;
  const bool wasBagFull;
  LevelPass pass;
};

}  // namespace ember
