// In the card phase a press that is held on a hero or a troop picks up all units of the cell; released over another
// cell they move there, or change places with those who stand there. A short tap opens the info panel instead.
#pragma once

#include <optional>
#include <vector>

#include "engine/time/routine.h"
#include "game/core/singletons.h"

namespace ember {

class MyGrid;
class StatusC;

class DragGridUnitManager : public SingletonOne<DragGridUnitManager> {
 public:
  static bool IsDragging() { return Instance && Instance->press_ && Instance->press_->isDragging; }
  // While either holds, the info panel leaves the pointer to this one.
  static bool IsHandlingPointerRelease();
  static bool IsRoleSkillPanelClickLocked() { return Instance && Instance->isDrag; }

  // The units go back to their places.
  void CancelCurrentDrag();

  void Step() override;

 private:
  struct UnitPositionSnapshot {
    Ref<StatusC> Unit;
    Vec3 WorldPosition;
  };
  struct Press {
    int pointer;
    Vec2 position;
    double time;
    Ref<MyGrid> sourceGrid;
    std::vector<UnitPositionSnapshot> units;
    bool isDragging = false;
    Ref<Object> hiddenTip;
  };

  void FollowTouches();
  void FollowMouse();
  void Begin(int pointer, Vec2 position);
  void Move(Vec2 position);
  void PickUp();
  void Release(Vec2 position);
  Routine UnlockLater();

  std::optional<Press> press_;
  bool isDrag = false;  // a drag is under way, or has just ended
  RoutineHandle unlocking_;
  int handledPointerReleaseFrame = -1;
};

}  // namespace ember
