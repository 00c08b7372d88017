// What comes in the two guard wars is drawn when the run starts.
#pragma once

#include <string>
#include <vector>

namespace ember {

struct Migong;

// In the texts that the unit factory takes.
struct EndlessWave {
  std::string boss;  // "id+strength"; empty for none
  std::string bossSkills;
  std::string monsters;  // "id|id+count+strength"
};

// The waves of the endless field, at a difficulty from 0 to 5. A hero leads every third.
std::vector<EndlessWave> CalWuJinStr(const Migong& level, int difficulty);
int GetHeroBossId();
// The kinds of a guard war's years: two fights first, the boss last, and at least these three.
std::vector<int> CalWuJinLevelSeq(int years);

}  // namespace ember
