/*
 * Cuts a stored board by nested separators: '|' between entries, '#' between sections, '+' within
 * them. The version in front decides how skills are read and is handed down to each entry. Head
 * and stats stay texts; only skills become numbers.
 */
#include "game/data/board_entries.h"

#include "engine/base/text.h"
#include "game/data/number_fields.h"

namespace ember {
namespace {

constexpr std::string_view kOlderVersion = "PVPV2";

// The '+' changes its role: in version 3 it stands between id and level, so "503+2;508+1" gives
// 503 at level 2 and 508 at level 1, while in version 2 it separates the skills.
std::vector<SkillEntry> ReadSkills(std::string_view text, bool isVersion3) {
  std::vector<SkillEntry> skills;
  for (const std::string& piece : Split(text, isVersion3 ? ';' : '+')) {
    int id = 0, level = 1;
    const bool isRead = isVersion3 ? ReadExactly(Split(piece, '+'), id, level) : ReadField(piece, id);
    if (isRead && id > 0 && level > 0) skills.push_back({id, level});
  }
  return skills;
}

}  // namespace

PvpEntry SplitPvpEntry(std::string_view text, bool isVersion3) {
  const std::vector<std::string> sections = Split(text, '#');
  PvpEntry entry{std::string(text), isVersion3};
  if (sections.size() < 2) return entry;
  entry.head = Split(sections[0], '+');
  entry.stats = Split(sections[1], '+');
  if (sections.size() > 2) entry.skills = ReadSkills(sections[2], isVersion3);
  return entry;
}

std::vector<PvpEntry> SplitPvpFormation(std::string_view text) {
  const std::vector<std::string> parts = Split(text, '|');
  if (parts[0] != PvpSnapshotVersion && parts[0] != kOlderVersion) return {};
  std::vector<PvpEntry> entries;
  for (size_t i = 1; i < parts.size(); ++i) entries.push_back(SplitPvpEntry(parts[i], parts[0] == PvpSnapshotVersion));
  return entries;
}

}  // namespace ember
