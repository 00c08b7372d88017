/*
 * Reads and writes the army texts by splitting from the outermost separator inwards and joining in
 * the opposite order. Fields guards the levels that need a fixed number of parts and throws when
 * there are too few. The hit point functions stand alone and also serve the groups outside the
 * formation, for the part after their "|".
 */
#include "game/level/runs/army_texts.h"

#include <algorithm>

#include "engine/base/failure.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

std::vector<std::string> Fields(std::string_view text, char separator, size_t least) {
  std::vector<std::string> fields = Split(text, separator);
  // Only too few fields fail; extra ones are left for the caller to judge, as ParseRunFormation
  // does with the leader.
  if (fields.size() < least) Fail("\"{}\" has fewer than {} fields", text, least);
  return fields;
}

// Of a list in which each entry is followed by ";".
std::vector<std::string> ClosedEntries(std::string_view text) {
  std::vector<std::string> entries = Split(text, ';');
  // Drops just the one empty piece after the closing ";". So ";120+80+60;;" gives three slots, of
  // which the first and the last are empty. A list without the closing ";" keeps its last entry.
  if (entries.back().empty()) entries.pop_back();
  return entries;
}

RunTroop ParseTroop(std::string_view entry) {
  // An empty slot still becomes a troop, with id 0, so the later ones keep their places.
  if (IsEmptyList(entry)) return {};
  const auto fields = Fields(entry, '+', 3);
  return {ParseInt(fields[0]), ParseInt(fields[1]), ParseInt(fields[2])};
}

std::vector<SoldierGroup> ParseGroups(std::string_view side) {
  if (side.empty()) return {};
  const auto lists = Fields(side, '|', 2);
  const std::vector<SoldierHps> hps = ParseTroopHps(lists[1]);
  std::vector<SoldierGroup> groups;
  for (const std::string& entry : ClosedEntries(lists[0])) {
    const auto fields = Fields(entry, '+', 2);
    const size_t place = groups.size();
    // Groups and hit points are matched by position. A group beyond the end of the hit point list
    // gets an empty one, which means unhurt.
    groups.push_back({ParseInt(fields[0]), ParseInt(fields[1]), place < hps.size() ? hps[place] : SoldierHps()});
  }
  return groups;
}

std::string GroupsText(const std::vector<SoldierGroup>& groups) {
  // A side with nobody is written as nothing at all, not as "|", and ParseGroups takes the empty
  // text back as no groups.
  if (groups.empty()) return "";
  std::string ids;
  std::vector<SoldierHps> hps;
  for (const SoldierGroup& group : groups) {
    ids += fmt::format("{}+{};", group.id, group.count);
    hps.push_back(group.hps);
  }
  return ids + "|" + TroopHpsText(hps);
}

}  // namespace

RunFormation ParseRunFormation(std::string_view text) {
  const auto parts = Fields(text, '|', 2);
  const auto heroes = Fields(parts[0], ';', 3);
  const auto leader = Fields(heroes[0], '+', 2);
  RunFormation formation{.heroes = {ParseInt(leader[0]), ParseInt(heroes[1]), ParseInt(heroes[2])}};
  // Two fields carry a share: "101+0.75" gives 0.75. The "1+1" written for an uncounted army makes
  // three fields, "101+1+1", and so reads back as no share.
  if (leader.size() == 2) formation.hpShare = ParseFloat(leader[1]);
  for (const std::string& entry : ClosedEntries(parts[1])) formation.troops.push_back(ParseTroop(entry));
  return formation;
}

std::string RunFormationText(const RunFormation& formation) {
  std::vector<std::string> troops;
  for (const RunTroop& troop : formation.troops) {
    troops.push_back(troop.id == 0 ? "0" : JoinInts({troop.id, troop.count, troop.most}, '+'));
  }
  const auto& [leader, second, third] = formation.heroes;
  const std::string health = formation.hpShare ? ShortestText(*formation.hpShare) : "1+1";
  return fmt::format("{}+{};{};{}|{}", leader, health, second, third, Join(troops, ";"));
}

int SoldiersFor(int leadership, int leader) {
  // A leadership of 100 at 30 each gives 3, and 20 at 30 gives 0, raised to 1. A cost of 0 is
  // answered before the division.
  return leader == 0 ? 1 : std::max(1, ClampToInt(int64_t{leadership} / leader));
}

std::vector<SoldierHps> ParseTroopHps(std::string_view text) {
  std::vector<SoldierHps> slots;
  for (const std::string& entry : ClosedEntries(text)) slots.push_back(ParseInts(entry, '+'));
  return slots;
}

std::string TroopHpsText(const std::vector<SoldierHps>& slots) {
  std::string text;
  // Each slot is closed even when empty, otherwise the slots after it would move up when read.
  for (const SoldierHps& slot : slots) text += JoinInts(slot, '+') + ";";
  return text;
}

OtherTroops ParseOtherTroops(std::string_view text) {
  // An empty text means no troops. Any other needs its "*", which is all that is written when both
  // sides are empty.
  if (text.empty()) return {};
  const auto sides = Fields(text, '*', 2);
  return {ParseGroups(sides[0]), ParseGroups(sides[1])};
}

std::string OtherTroopsText(const OtherTroops& troops) {
  return GroupsText(troops.bought) + "*" + GroupsText(troops.raised);
}

}  // namespace ember
