/*
 * Reads the main formation's bonds from its stored text, whose parts are split by "|" and whose
 * entries are split by "+". One unusable bond makes Repair put back the whole initial list, change
 * the record in place and send it, so a call that looks like a read can write. The unlock tip
 * works from the table alone and doesn't look at the player's progress.
 */
#include "game/screens/army/formation/formation_bonds.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/global_set_type_num.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

enum FormationPart { kHeroes, kTroops, kBonds, kParts };

const std::string& GetInitialSkillGroups() {
  return Tables().GetGlobalByID(globalSetTypeNum::FirstSkillGroups)->Value2;
}

// Text that is no number counts as 0, and 0 or less is unusable without a look at the table.
bool IsUsable(const std::string& entry) {
  const int id = TryParseInt(entry).value_or(0);
  const Rec<SkillGroup> bond = id > 0 ? Tables().GetSkillGroupDataByDoSkill(id) : nullptr;
  return bond && IsUnlocked(*bond);
}

void Repair(const Rec<PlayerFormationData>& record, std::vector<std::string> parts) {
  if (parts[kHeroes].empty()) parts[kHeroes] = "101+0+0";
  if (parts[kTroops].empty()) parts[kTroops] = "0+0+0";
  parts[kBonds] = GetInitialSkillGroups();
  record->formation = Join(parts, "|");
  Player().AddPlayerFormationDataServer({record});
  LogWarning("当前阵容缺少有效技能组，已补回默认技能组：{}", record->formation);
}

}  // namespace

std::vector<int> LoadServerFormation() {
  if (const Rec<PlayerFormationData> record = ValueOrEmpty(Player().GetFormationDatasDict(), int{kMainFormation})) {
    std::vector<std::string> parts = Split(record->formation, '|');
    // A short record gets empty parts here, so the indexing by FormationPart stays in range.
    parts.resize(kParts);
    if (std::ranges::all_of(Split(parts[kBonds], '+'), IsUsable)) return ParseInts(parts[kBonds], '+');
    Repair(record, parts);
  }
  return ParseInts(GetInitialSkillGroups(), '+');
}

bool IsUnlocked(const SkillGroup& bond) { return std::ranges::count(Player().GetUnlockSkillList(), bond.DoSkill) > 0; }

std::string GetSkillGroupUnlockTip(const SkillGroup& bond) {
  const Rec<GlobalSet> pace = Tables().GetGlobalByID(globalSetTypeNum::SkillGroupPace);
  // Both are held to at least 1, since bondsAStep is a divisor below.
  const int chaptersAStep = std::max(pace->Value1, 1), bondsAStep = std::max(ParseInt(pace->Value2), 1);
  const std::vector<int> initial = ParseInts(GetInitialSkillGroups(), '+');
  int earlier = 0;
  for (const Rec<SkillGroup>& other : Tables().GetSkillGroupList()) {
    if (other->IsUse == 0 || std::ranges::count(initial, other->DoSkill) > 0) continue;
    // With 2 chapters and 3 bonds a step, the fourth bond has 3 earlier ones and opens at chapter
    // 2 * (3 / 3 + 1) = 4.
    if (other->DoSkill == bond.DoSkill)
      return fmt::format("通关第{}章解锁", chaptersAStep * (earlier / bondsAStep + 1));
    ++earlier;
  }
  return "";
}

}  // namespace ember
