// What magic cards and events do to cells, hand and purse; and what the passive skills of the player's units give to
// one another in a fight.
#pragma once

#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/object/object.h"
#include "game/combat/unit/kinds.h"

namespace ember {

class MyGrid;
class StatusC;
struct Skills;

class SkillEffectManager : public Component {
 public:
  // Cells (card_effects.cpp). Whether a cell takes the card is asked before, in play_card.cpp.

  static void AddGridLevel(MyGrid& cell);
  // The cell's card joins the hand.
  static void CopyGridCard(MyGrid& cell);
  static void AddGridPeopleCount(MyGrid& cell, int people);
  static void AddGridXiXuePer(MyGrid& cell, int percent);
  // Pays, and raises all values of the cell's units.
  static void ApplyZhonJinTouruEffect(MyGrid& cell, float percent, int gold);

  // Purse and hand (card_effects.cpp)

  static void ChangePlayerGold(int amount);
  // A stratagem of this id, else a skill, else a troop.
  static void GetCardById(int id);
  static void GetRandomCard(int count);
  static void ReduceRandomCard(int count);

  // Team bonuses (team_bonuses.cpp): percents, from the passives that the board held when the fight began.

  void RefreshBattleUnitAttributeSkillCache();
  void CacheBattleUnitAttributeSkill(const Rec<Skills>& skill);
  // Passives of different ids add up.
  int GetBattleTroopAttributeAdd(int troopId) const;
  int GetBattleCampLeaderAdd(CampTeam camp) const;
  // Of these only the best counts. `range` is the unit's base range.
  int GetBattleMeleeHpAdd(float range) const;
  int GetBattleRangedDamageAdd(float range) const;
  int GetBattleTroopRangeAdd(float range) const;
  int GetBattleRangedProtectionAdd() const;
  int GetBattleMeleeProtectionAdd() const;
  int GetBattleMagicProtectionAdd() const;
  int GetBattleTroopMoveAdd() const;
  int GetBattleTroopMagicStrikeAdd() const;

  // The best knowledge passive of a side raises its main hero's magic. Called whenever a unit's skills change.
  void RegisterKnowledgeSkillUnit(StatusC& unit);

 private:
  struct KnowledgeSide {
    OrderedMap<Ref<StatusC>, Rec<Skills>> sources;
    Ref<StatusC> mainHero;

    void Register(StatusC& unit, bool belongs, bool displacesHero);
  };

  int GetBattleTeamAttributeSkillAdd(std::string_view icon) const;

  OrderedMap<int, Rec<Skills>> battlePassives_;  // the best row of each
  KnowledgeSide attackers_, defenders_;
};

}  // namespace ember
