// A new player's first week is one record. Its number is the week's start; its text has a flag for each chest and the
// ids of the claimed tasks: "1+0+0+0+0|101+102".
#pragma once

#include <array>
#include <vector>

namespace ember {

inline constexpr int kFirstWeekChests = 5;

struct FirstWeekClaims {
  int start = 0;
  std::array<bool, kFirstWeekChests> chests{};
  std::vector<int> tasks;
};

// Makes the record when it is missing. The week counts from the midnight before.
void BeginFirstWeek();
FirstWeekClaims ReadFirstWeek();
// Sends the record.
void WriteFirstWeek(const FirstWeekClaims& claims);

}  // namespace ember
