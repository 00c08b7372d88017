// The timed effects of one unit: at most one record of each kind, which keeps what it has changed. A record is looked
// at ten times a second, and undone exactly once: when its time is over, when the unit is dead, or with all others.
// What the kinds do stands in one table (effect_rules.cpp). The component steps only while it holds records.
#pragma once

#include <list>

#include "game/combat/effects/effect_record.h"
#include "game/combat/unit/status.h"

namespace ember {

class StatusEffects : public Component {
 public:
  static constexpr int kOrder = kEffectsOrder;

  // Refuses it, refreshes the running one of its kind, or starts it.
  void Start(const EffectOrder& order);
  // Whether one of that kind has taken hold and is not yet undone.
  bool Has(BuffType type) const;
  // Undoes that one at once, if it runs.
  void End(BuffType type);
  // The last one first. StatusC calls it when the unit is hidden, reset or cleared.
  void UndoAll();

  void OnCreated() override;
  void Step() override;

 private:
  using Records = std::list<EffectRecord>;

  Records::iterator Find(BuffType type);
  void Refresh(EffectRecord& record, const EffectOrder& order);
  void TakeHold(EffectRecord& record);
  void Check(EffectRecord& record);
  void Expire(EffectRecord& record);
  void Undo(EffectRecord& record);

  Ref<StatusC> unit_;
  Records records_;  // oldest first
};

}  // namespace ember
