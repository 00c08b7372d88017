// The level's notices, and the tags at the cells of the board, which tell what stands there, how many and at which
// level. A tag follows its cell on the screen. Tags are hidden and bound anew, never destroyed.
#pragma once

#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "game/core/singletons.h"

namespace ember {

class EventTip;
class Label;
class MyGrid;

class TroopLevelTip : public Component {
 public:
  void Show(Ref<MyGrid> cell);

  EMBER_FIELDS(TroopIcon, BuildIcon, HeroLevelTip, UnitCount, LevelStars)

  Ref<Object> TroopIcon, BuildIcon;
  Ref<Object> HeroLevelTip;  // the crown
  Ref<Label> UnitCount;
  Ref<Object> LevelStars;  // its children
  Ref<MyGrid> myGrid;      // none while the tag is spare
};

class ComonTip : public SingletonOne<ComonTip> {
 public:
  // For so many seconds of real time.
  void ShowTipStr(std::string_view tipStr, float newTimeLast);
  // All of them, when what they spoke of is gone.
  void HideTips();

  void ShowTroopLevelTip(Ref<MyGrid> cell);
  Ref<TroopLevelTip> GetTroopLevelTip(Ref<MyGrid> cell) const;
  // After the units of the two were swapped.
  void MoveTroopLevelTip(Ref<MyGrid> sourceCell, Ref<MyGrid> targetCell);
  void ShowAllTroopLevelTip() { SetAllVisible(true); }
  void HideAllTroopLevelTip() { SetAllVisible(false); }
  // In the arena: those of the player's cells, which hides the others, and those of the enemy's.
  void ShowAttackerTroopLevelTip();
  void HideAttackerTroopLevelTip() { SetSideVisible(false, false); }
  void ShowDefendTroopLevelTip();
  void HideDefendTroopLevelTip();

  static bool IsInViewport(Vec3 worldPos);

  EMBER_FIELDS(tipObj, troopLevelTip, TroopInfoRoot, eventTip)

  Ref<Object> tipObj;  // both are copied
  Ref<TroopLevelTip> troopLevelTip;
  Ref<Object> TroopInfoRoot;
  Ref<EventTip> eventTip;

 private:
  void SetAllVisible(bool visible);
  void SetSideVisible(bool isDefender, bool visible);

  std::vector<Ref<TroopLevelTip>> troopLevelTips_;
  bool isDefendTroopLevelTipVisible_ = false;
};

}  // namespace ember
