// A bond is complete when the unit holds enough of its children. This keeps count, shows it as a glow, and lets a hero
// in real time hold the skill that the bond grants.
#include <algorithm>

#include "engine/base/random.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

// With so many children held, a bond is nearly complete.
constexpr int kNearlyComplete = 3;

struct Glow {
  std::string_view name;
  float height;
};
// For one complete bond, two, and more.
constexpr Glow kGlows[] = {{"MagicFieldWhite", 0.3f}, {"PowerupGlow2", 0}, {"MagicChargeBlue", 1}};

bool Holds(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

void EraseFirst(std::vector<int>& ids, int id) {
  if (const auto found = std::ranges::find(ids, id); found != ids.end()) ids.erase(found);
}

bool IsComplete(int bond, const std::vector<int>& held) {
  return std::ssize(held) >= Tables().GetSkillGroupData(bond)->SkillNum;
}

std::string AtFirstLevel(int skillId) { return SkillListText({{skillId, 1}}); }

void NoteChild(OrderedMap<int, std::vector<int>>& held, const OrderedMap<int, std::vector<int>>& bonds, int skillId) {
  for (const auto& [bond, children] : bonds) {
    if (Holds(children, skillId) && !Holds(held[bond], skillId)) held[bond].push_back(skillId);
  }
}

}  // namespace

void SkillWindowC::ClearBonds() {
  fetterShowDict.clear();
  oldUseFetterList = notHaveFetterList_ = notHaveHighFetterList_ = {};
  Destroy(bondGlow_);
}

void SkillWindowC::InitPlayerSkillFetter() {
  ClearBonds();
  const auto bonds = Tables().GetSkillGroupDictList();
  for (const auto& [id, levels] : mySkillDict) NoteChild(fetterShowDict, bonds, id);

  for (const auto& [bond, held] : fetterShowDict) {
    const bool isNear = std::ssize(held) >= kNearlyComplete && !IsComplete(bond, held);
    for (const int child : bonds.at(bond)) {
      if (Holds(held, child)) continue;
      notHaveFetterList_.push_back(child);
      if (isNear) notHaveHighFetterList_.push_back(child);
    }
  }
  CheckFetterCanUse();
}

void SkillWindowC::AddSkillFetter(int skillId) {
  NoteChild(fetterShowDict, Tables().GetSkillGroupDictList(), skillId);
  CheckFetterCanUse();
}

void SkillWindowC::CheckFetterRemove(int skillId) {
  for (const auto& [bond, children] : Tables().GetSkillGroupDictList()) {
    if (Holds(children, skillId)) LeaveBond(bond, skillId);
  }
  ShowBonds();
}

void SkillWindowC::LeaveBond(int bond, int skillId) {
  std::vector<int>* held = fetterShowDict.Find(bond);
  if (!held) return;
  EraseFirst(*held, skillId);
  const int granted = Tables().GetSkillGroupData(bond)->DoSkill;
  const bool breaks = Holds(oldUseFetterList, granted) && !IsComplete(bond, *held);
  if (held->empty()) fetterShowDict.erase(bond);
  if (!breaks) return;
  EraseFirst(oldUseFetterList, granted);
  if (learnsBondSkills) RemoveSkill(AtFirstLevel(granted));
}

void SkillWindowC::CheckFetterCanUse() {
  for (const auto& [bond, held] : fetterShowDict) {
    const int granted = Tables().GetSkillGroupData(bond)->DoSkill;
    if (!IsComplete(bond, held) || Holds(oldUseFetterList, granted)) continue;
    oldUseFetterList.push_back(granted);
    if (learnsBondSkills) AddOrUpdatePlayerSkill(AtFirstLevel(granted), false);
  }
  ShowBonds();
}

void SkillWindowC::ShowBonds() {
  SendEvent(UINotifEnum::UPDATE_GAME_FIGHT_SKILLGROUP);
  Destroy(bondGlow_);
  if (oldUseFetterList.empty()) return;
  const Glow& glow = kGlows[std::min(oldUseFetterList.size(), std::size(kGlows)) - 1];
  bondGlow_ = ShowEffectOn(GetSkillPerfab(glow.name), Owner(), 0, {0, glow.height, 0});
}

int SkillWindowC::GetNotHaveFetterSkillId() {
  const std::vector<int>& missing = notHaveHighFetterList_.empty() ? notHaveFetterList_ : notHaveHighFetterList_;
  if (missing.empty()) return 0;
  const int id = missing[RandomInt(0, static_cast<int>(missing.size()))];
  EraseFirst(notHaveHighFetterList_, id);
  EraseFirst(notHaveFetterList_, id);
  return id;
}

}  // namespace ember
