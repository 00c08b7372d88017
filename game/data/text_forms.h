// The small lists that tables, records and events carry as texts, each read and written in this one place. In all of
// them the empty text and "0" hold nothing, and empty pieces are skipped.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/player_records.h"

namespace ember {

struct SkillGroup;

inline bool IsEmptyList(std::string_view text) { return text.empty() || text == "0"; }

// "601+604+614". Throws for a piece that is no whole number.
std::vector<int> ParseInts(std::string_view text, char separator);
std::string JoinInts(const std::vector<int>& numbers, char separator);

// A bond's member skills.
std::vector<int> MembersOf(const SkillGroup& bond);

// Reward lists: "type:id:count|type:id:count". A table's field may join several by "#".

enum class RewardType { Item = 1, Hero, Skill, Troop, Equipment, Box };

// The ids of RewardType::Item.
enum ItemId {
  kGems = 11,
  kGold,
  kEnergy,
  kSkillPoints,
  kBlackCrystal,
  kPlayerExp,
  kHeroExp,
  kEntryTicket,
  kRecruitTicket,
  kRuneStone,
};

struct RewardEntry {
  RewardType type = RewardType::Item;
  int id = 0;
  int count = 0;
  bool operator==(const RewardEntry&) const = default;
};

// Throws for an entry that does not begin with three whole numbers. Only items and troops need the count.
std::vector<RewardEntry> ParseRewardList(std::string_view text);
std::string RewardListText(const std::vector<RewardEntry>& rewards);
// One list of those joined by "#", counted from 0; empty when there are not so many.
std::string RewardGroup(std::string_view groups, size_t index);

// Skill lists: "id+level|id+level".

struct SkillEntry {
  int id = 0;
  int level = 0;
  bool operator==(const SkillEntry&) const = default;
};

// The skills that a unit has, in the written order. Level 0 is left out; a malformed entry too, with a warning.
std::vector<SkillEntry> ParseSkillList(std::string_view text);
// Every entry in its place, as a hero's nine slots need it: "0+0" is a free slot, "-1+0" a closed one. A malformed
// entry reads as a free slot.
std::vector<SkillEntry> ParseSkillSlots(std::string_view text);
std::string SkillListText(const std::vector<SkillEntry>& skills);

// Formation strings: "101+0+0|1001+2001+0|601+604+614". 0 is an empty slot.

enum FormationId { kMainFormation = 1, kArenaFormation = 2, kArenaSnapshot = 3 };

struct FormationSlots {
  std::vector<int> heroes;  // the main hero first
  std::vector<int> troops;
  std::vector<int> skillGroups;  // by their DoSkill
  bool operator==(const FormationSlots&) const = default;
};

// A part that is missing or empty has no slots. An entry that is no whole number reads as an empty slot.
FormationSlots ParseFormation(std::string_view text);
std::string FormationText(const FormationSlots& formation);

// A piece's `addInfo`: its EquipRand ids and its strength score, "20+20+7|1632".

// An id that cannot be read is 0.
std::vector<int> AttributeIdsOf(std::string_view addInfo);
// 0 when the text has none.
int StrengthOf(std::string_view addInfo);
// Pieces have no id of their own: two are equal by kind, stars, level and attributes.
bool IsEqualPiece(const PlayerItemData& a, const PlayerItemData& b);

}  // namespace ember
