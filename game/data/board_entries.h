// The text in which an arena board is stored and sent: a version, then an entry for each cell that holds something.
//
//   PVPV3|2+1001+1,2+5#120+14.5+3+0+0+1.2+25+2#503+2;508+1|...
//         type+id+x,y+count # hp+attack+defence+magic+resistance+interval+life steal+level # skills
//
// Version 2 names its skills "503+508", all at level 1. The text may come from another player. Here it is only cut into
// its fields, of which each reader believes as much as it needs to; the battle's reader is arena_text.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/text_forms.h"

namespace ember {

inline constexpr std::string_view PvpSnapshotVersion = "PVPV3";

struct PvpEntry {
  std::string text;
  bool isVersion3 = true;
  std::vector<std::string> head, stats;  // none of either when it lacks its second section
  std::vector<SkillEntry> skills;        // those with an id and a level above 0, as they are written
};

// None for a text of no known version.
std::vector<PvpEntry> SplitPvpFormation(std::string_view text);
PvpEntry SplitPvpEntry(std::string_view text, bool isVersion3);

}  // namespace ember
