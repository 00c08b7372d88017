// Boards of the arena: the player's is stored as a text, and an attack is fought between two that are read back.
#include "game/combat/skills/skill_window.h"
#include "game/data/text_forms.h"
#include "game/level/cards/arena_text.h"
#include "game/level/cards/board.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

// An empty cell gives nothing and leaves no entry in the text. For a troop the first unit speaks
// for all: its values and skills are stored once, beside the number of units.
std::optional<PvpGridSnapshot> GetPvpInfo(const MyGrid& cell) {
  PvpGridSnapshot entry{.CardType = cell.CardType, .GridIndex = cell.index, .Level = cell.Level()};
  if (cell.building) {
    entry.CharacterId = cell.building->buildId;
    entry.Attributes.AtkCd = 0;
    return entry;
  }
  if (!cell.HoldsUnits()) return {};
  const StatusC& unit = *cell.Units.front();
  entry.CharacterId = unit.characterId;
  entry.UnitCount = std::ssize(cell.Units);
  entry.StratagemXiXuePer = unit.stratagemXiXuePer;
  entry.Attributes = unit.GetPvpTotalHData();
  for (const auto& [id, levels] : unit.skillWindow->mySkillDict) {
    // A skill may be listed with several levels, and the highest is kept: 1, 3 and 2 are stored as
    // 3.
    for (const int level : levels) AddPvpSnapshotSkill(entry.SkillLevels, id, level);
  }
  return entry;
}

// Its units, none for a building.
UnitList Place(const PvpGridSnapshot& entry, MyGrid& cell, bool isDefender) {
  if (entry.CardType == CardType::Hero) return Armies().RestorePvpHero(entry, cell, isDefender);
  if (entry.CardType == CardType::Troop) return Armies().RestorePvpTroop(entry, cell, isDefender);
  // Whatever is neither hero nor troop is taken for a building. That holds because the reader of
  // the text lets no other type through.
  Armies().RestorePvpBuilding(entry, cell);
  return {};
}

}  // namespace

std::string GameManager::BuildPvpFormationData() const {
  std::vector<PvpGridSnapshot> entries;
  for (const Ref<MyGrid>& cell : gridSystem->GetActiveGrids()) {
    if (const std::optional<PvpGridSnapshot> entry = GetPvpInfo(*cell)) entries.push_back(*entry);
  }
  return PvpFormationText(entries);
}

void GameManager::SavePvpFormationData(const std::string& snapshot) {
  // An empty snapshot must not replace the board stored before.
  if (snapshot.empty()) return;
  Player().CreateFormationData(kArenaSnapshot, snapshot);
  // Reads back the entry that the line above has stored, so the two cannot change places.
  Player().AddPlayerFormationDataServer({Player().GetFormationDatasDict().at(kArenaSnapshot)});
  // The power is worked out from the new snapshot before the helper is called, and only where the
  // arena's data is present.
  if (const Rec<PlayerPVPData> arena = Player()._PlayerPvpData; arena && arena->playerPVPInfo) {
    arena->playerPVPInfo->power = Player().NewCalculatePlayerPVPPower(snapshot);
    PlayerPvpHelper::OnSetPlayerPvpFormationAsync(1);
  }
  LogMessage("当前PVP快照：{}", snapshot);
}

// Takes the board as it stands before the fight and only holds it in memory;
// SaveCachedPvpeFormationData stores it later.
void GameManager::CachePvpeFormationData() {
  pendingPvpFormationSnapshot = BuildPvpFormationData();
  LogMessage("战前缓存PVP快照：{}", pendingPvpFormationSnapshot);
}

void GameManager::SaveCachedPvpeFormationData() {
  if (pendingPvpFormationSnapshot.empty()) return LogWarning("没有可提交的战前PVP快照");
  // The exchange empties the cache, so one snapshot is submitted once, and a second call ends at
  // the warning above.
  SavePvpFormationData(std::exchange(pendingPvpFormationSnapshot, {}));
}

bool GameManager::RestorePvpFormation() {
  // Two separate statements rather than one joined by &&, so that the defender is restored even
  // when the attacker's text fails.
  const bool hasAttacker = RestorePvpFormation(ThisRun().AttackerPvpFormation, true);
  const bool hasDefender = RestorePvpDefenderFormation(ThisRun().DefendPvpFormation);
  LogMessage("PVP阵容还原完成：进攻方={}，防守方={}", hasAttacker, hasDefender);
  return hasAttacker && hasDefender;
}

bool GameManager::RestorePvpFormation(std::string_view text, bool isAttacker) {
  const std::vector<PvpGridSnapshot> entries = TryParsePvpFormation(text);
  // Leaves before anything is cleared, so a text without a valid entry does not touch the board.
  if (entries.empty()) {
    LogWarning("PVP 阵容快照解析失败，未执行战场还原。");
    return false;
  }
  unitManager->ClearPvpGridFormation(isAttacker);

  // Heroes before soldiers, whose values depend on theirs.
  std::vector<std::pair<const PvpGridSnapshot*, UnitList>> placed;
  for (const CardType type : {CardType::Building, CardType::Hero, CardType::Troop}) {
    for (const PvpGridSnapshot& entry : entries) {
      const Ref<MyGrid> cell =
          isAttacker ? gridSystem->FindGridByIndex(entry.GridIndex) : gridSystem->FindEnemyGridByIndex(entry.GridIndex);
      // An entry whose place does not exist on this side is passed over, and does not make the
      // restore fail.
      if (entry.CardType != type || !cell) continue;
      // An active cell is an unlocked one, so this also opens cells that were locked, and
      // MyGrid::OnEnabled hides their thicket.
      cell->Owner().SetActive(true);
      // The pointer stays good because the entries are const and live as long as this list.
      placed.emplace_back(&entry, Place(entry, *cell, !isAttacker));
    }
  }
  for (const auto& [entry, units] : placed) {
    for (const Ref<StatusC>& unit : units) unitManager->ApplyPvpSnapshot(*unit, *entry);
  }
  // A pass of its own: it starts once the snapshots of all placed units are applied, so no later
  // ApplyPvpSnapshot follows the values kept here.
  for (const auto& [entry, units] : placed) {
    for (const Ref<StatusC>& unit : units) UnitManager::KeepStoredValues(*unit, *entry);
  }

  (isAttacker ? HasPvpAttackerFormation : HasPvpDefenderFormation) = true;
  if (isAttacker) skillGroupManager->UpdateSkillGroup();
  return true;
}

// Puts the player's own stored board on the attacker's side, as the true below says.
bool GameManager::RestorePvpDefenderTest() {
  const auto* stored = Player().GetFormationDatasDict().Find(kArenaSnapshot);
  const std::string text = stored ? (*stored)->formation : "";
  LogMessage("还原阵容{}", text);
  return RestorePvpFormation(text, true);
}

// Each step is awaited, so the phase changes only when the visit to the defenders and the opening
// effect are both over.
Routine GameManager::StartPvpBattleAfterDefenderPreview() {
  co_await NextFrame();
  co_await StartRoutine(View().VisitDefenders());
  co_await unitManager->StartRoutine(unitManager->PlayPvpBattleStartVfx());
  SwitchPhase(GamePhase::Battle);
}

}  // namespace ember
