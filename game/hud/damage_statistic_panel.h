// The meter: what each kind of the player's units deals and takes, in the running fight and in the whole level, and
// what his buildings have added. It records while it is hidden too. A hit only adds numbers; the rows are drawn once a
// frame.
#pragma once

#include <unordered_map>
#include <vector>

#include "game/hud/damage_rows.h"

namespace ember {

class StatusC;

class DamageStatisticPanel : public DamageRows {
 public:
  // Hits count between these two.
  void BeginBattleStatistics();
  void EndBattleStatistics();
  void RegisterUnit(Ref<StatusC> unit);
  void RecordDamage(Ref<StatusC> attacker, int damage, DamageType damageType);
  void RecordBearDamage(Ref<StatusC> target, int damage);

  void RecordFarmAddTroop(int count);
  void RecordTreasuryAddGold(int count);
  void RecordSmithAddAttack(float count);
  void RecordForestAddHp(int count);

  std::vector<UnitDamageStatisticData> GetWholeBattleStatistics() const;
  void ResetWholeBattleStatistics();

  void Show();
  void Hide() { Owner().SetActive(false); }
  void Toggle() { Owner().IsActive() ? Hide() : Show(); }

  void LateStep() override;

  int WholeBattleFarmAddTroopCount = 0, WholeBattleTreasuryAddGold = 0, WholeBattleForestAddHp = 0;
  float WholeBattleSmithAddAttack = 0;

 private:
  // None for a unit that does not count.
  Ref<DamageProgress> RowOf(Ref<StatusC> unit);
  void SyncSpawnedPlayerUnits();
  void RefreshDamageProgresses() override;

  std::unordered_map<int, Ref<DamageProgress>> damageProgressByCreatureId_;
  bool isCollecting_ = false;
  bool uiDirty_ = false;
};

// That of the level's HUD. None in a scene without one.
Ref<DamageStatisticPanel> DamageMeter();

}  // namespace ember
