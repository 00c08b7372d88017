// Skill buttons: their cooldowns, aiming, and the cast.
#include "engine/base/number.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"
#include "engine/ui/touch_button.h"
#include "game/combat/battle_scene.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/unit_search.h"
#include "game/core/events.h"

namespace ember {
namespace {

// Divides a skill's range into the radius in which units are touched: a range of 2.84 reaches 2.
constexpr float kRangePerRadius = 1.42f;
constexpr float kKeyAimRadius = 400;  // the way of the mouse for the whole range, where a slot has no button
constexpr float kMarkerHeight = 0.03f;
constexpr float kLeastShortenedCooldown = 3;

// Climbs from the button's parent to the nearest ancestor with that name; empty when there is
// none, and then no panel is moved.
Ref<Object> MaskPanelOf(const TouchButton& button) {
  Ref<Object> above = button.Owner().Parent();
  while (above && !above->Name().starts_with("SkillMask")) above = above->Parent();
  return above;
}

void ShowUses(const Object& holder, int uses) {
  const Ref<Object> number = holder.FindBelow("Uses");
  if (!number || uses <= 0) return;
  number->Parent()->SetActive(true);
  number->Get<Label>()->SetText(std::to_string(uses));
}

std::string CooldownText(float seconds) {
  return seconds < 1 ? NumberText(seconds, "0.#") : std::to_string(Truncate(seconds));
}

}  // namespace

void ExampleActor::InitSkillsButton() {
  // Drops the old buttons along with all cooldowns, so a new hero starts with every slot ready.
  slots_ = {};
  if (!skillButtons) return;
  const auto buttons = skillButtons->GetAllBelow<TouchButton>(Hidden::Include);
  for (int slot = 0; slot < std::min<int>(std::ssize(buttons), SkillWindowC::kSlots); ++slot) {
    TouchButton& button = *buttons[slot];
    slots_[slot].button = button;
    button.index = slot;
    button.SetUsable(true);
    button.ShowWait("", 0);
    Bind(button.pressed, &ExampleActor::OnSkillButtonPressed);
    Bind(button.released, &ExampleActor::OnActivateSkill);
    Bind(button.cancelled, [](ExampleActor& self, int) { self.CancelManualSkillTargeting(); });
  }
}

void ExampleActor::ShowSkillSlots(std::span<const SkillSetting> slots, bool withNumbers) {
  for (size_t i = 0; i < std::min(slots.size(), slots_.size()); ++i) {
    const Ref<TouchButton> button = slots_[i].button;
    if (!button) continue;
    const Ref<Object> holder = HolderOf(*button);
    Show(holder, !slots[i].skillName.empty());
    if (button->image) button->image->SetSprite(slots[i].iconSprite);
    if (holder && withNumbers) ShowUses(*holder, slots[i].skillNum);
  }
}

void ExampleActor::SetCooldown(int slot, float seconds) {
  // Both values are set together, so the share of the wait that UpdateCooldown shows starts at 1.
  if (slot >= 0 && slot < SkillWindowC::kSlots) slots_[slot].cooldown = slots_[slot].wholeCooldown = seconds;
}

void ExampleActor::FreeMagicCd(int slot) { SetCooldown(slot, 0); }

void ExampleActor::ResetAllCooldowns() {
  // The whole cooldown may stay, since it is read only while a cooldown is running, and
  // SetCooldown starts each one with a new whole.
  for (Slot& slot : slots_) slot.cooldown = 0;
}

void ExampleActor::UpdateCooldown() {
  for (Slot& slot : slots_) {
    slot.cooldown = std::max(0.f, slot.cooldown - Clock::Delta());
    if (!slot.button) continue;
    if (slot.cooldown > 0) {
      // With 3 of 12 seconds left the button shows "3" and a quarter of the wait.
      slot.button->ShowWait(CooldownText(slot.cooldown), slot.cooldown / slot.wholeCooldown);
    } else if (slot.button->GetState() == TouchButton::State::Inactive) {
      slot.button->ShowWait("", 0);
    }
    slot.button->SetUsable(slot.cooldown <= 0);
  }
}

bool ExampleActor::IsAimedAtGround(int slot) const {
  const SkillSetting& skill = myStatus_->skillWindow->skill[slot];
  // The fireball strikes a unit, but it counts as aimed at the ground because the player picks
  // that unit with the marker.
  return skill.skillSpawn == BSpawnType::AtMouse || skill.skillId == FireballSkillId;
}

void ExampleActor::OnSkillButtonPressed(int slot) {
  if (!TakesOrders() || IsOutOfHand()) return;
  const int skillId = myStatus_->skillWindow->skill.at(slot).skillId;
  if (!myStatus_->CheckCanBianShen(skillId)) {
    if (slots_[slot].button) slots_[slot].button->ShowWait("", 1);
    return;
  }
  if (skillId <= 0 || slots_[slot].cooldown > 0 || !myStatus_->CheckCanUseMagic()) return;
  if (skillId == kTimeBackSkill && Battle().nowbossid != 0) return ShowTips("首领战中不可用");
  BeginManualSkillTargeting(slot);
}

void ExampleActor::BeginManualSkillTargeting(int slot) {
  // When a second slot is pressed during aiming, the clock already runs at the slow speed. Reading
  // it again could store 0.2 as the speed to return to, so the first value is kept.
  if (!aimed_) {
    gameSpeedBeforeManualSkill_ = Battle().inCardFight ? Battle().CurGameSpeed : Clock::Scale();
    aim_.Begin(myStatus_->Position());
  }
  aimed_ = slot;
  aim_.BackToBase();
  Clock::SetScale(ManualSkillTimeScale);

  const Ref<TouchButton> button = slots_[slot].button;
  const bool byFinger = button && button->IsHeld();
  pointerStart_ = byFinger ? button->FirstPosition() : Input::PointerPosition();
  // A panel that is already moved is left alone, or its shifted place would be remembered as its
  // home.
  const Ref<Object> panel = byFinger && !movedPanel_.panel ? MaskPanelOf(*button) : Ref<Object>();
  if (!panel) return;
  movedPanel_ = {panel, panel->LocalPosition()};
  panel->SetPosition({pointerStart_, 0});
}

void ExampleActor::MoveSkillMarker() {
  // The marks of the last frame go first, so a unit that the marker has left does not stay marked.
  HideChoose();
  const bool isShown = aimed_ && IsAimedAtGround(*aimed_);
  Show(skillMarker, isShown);
  if (!isShown) return;

  const Ref<TouchButton> button = slots_[*aimed_].button;
  const Vec2 pointer = button && button->IsHeld() ? button->Position() : Input::PointerPosition();
  // The way of the pointer becomes a share of the aiming radius: 200 from the start with a radius
  // of 400 gives 0.5. The floor of 1 keeps a button without a radius from dividing by zero.
  aim_.Follow((pointer - pointerStart_) / (button ? std::max(button->aimRadius, 1.f) : kKeyAimRadius),
              Clock::RealDelta());

  // A skill without an area still needs a marker that can be seen, and the fireball one that can catch a unit.
  const SkillSetting& skill = myStatus_->skillWindow->skill[*aimed_];
  // Without an area the range is 1.42, so the fireball catches units within a radius of 1.
  const float range = skill.AOERange > 0 ? skill.AOERange : kRangePerRadius;
  const bool atEnemies = skill.impactType == 1;
  if (skill.AOERange > 0 || skill.skillId == FireballSkillId) {
    const BattleTeam side = atEnemies ? Opposite(myStatus_->FightSide()) : myStatus_->FightSide();
    chooseShowUnitList_ = UnitsTouched(side, aim_.Point(), range / kRangePerRadius);
  }
  for (const Ref<StatusC>& unit : chooseShowUnitList_) Show(atEnemies ? unit->ChooseRed : unit->ChooseGreen, true);

  if (!skillMarker) return;
  skillMarker->SetPosition(aim_.Point() + kUp * kMarkerHeight);
  skillMarker->SetLocalScale(Vec3(range));
  Tint(*skillMarker, button && button->IsOverCancelZone());
}

void ExampleActor::HideChoose() {
  for (const Ref<StatusC>& unit : chooseShowUnitList_) {
    // A unit may have been removed since it was marked.
    if (!unit) continue;
    Show(unit->ChooseRed, false);
    Show(unit->ChooseGreen, false);
  }
  chooseShowUnitList_.clear();
}

// Chooses among the units marked by the last MoveSkillMarker, so it must run before HideChoose
// empties the list. Gives none when no marked unit can be struck.
Ref<StatusC> ExampleActor::GetClosestSelectedSkillTarget() const {
  const auto distance = [&](const Ref<StatusC>& unit) { return PlanarDistance(unit->Position(), aim_.Point()); };
  Ref<StatusC> closest;
  for (const Ref<StatusC>& unit : chooseShowUnitList_) {
    if (unit && myStatus_->CanStrike(*unit) && (!closest || distance(unit) < distance(closest))) closest = unit;
  }
  return closest;
}

void ExampleActor::EndManualSkillTargeting() {
  aimed_.reset();
  // Whoever has paused the game meanwhile keeps it paused.
  if (Clock::Scale() == ManualSkillTimeScale) Clock::SetScale(gameSpeedBeforeManualSkill_);
  if (movedPanel_.panel) movedPanel_.panel->SetLocalPosition(movedPanel_.home);
  movedPanel_ = {};
  HideChoose();
  Show(skillMarker, false);
}

void ExampleActor::CancelManualSkillTargeting() {
  if (!aimed_) return;
  // Clears aimed_ before the buttons are let go, so a cancel that they may send back finds nothing
  // to end.
  EndManualSkillTargeting();
  for (const Slot& slot : slots_) {
    if (slot.button) slot.button->LetGo();
  }
}

void ExampleActor::OnActivateSkill(int slot) {
  // With slot 1 pressed and then slot 2, slot 2 is aimed, and letting go of 1 does nothing.
  if (aimed_ != slot) return;
  if (IsOutOfHand() || Input::LosesFocus()) return CancelManualSkillTargeting();
  // Taken before aiming ends, because that clears the marked units. The aimed point lives in aim_
  // and outlasts it.
  const Ref<StatusC> target = GetClosestSelectedSkillTarget();
  EndManualSkillTargeting();

  StatusC& hero = *myStatus_;
  SkillWindowC& skills = *hero.skillWindow;
  const int skillId = skills.skill.at(slot).skillId;
  // Checked again because the button may have been held for long, and the hero's state can have
  // changed since the press.
  if (skillId <= 0 || slots_[slot].cooldown > 0 || !hero.CheckCanUseMagic() || !hero.CheckCanBianShen(skillId)) return;
  // Slot, place and target must be set before DoSkillAni starts the cast.
  skills.magicIndex = slot;
  skills.magicPos = IsAimedAtGround(slot) ? aim_.Point() : hero.Position();
  if (skillId == FireballSkillId) skills.SetManualSkillTarget(slot, target);
  hero.DoSkillAni();
  // With a chance of shuaixin the skill is free to use again at once.
  if (!Chance(hero.shuaixin)) StartCooldown(slot);
}

void ExampleActor::StartCooldown(int slot) {
  const BaseSkillAttribute& passives = myStatus_->baseSkillAttr;
  float seconds = myStatus_->skillWindow->skill[slot].coolDown;
  if (passives.mofachilun > 0 || passives.zhihuiyu > 0) {
    // The floor comes before the percentage, so the result can be under 3: a coolDown of 4, a list
    // value of 0 and zhihuiyu 3 give 1, raised to 3, and mofachilun 20 makes it 2.4. Without
    // either passive the list value does not count.
    seconds = std::max(seconds + Battle().zhiYueMoFaList[1] - passives.zhihuiyu, kLeastShortenedCooldown);
    seconds = seconds * (100 - passives.mofachilun) / 100;
  }
  SetCooldown(slot, seconds);
  myStatus_->skillWindow->skillCdList[slot] = seconds;
}

}  // namespace ember
