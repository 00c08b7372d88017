/*
 * Turns the short texts of tables and records into values and back. Nearly all readers cut the
 * text with Split, and the helpers differ in whether an empty piece is dropped or keeps its place,
 * which decides whether positions in a list can be trusted. Strict readers go through ParseInt and
 * throw, while lenient ones go through TryParseInt and put a default in place of what they cannot
 * read. The writers build their texts on JoinInts and use the separators that the matching readers
 * expect.
 */
#include "game/data/text_forms.h"

#include <optional>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/tables/unit_rows.h"

namespace ember {
namespace {

// Dropping the empty pieces closes the gaps, so "601++604" gives two pieces and an index no longer
// tells the place in the text.
std::vector<std::string> Pieces(std::string_view text, char separator) {
  std::vector<std::string> pieces = Split(text, separator);
  std::erase(pieces, "");
  return pieces;
}

std::vector<std::string> Entries(std::string_view list) {
  return IsEmptyList(list) ? std::vector<std::string>() : Pieces(list, '|');
}

// One that cannot be read is 0, as an empty slot is. No row has that id.
std::vector<int> Ids(std::string_view text) {
  std::vector<int> ids;
  for (const std::string& piece : Pieces(text, '+')) ids.push_back(TryParseInt(piece).value_or(0));
  return ids;
}

// Unlike Pieces this keeps empty pieces, so the index is the true place in the text. An index past
// the end gives an empty text.
std::string PieceAt(std::string_view text, char separator, size_t index) {
  const auto pieces = Split(text, separator);
  return index < pieces.size() ? pieces[index] : "";
}

std::optional<SkillEntry> TryParseSkill(std::string_view entry) {
  const auto fields = Split(entry, '+');
  // Further fields are ignored: "12+3+9" reads as skill 12 at level 3.
  if (fields.size() < 2) return {};
  const auto id = TryParseInt(fields[0]), level = TryParseInt(fields[1]);
  if (!id || !level) return {};
  return SkillEntry{*id, *level};
}

}  // namespace

std::vector<int> ParseInts(std::string_view text, char separator) {
  std::vector<int> numbers;
  if (IsEmptyList(text)) return numbers;
  for (const std::string& piece : Pieces(text, separator)) numbers.push_back(ParseInt(piece));
  return numbers;
}

std::string JoinInts(const std::vector<int>& numbers, char separator) {
  std::string text;
  for (const int number : numbers) {
    // An empty text marks the first number, since to_string never gives one. So no separator leads
    // or trails.
    if (!text.empty()) text += separator;
    text += std::to_string(number);
  }
  return text;
}

std::vector<int> MembersOf(const SkillGroup& bond) { return ParseInts(bond.SkillChild, '+'); }

std::vector<RewardEntry> ParseRewardList(std::string_view text) {
  std::vector<RewardEntry> rewards;
  for (const std::string& entry : Entries(text)) {
    const auto fields = Split(entry, ':');
    const auto type = static_cast<RewardType>(ParseInt(fields[0]));
    // Heroes and the other uncounted types may leave the count out: "2:5" is one hero 5, but
    // "1:11" fails because an item needs its count.
    const bool isCounted = type == RewardType::Item || type == RewardType::Troop;
    if (fields.size() < (isCounted ? 3 : 2)) Fail("the reward \"{}\" is not type:id:count", entry);
    // For the uncounted types a count that cannot be read becomes 1 instead of throwing.
    const int count = isCounted ? ParseInt(fields[2]) : fields.size() > 2 ? TryParseInt(fields[2]).value_or(1) : 1;
    rewards.push_back({type, ParseInt(fields[1]), count});
  }
  return rewards;
}

// All three fields are written, even where the count was left out on reading: "2:5" comes back as
// "2:5:1".
std::string RewardListText(const std::vector<RewardEntry>& rewards) {
  std::vector<std::string> entries;
  for (const auto& [type, id, count] : rewards) entries.push_back(JoinInts({static_cast<int>(type), id, count}, ':'));
  return Join(entries, "|");
}

std::string RewardGroup(std::string_view groups, size_t index) { return PieceAt(groups, '#', index); }

std::vector<SkillEntry> ParseSkillList(std::string_view text) {
  std::vector<SkillEntry> skills;
  for (const std::string& entry : Entries(text)) {
    const auto skill = TryParseSkill(entry);
    if (!skill) LogWarning("技能配置格式错误，已跳过：{}", entry);
    // A level of 0 is dropped without a warning, so "12+3|13+0" gives only skill 12. Places are
    // lost by this; ParseSkillSlots keeps them.
    if (skill && skill->level != 0) skills.push_back(*skill);
  }
  return skills;
}

std::vector<SkillEntry> ParseSkillSlots(std::string_view text) {
  std::vector<SkillEntry> slots;
  if (IsEmptyList(text)) return slots;
  // Split is used here and not Entries, because an empty piece must still fill its slot:
  // "5+1||7+2" gives three slots, the middle one free.
  for (const std::string& entry : Split(text, '|')) slots.push_back(TryParseSkill(entry).value_or(SkillEntry{}));
  return slots;
}

std::string SkillListText(const std::vector<SkillEntry>& skills) {
  std::vector<std::string> entries;
  for (const auto& [id, level] : skills) entries.push_back(JoinInts({id, level}, '+'));
  return Join(entries, "|");
}

FormationSlots ParseFormation(std::string_view text) {
  if (IsEmptyList(text)) return {};
  // Parts are found by place, so "|1001" has no heroes and one troop. Within a part a "0" stays as
  // an empty slot, while an empty piece vanishes and moves the later ones forward.
  const auto part = [&](size_t index) { return Ids(PieceAt(text, '|', index)); };
  return {part(0), part(1), part(2)};
}

std::string FormationText(const FormationSlots& formation) {
  return Join({JoinInts(formation.heroes, '+'), JoinInts(formation.troops, '+'), JoinInts(formation.skillGroups, '+')},
              "|");
}

std::vector<int> AttributeIdsOf(std::string_view addInfo) {
  // Without a bar find gives npos, and substr then takes the whole text as the list of ids.
  const std::string_view list = addInfo.substr(0, addInfo.find('|'));
  return IsEmptyList(list) ? std::vector<int>() : Ids(list);
}

int StrengthOf(std::string_view addInfo) { return TryParseInt(PieceAt(addInfo, '|', 1)).value_or(0); }

// The attributes are compared as text, strength included, so "20+7|90" and "7+20|90" count as
// different.
bool IsEqualPiece(const PlayerItemData& a, const PlayerItemData& b) {
  return a.itemid == b.itemid && a.startlevel == b.startlevel && a.level == b.level && a.addInfo == b.addInfo;
}

}  // namespace ember
