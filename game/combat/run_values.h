// What a fight reads of the run that it belongs to, and what it adds to it. In a level these are part of the run's
// state, which outlives the scene.
#pragma once

#include <vector>

#include "engine/base/rec.h"

namespace ember {

struct PlayerItemData;

// What the player brings along from the fights of a run.
struct RunGains {
  int timeBackNum = 0;       // times that he went back in time
  int endBossIndexHurt = 0;  // damage to the boss of a trial
  // What the hero has gained by kills: hit points, spell power, attack.
  int skillHpAdd = 0;
  float moFaJinAdd = 0, geSongZheAdd = 0;
  // Finds that are not yet on his account: gems, gold, troops by base id, equipment.
  int outCrystal = 0, outCoin = 0;
  std::vector<int> outTroopRewardList;
  std::vector<Rec<PlayerItemData>> outEquipDataList;
};

struct RunValues : RunGains {
  int wanfa = 0;             // the play mode
  bool isBossTrial = false;  // which is about the damage to the boss
  int migongId = 11;         // the level
  int pveNandu = 0;          // campaign: 1 is hard
  int huanjinNandu = 0;      // tower: 0 to 5
};

}  // namespace ember
