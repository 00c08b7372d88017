// The player's hand on his hero. Arrows or a stick steer him (example_actor.cpp). A skill is aimed while its button or
// its key, 1 to 6, is held and the game runs slowly (example_actor_skills.cpp). A group of followers is placed while
// its button or its key, 7 to 9, is held and the game stands still; let go over the cancel zone, it calls the group
// back (example_actor_troops.cpp). Every widget is optional: the keys work without any.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/handlers.h"
#include "engine/draw/sprite.h"
#include "game/combat/hero/skill_aim.h"
#include "game/combat/skills/skill_window.h"

namespace ember {

class TouchButton;

class ExampleActor : public Component {
 public:
  static constexpr int FireballSkillId = 131;  // aimed at a unit
  static constexpr float ManualSkillTimeScale = 0.2f;

  void InitStart(Object& hero);
  void ResetPosition();
  // The nearest place within the field where he may be steered.
  static Vec3 CheckOutSide(Vec3 place);

  // Fills the skill buttons from the hero's slots; the numbers of uses only when asked.
  void ShowSkillSlots(std::span<const SkillSetting> slots, bool withNumbers);
  float Cooldown(int slot) const { return slots_.at(slot).cooldown; }
  void SetCooldown(int slot, float seconds);
  void FreeMagicCd(int slot);
  void ResetAllCooldowns();

  void OnSkillButtonPressed(int slot);
  void OnActivateSkill(int slot);
  bool IsManualSkillTargeting(int slot) const { return aimed_ == slot; }
  void CancelManualSkillTargeting();
  // Only gives the game its speed back.
  void EndManualSkillTargeting();

  // One icon for each group that has soldiers; the other buttons are hidden.
  void ShowTroopGroups(std::span<const Sprite> icons);
  void OnTroopButtonPressed(int group);
  void OnActivateTroops(int group);
  // Calls the group back to the hero.
  void OnCancelTroop(int group);

  // Ends aiming and placing without a deed. For whoever sets the game's speed: their release would set it again.
  void LetGo();

  void Step() override;
  void OnDisabled() override;

  void Fields(auto& v) {
    aim_.Fields(v);
    EMBER_VISIT(v, inputMove, skillButtons, troopsButtons, troopCanceller, dirMarker, skillMarker, troopMarker,
                canCastColor, cannotCastColor);
  }

  Ref<Object> inputMove;  // the stick: a touch button; hidden in the desktop store's build
  // Holds the touch buttons of the slots, in order. Each lies two levels below what is hidden for an empty slot; a
  // label "Uses" in there shows with its parent. A widget above it named "SkillMask..." jumps under the finger.
  Ref<Object> skillButtons;
  Ref<Object> troopsButtons;   // holds those of the groups in the same way
  Ref<Object> troopCanceller;  // a widget, shown while a group is placed
  // In the world. The skill marker covers an area range of 1.
  Ref<Object> dirMarker, skillMarker, troopMarker;
  Color canCastColor = Color::Hex(0x8fe0ff), cannotCastColor = Color::Hex(0xff4a30);

 private:
  struct Slot {
    float cooldown = 0, wholeCooldown = 0;
    Ref<TouchButton> button;
  };
  struct MovedPanel {
    Ref<Object> panel;
    Vec3 home{0};
  };

  static bool TakesOrders();
  static void Show(Ref<Object> object, bool shown);
  static Ref<Object> HolderOf(const TouchButton& button);
  void Bind(Handlers<int>& handlers, std::function<void(ExampleActor&, int)> call);
  void Tint(const Object& marker, bool cancels) const;
  bool IsOutOfHand() const;
  void Steer();
  void Walk(Vec3 input);
  void SwitchAutoMoveOff();
  void ReadKeys(bool canAct);

  void InitSkillsButton();
  void UpdateCooldown();
  bool IsAimedAtGround(int slot) const;
  void BeginManualSkillTargeting(int slot);
  void MoveSkillMarker();
  void HideChoose();
  Ref<StatusC> GetClosestSelectedSkillTarget() const;
  void StartCooldown(int slot);

  void InitTroopsButton();
  void OnTroopButtonDragged(const TouchButton& button);
  Vec3 GetTroopsMarkerPosition() const;
  Vec3 GetTroopsMarkerMousePosition() const;
  bool IsOverTroopCanceller() const;
  void MoveTroopMarker();
  void EndPlacing();

  Ref<StatusC> myStatus_;
  std::array<Slot, SkillWindowC::kSlots> slots_;
  float boundCheckTime_ = 0;
  float inAniChangeTime_ = 0;
  bool wasWalking_ = false;

  std::optional<int> aimed_;  // the slot
  SkillAim aim_;
  Vec2 pointerStart_{0};
  float gameSpeedBeforeManualSkill_ = 1;
  MovedPanel movedPanel_;
  std::vector<Ref<StatusC>> chooseShowUnitList_;

  std::optional<int> placed_;      // the group
  std::optional<Vec3> placedWay_;  // as its button was dragged; none while a key places it
};

}  // namespace ember
