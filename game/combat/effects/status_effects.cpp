/*
 * Carries out the rows of the effect table on one unit. An order makes a record, which waits in
 * `Coming` if its rule has a delay, changes the unit in `Holding`, and stays in `Fading` after the
 * undo only while `fade` asks for it. `Step` counts the records down and checks those that are
 * due; the component is enabled only while it has records. A type has one record at most, so its
 * flag can be a plain bool.
 */
#include "game/combat/effects/status_effects.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/effects/effect_rules.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/look/vfx.h"

namespace ember {
namespace {

using enum EffectRecord::Phase;

const RegisterComponent<StatusEffects> kRegistered("StatusEffects");

// Sums of frames may miss a moment by a rounding error.
bool IsDue(const EffectRecord& record) { return record.untilCheck <= 1e-6; }

// Called with 1 and later with -1 on the same kept amounts. A new field of EffectAmounts has to be
// added here too, or it changes nothing.
void Add(StatusC& unit, const EffectAmounts& amounts, int sign) {
  BaseHData& added = unit.buffHData;
  added.Atk += sign * amounts.Atk;
  added.Def += sign * amounts.Def;
  added.Ap += sign * amounts.Ap;
  added.Move += sign * amounts.Move;
  added.AtkRange += sign * amounts.AtkRange;
  BaseSkillAttribute& attributes = unit.baseSkillAttr;
  attributes.kuangreBuff += sign * amounts.kuangreBuff;
  attributes.jixiangongsuBuff += sign * amounts.jixiangongsuBuff;
  attributes.canfeiDebuff += sign * amounts.canfeiDebuff;
  attributes.downGongsSu += sign * amounts.downGongsSu;
  attributes.aoeAtkPercent += sign * amounts.aoeAtkPercent;
  attributes.xuruoDebuff += sign * amounts.xuruoDebuff;
}

Ref<Object> ShowPicture(StatusC& unit, const EffectRecord& record) {
  using enum EffectRule::Anchor;
  const Template picture = record.order.picture ? record.order.picture : GetSkillPerfab(NameOf(record.order.type));
  const EffectRule::Anchor anchor = record.rule->anchor;
  Object& parent = anchor == OverHead && unit.uiPos ? *unit.uiPos : unit.Owner();
  return ShowEffectOn(picture, parent, 0, {0, anchor == Body ? 1.25f : 0, 0});
}

}  // namespace

void StatusEffects::OnCreated() {
  unit_ = Owner().Get<StatusC>();
  SetEnabled(false);
}

void StatusEffects::Start(const EffectOrder& order) {
  const EffectRule* rule = RuleOf(order.type);
  if (!rule || unit_->isDead || !Owner().IsActiveInScene()) return;
  if (rule->refuses && rule->refuses(*unit_, order)) {
    if (rule->immunityText) ShowFloatingText(unit_->Position(), "免疫", kFloatingGrey, 1.2f, *rule->immunityText);
    return;
  }
  const auto running = Find(order.type);
  // Refusal comes before this, so a unit that has become immune cannot have a running effect
  // renewed. The duration is tested after it, so an order without one still reaches `Refresh`.
  if (running != records_.end() && running->phase != Fading) return Refresh(*running, order);
  if (order.duration <= 0) return;

  // What is left here can only be fading. Ending it restores the look first: a unit still
  // shrinking from 1.32 would otherwise keep that as its own size.
  End(order.type);
  EffectRecord& record = records_.emplace_back(EffectRecord{.rule = rule, .order = order, .untilCheck = rule->delay});
  SetEnabled(true);
  if (IsDue(record)) TakeHold(record);
}

bool StatusEffects::Has(BuffType type) const {
  return std::ranges::any_of(
      records_, [&](const EffectRecord& record) { return record.order.type == type && record.phase == Holding; });
}

void StatusEffects::End(BuffType type) {
  const auto found = Find(type);
  if (found == records_.end()) return;
  // Taken out of the list before the undo, so that whatever the undo sets off no longer finds it.
  EffectRecord record = std::move(*found);
  records_.erase(found);
  if (records_.empty()) SetEnabled(false);

  if (record.phase == Holding) Undo(record);
  if (record.phase == Fading && record.rule->restoreLook) record.rule->restoreLook(*unit_, record);
}

void StatusEffects::UndoAll() {
  while (!records_.empty()) End(records_.back().order.type);
}

void StatusEffects::Step() {
  // A long frame may take this below zero, and the loop then catches up: 0.1 less 0.35 gives three
  // checks, 0.1 apart, and leaves 0.05.
  for (EffectRecord& record : records_) record.untilCheck -= Clock::Delta();
  // A check may kill the unit, and so end other records: search anew after each.
  for (Records::iterator due; (due = std::ranges::find_if(records_, IsDue)) != records_.end();) Check(*due);
}

StatusEffects::Records::iterator StatusEffects::Find(BuffType type) {
  return std::ranges::find(records_, type, [](const EffectRecord& record) { return record.order.type; });
}

void StatusEffects::Refresh(EffectRecord& record, const EffectOrder& order) {
  using enum EffectRule::Again;
  const EffectRule::Again again = record.rule->again;
  if (again == Ignore) return;
  // This is all that `Restart` does: the amounts and the duration of the first order stay.
  record.timer = 0;
  if (again == NewDuration) record.order.duration = order.duration;
  if (again == TopUp) unit_->huDunHp = ClampedSum(unit_->huDunHp, order.amount);
  if (again == Replace) record.successor = order;
}

void StatusEffects::TakeHold(EffectRecord& record) {
  const EffectRule& rule = *record.rule;
  // The displaced effect goes first, so that `begin` finds the unit's own state. `record` is still
  // used after another one is erased here, so the container has to leave its elements in place.
  if (Has(rule.displaces)) End(rule.displaces);
  record.phase = Holding;
  record.untilCheck += rule.checkEvery;
  record.picture = ShowPicture(*unit_, record);
  if (rule.flag) (*unit_).*rule.flag = true;
  if (rule.amounts) record.added = rule.amounts(*unit_, record.order);
  Add(*unit_, record.added, 1);
  if (rule.begin) rule.begin(*unit_, record);
  unit_->CalculateStatus();
}

void StatusEffects::Check(EffectRecord& record) {
  const EffectRule& rule = *record.rule;
  const bool isCutShort = unit_->isDead || record.successor;
  if (record.phase == Coming && !isCutShort) return TakeHold(record);

  record.untilCheck += rule.checkEvery;
  record.timer += static_cast<float>(rule.checkEvery);
  if (record.phase != Holding || isCutShort) return Expire(record);

  if (rule.act) rule.act(*unit_, record);
  // `act` may have ended this very record. `record` must not be touched then, but `rule` lies in
  // the table and can still be read.
  if (Find(rule.type) == records_.end()) return;
  // Time is tested after `act`, and has to be past the duration: a poison of 3 seconds strikes at
  // 1, 2, 3 and 4.
  if (unit_->isDead || record.timer > record.order.duration || (rule.isSpent && rule.isSpent(*unit_))) Expire(record);
}

void StatusEffects::Expire(EffectRecord& record) {
  if (record.phase == Holding) Undo(record);
  if (record.phase == Fading && record.rule->fade && record.rule->fade(*unit_, record)) return;

  // Copied, because `End` erases the record. The successor starts only after that, or it would be
  // taken for a renewal of the old one.
  const std::optional<EffectOrder> successor = record.successor;
  End(record.order.type);
  if (successor) Start(*successor);
}

void StatusEffects::Undo(EffectRecord& record) {
  const EffectRule& rule = *record.rule;
  // Set before the rest, so that `Has` already answers no while the effect is being undone.
  record.phase = Fading;
  record.timer = 0;
  if (rule.undo) rule.undo(*unit_, record);
  Add(*unit_, record.added, -1);
  if (rule.flag) (*unit_).*rule.flag = false;
  Destroy(record.picture);
  unit_->CalculateStatus();
}

}  // namespace ember
