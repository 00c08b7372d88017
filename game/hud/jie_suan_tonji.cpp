/*
 * Fills the statistics of the result screen from the damage meter. Show empties both lists, adds a
 * row for each creature record and a line for each kind of building still on the board, then hands
 * over to ShowDamageTongji of the base class. RefreshDamageProgresses is the override that ranks
 * those rows by their whole-battle sums and sets the seal.
 */
#include "game/hud/jie_suan_tonji.h"

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "engine/ui/label.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/creature_icon.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/level/cards/game_manager.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<JIeSuanTonji> kRegistered("JIeSuanTonji");

struct BuildingGain {
  // The label only views a string literal, while the amount owns its text, which is made from a
  // number on the spot.
  BuildType type;
  std::string_view label;
  std::string amount;
};

// False also when there is no game or no unit manager, so the caller needs no check of its own.
bool StandsOnBoard(BuildType type) {
  const Ref<GameManager> game = GameManager::Instance;
  return game && game->unitManager && !game->unitManager->GetBuildings(type).empty();
}

}  // namespace

void JIeSuanTonji::Show() {
  // Goes together with the children destroyed next: the list must not keep rows of an earlier
  // Show.
  damageProgresses_.clear();
  DestroyChildren(*DamageProgressRoot);
  DestroyChildren(*TonJiContent);
  if (const Ref<DamageStatisticPanel> meter = DamageMeter()) {
    for (const UnitDamageStatisticData& record : meter->GetWholeBattleStatistics()) AddRow(record);
    ShowBuildings(*meter);
  }
  ShowDamageTongji();
}

void JIeSuanTonji::AddRow(const UnitDamageStatisticData& record) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(record.CreatureId);
  const Ref<DamageProgress> row = AddCopy(rowTemplate->Owner(), DamageProgressRoot).Get<DamageProgress>();
  // A creature without a table row still gets its sums, only without an icon.
  row->Initialize(record, creature ? CreatureIcon(creature->ID, creature->Icon) : nullptr);
  row->stableOrder.fill(record.CreatureId);
  damageProgresses_.push_back(row);
}

void JIeSuanTonji::ShowBuildings(const DamageStatisticPanel& meter) {
  const BuildingGain gains[] = {
      {BuildType::Farm, "农场增加士兵", std::to_string(meter.WholeBattleFarmAddTroopCount)},
      {BuildType::Treasury, "金库增加金币", std::to_string(meter.WholeBattleTreasuryAddGold)},
      {BuildType::Smithy, "铁匠铺增加攻击力", NumberText(meter.WholeBattleSmithAddAttack, "0.#")},
      {BuildType::Forest, "练兵林增加生命值", std::to_string(meter.WholeBattleForestAddHp)},
  };
  // The board decides, not the amount: a farm that stands but gave nothing reads 0, and one that
  // is gone has no line whatever it gave.
  for (const BuildingGain& gain : gains) {
    if (!StandsOnBoard(gain.type)) continue;
    const Ref<Label> line = AddCopy(lineTemplate->Owner(), TonJiContent).Get<Label>();
    line->SetText(fmt::format("{}<color=#7FEEFF>{}</color>", gain.label, gain.amount));
  }
}

void JIeSuanTonji::RefreshDamageProgresses() {
  // The ranking comes first because the seal below goes by the row's place among its siblings.
  ShowRanking(&UnitDamageStatisticData::wholeBattle);
  for (const Ref<DamageProgress>& row : damageProgresses_) {
    // The top row leads only with a sum above zero, so no seal appears when nobody did anything.
    // The other views never show one.
    const bool leads = row->Owner().SiblingIndex() == 0 && row->data.wholeBattle.Of(currentViewType_) > 0;
    row->MvpIcon->SetActive(leads && currentViewType_ == DamageStatisticViewType::Damage);
  }
}

}  // namespace ember
