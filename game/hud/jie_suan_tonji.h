// The statistics of the result, the part "BattleStatistics": a copy of the meter's sums for the whole level, with a
// seal for the best, and a line for each kind of building on the board.
#pragma once

#include "game/hud/damage_rows.h"

namespace ember {

class DamageStatisticPanel;

class JIeSuanTonji : public DamageRows {
 public:
  void Show();

  void Fields(auto& v) {
    DamageRows::Fields(v);
    EMBER_VISIT(v, TonJiContent, lineTemplate);
  }

  Ref<Object> TonJiContent;
  Ref<Label> lineTemplate;

 private:
  void AddRow(const UnitDamageStatisticData& record);
  void ShowBuildings(const DamageStatisticPanel& meter);
  void RefreshDamageProgresses() override;
};

}  // namespace ember
