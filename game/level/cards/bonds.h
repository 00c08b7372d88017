// A bond is complete when the player's units hold enough of its member skills between them. The first time it grants
// its skill card, which flies into the hand while the year waits; and it stays active for the rest of the run.
#pragma once

#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/object/object.h"
#include "engine/time/routine.h"

namespace ember {

struct SkillGroup;

class SkillGroupManager : public Component {
 public:
  // Counts anew, shows the list, and grants what is complete for the first time.
  void UpdateSkillGroup();
  int GetActiveSkillGroup() const { return static_cast<int>(activedSkillGroups.size()); }
  // The first bond that has this skill as a member, or none.
  static Rec<SkillGroup> GetSkillGroup(int skillId);
  // What was completed while the hero was placed waits for the first deal.
  void ExecuteDeferredInitialSkillGroupRewards();
  // The card phase does not end meanwhile.
  bool IsCardOnItsWay() const { return !flyingCards.empty(); }

  std::vector<int> activedSkillGroups;  // by id, in the order of completion
  bool grantsCards = true;              // off while a board is rebuilt whose bonds have had their cards
  std::vector<int> flyingCards;         // the skills that are granted and not yet in the hand

 private:
  void CountMembers();
  void Complete(const Rec<SkillGroup>& bond);
  Routine PlayJibanCardAnimation(int skillId);

  OrderedMap<int, std::vector<int>> _fetterShowDict;  // the members held of each bond
  std::vector<Rec<SkillGroup>> deferredInitialSkillGroupRewards;
};

}  // namespace ember
