// The three texts in which a run carries its army from floor to floor, each read and written in this one place. The
// readers throw for a text of another form.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

// The formation: "101+0.75;102;0|1001+5+6;0;2001+1+1".

struct RunTroop {
  int id = 0;  // its base id; 0 is an empty slot
  int count = 0;
  int most = 0;
  bool operator==(const RunTroop&) const = default;
};

struct RunFormation {
  std::array<int, 3> heroes{};   // the main hero first; 0 is an empty slot
  std::optional<float> hpShare;  // of the main hero; none until the army is first recounted
  std::vector<RunTroop> troops;
  bool operator==(const RunFormation&) const = default;
};

RunFormation ParseRunFormation(std::string_view text);
std::string RunFormationText(const RunFormation& formation);
// How many soldiers of a troop this leadership fields, when each takes `leader` of it: at least one.
int SoldiersFor(int leadership, int leader);

// The hit points of the soldiers, slot by slot: ";120+80+60;;". Whoever is not listed is unhurt.

using SoldierHps = std::vector<int>;

std::vector<SoldierHps> ParseTroopHps(std::string_view text);
std::string TroopHpsText(const std::vector<SoldierHps>& slots);

// Those outside the formation, first the bought and then the raised: "1003+2;|90+75;*".

struct SoldierGroup {
  int id = 0;  // a creature
  int count = 0;
  SoldierHps hps;
  bool operator==(const SoldierGroup&) const = default;
};

struct OtherTroops {
  std::vector<SoldierGroup> bought, raised;
  bool operator==(const OtherTroops&) const = default;
};

OtherTroops ParseOtherTroops(std::string_view text);
std::string OtherTroopsText(const OtherTroops& troops);

}  // namespace ember
