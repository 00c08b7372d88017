/*
 * Writes a running card battle into the run's two texts and rebuilds it from them. Save describes
 * the active cells for the first text and the cells with units for the second. TryRestore goes
 * back in a fixed order: year and hearts, progress, cells, bonds, and last the phase with its hand
 * and map. Cells are refilled by the usual spawning calls, and the kept values are then laid over
 * what these made.
 */
#include "game/level/cards/board_save.h"

#include <algorithm>

#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/arena_text.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_text.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

// The cell must have a building. The result is empty when that building is no altar.
Ref<AltarBuilding> AltarOn(const MyGrid& cell) { return cell.building->Owner().Get<AltarBuilding>(); }

// The first unit stands for all units of the cell in id, level and investment, while `people` is
// the cell's own count. An empty cell keeps the defaults, and its entry still tells that the cell
// is unlocked.
SavedCell Describe(const MyGrid& cell) {
  SavedCell saved{.index = cell.index, .type = cell.CardType, .level = cell.Level()};
  if (cell.building) {
    saved.id = cell.building->buildId;
    saved.ownLevel = cell.building->CurLevel;
    if (const Ref<AltarBuilding> altar = AltarOn(cell)) saved.altarStrength = altar->permanentStrengthPercent;
  } else if (cell.HoldsUnits()) {
    const StatusC& first = *cell.Units.front();
    saved.id = first.characterId;
    saved.ownLevel = first.myLevel;
    saved.units = std::ssize(cell.Units);
    saved.people = cell.CurPeople;
    saved.investment = first.zhonJinTouRuPer;
  }
  return saved;
}

// Base values are both read and written inside this, so a stored value does not hold what
// ReapplyPassiveEffects puts on again. Were they taken with passives on, a save and a restore
// could count them twice. `work` must not throw, or the passives stay off.
void WithPassivesOff(StatusC& unit, auto work) {
  unit.skillWindow->RemovePassiveEffects(false);
  work();
  unit.skillWindow->ReapplyPassiveEffects();
}

KeptCell KeptOf(const MyGrid& cell) {
  StatusC& first = *cell.Units.front();
  KeptCell kept{FormatIndex(cell.index)};
  WithPassivesOff(first, [&] { kept.Values = {first.baseHData}; });
  std::vector<SkillEntry> skills;
  for (const auto& [id, levels] : first.skillWindow->mySkillDict) {
    // A skill may be held at several levels, and the highest is kept: levels 1 and 3 are saved as
    // 3. Empty lists are skipped because ranges::max needs at least one element.
    if (!levels.empty()) skills.push_back({id, std::ranges::max(levels)});
  }
  kept.Skills = SkillListText(skills);
  // These lists follow the order of cell.Units, by which GiveEach hands them out again.
  for (const Ref<StatusC>& unit : cell.Units) {
    kept.LifeSteal.push_back(unit->stratagemXiXuePer);
    kept.AtkByKills.push_back(unit->geSongZheAtkAdd);
    kept.ApByKills.push_back(unit->killApAdd);
  }
  return kept;
}

// With the cards that bonds have granted and that are still on their way.
std::string WholeHand(const GameManager& manager) {
  // A bond counts as active as soon as it is complete, before its card lands. Without the flying
  // cards here, a save made in that moment would lose the card, since the restored bond does not
  // grant it again.
  std::vector<Card> cards = ParseHand(manager.hand.Text());
  for (const int skill : manager.skillGroupManager->flyingCards) cards.push_back({CardType::Skill, skill});
  return HandText(cards);
}

// For a save that has lost its year.
int UsualYear(const SavedBoard& board) { return board.heroPlaced ? std::max(board.round - 1, 1) : 0; }

void RestoreProgress(GameManager& manager, const BoardRest& rest) {
  // This has to run before the cells are filled: bonds already listed in activedSkillGroups are
  // not completed a second time when the units come back. Skills that the tables do not have at
  // level 1 are dropped from the pool.
  manager.pools.AllSkills = rest.Skills;
  std::erase_if(manager.pools.AllSkills, [](int id) { return !Tables().GetSkillsLvid(id, 1); });
  manager.skillGroupManager->activedSkillGroups = rest.Bonds;
  manager.randomEventManager->activeRandomEventBuffs = rest.Buffs;
  for (const auto& [increments, strength] : rest.Elites)
    Armies().AddNextEnemyFormationReplacement(increments, strength);
  for (const auto& [boss, strength] : rest.Bosses) Armies().AddNextEnemyBossRule(boss, strength);
}

// Level and investment are set before CalculateStatus, so that the totals are worked out with
// them, and only then is life filled up to the new total.
void RestoreTroop(const SavedCell& saved, MyGrid& cell) {
  Armies().SpawnTroop(Tables().GetBaseCreatureDataByID(saved.id), cell, saved.units);
  cell.CurPeople = saved.people;
  for (const Ref<StatusC>& unit : cell.Units) {
    unit->myLevel = saved.ownLevel;
    unit->zhonJinTouRuPer = saved.investment;
    unit->CalculateStatus();
    unit->curHp = unit->totalHData.Hp;
  }
}

// The building is raised one level at a time until it has the saved level or an upgrade is
// refused. From level 1 to a saved 3 that takes two upgrades, and a saved level that is out of
// reach still ends the loop. An altar without a stored strength gets 0.
void RestoreBuilding(const SavedCell& saved, MyGrid& cell) {
  Armies().SpawnBuild(saved.id, cell);
  while (cell.building->CurLevel < saved.ownLevel && Armies().UplevelBuilding(cell)) continue;
  if (const Ref<AltarBuilding> altar = AltarOn(cell)) altar->RestorePermanentStrength(saved.altarStrength.value_or(0));
}

// False when the cell stays as it is.
bool RestoreContent(const SavedCell& saved, MyGrid& cell) {
  if (saved.type == CardType::NUll) return false;
  // The saved content must pass the same test as a card from the hand, and the cell must still be
  // empty. What fails is logged and leaves the cell unlocked but bare, and the rest of the board
  // is still restored.
  if (cell.CardType != CardType::NUll || !CanPlayCard({saved.type, saved.id}, cell)) {
    LogWarning("棋盘存档中的地块无法还原：{} {}", FormatIndex(saved.index), saved.id);
    return false;
  }
  if (saved.type == CardType::Hero) Armies().SpawnHero(Tables().GetBaseCreatureDataByID(saved.id), cell);
  if (saved.type == CardType::Troop) RestoreTroop(saved, cell);
  if (saved.type == CardType::Building) RestoreBuilding(saved, cell);
  View().ShowTroopLevelTip(cell);
  return true;
}

// He has just been made from the player's records, and may have risen since the run was left. The kept skills are his
// whole book: another follower's goes, and so does what the run has used up.
void RestoreHero(const KeptCell& kept, StatusC& hero) {
  hero.skillWindow->InitPlayerSkill(hero, kept.Skills);
  // Of the saved values the hero takes only these three percents, which are the ones that Smithy,
  // Forest and FaithTower raise. His other base values stay as they were just made.
  for (const auto raisedByBuildings : {&BaseHData::Hp_P, &BaseHData::Atk_P, &BaseHData::AtkSpeed_P}) {
    hero.baseHData.*raisedByBuildings = kept.Values.*raisedByBuildings;
  }
}

// `kept` has a value for each unit.
void GiveEach(const MyGrid& cell, const auto& kept, auto field) {
  // The shorter of the two sets the limit. With three units and two kept values, the third unit
  // keeps what it has.
  for (size_t i = 0; i < std::min(cell.Units.size(), kept.size()); ++i) (*cell.Units[i]).*field = kept[i];
}

// The first unit is completed and then copied to the others. Skills come before the base values,
// so the kept values have the last word over changes made by adding a skill. The values by kills
// differ from unit to unit and are given out after the copying, which therefore cannot replace
// them.
void RestoreSquad(const KeptCell& kept, MyGrid& cell) {
  StatusC& first = *cell.Units.front();
  for (const SkillEntry skill : ParseSkillList(kept.Skills)) {
    const bool isHeld = first.skillWindow->LevelOf(skill.id) >= skill.level;
    if (!isHeld) first.skillWindow->AddOrUpdatePlayerSkill(SkillListText({skill}), false);
  }
  WithPassivesOff(first, [&] { first.baseHData = kept.Values; });
  for (size_t i = 1; i < cell.Units.size(); ++i) {
    cell.Units[i]->CopyStatus(first);
    cell.Units[i]->skillWindow->CopySkillsFrom(*first.skillWindow);
  }
  GiveEach(cell, kept.AtkByKills, &StatusC::geSongZheAtkAdd);
  GiveEach(cell, kept.ApByKills, &StatusC::killApAdd);
}

void RestoreKept(const KeptCell& kept, MyGrid& cell) {
  cell.HoldsTroop() ? RestoreSquad(kept, cell) : RestoreHero(kept, *cell.Units.front());
  GiveEach(cell, kept.LifeSteal, &StatusC::stratagemXiXuePer);
}

// Armies and bonds are listed in the order in which the cells are filled, which is that of `keptCells`.
void RestoreGridState(std::vector<SavedCell> cells, const std::vector<KeptCell>& keptCells) {
  const auto keptOf = [&](const SavedCell& saved) {
    return std::ranges::find(keptCells, FormatIndex(saved.index), &KeptCell::Index);
  };
  // Cells are sorted by where their index stands in `keptCells`. Those without an entry compare as
  // the end and so come last, in their saved order. With kept cells 1,0 and 0,0, the saved cells
  // 0,0, 0,1 and 1,0 are filled as 1,0, 0,0 and 0,1.
  std::ranges::stable_sort(cells, {}, keptOf);
  for (const SavedCell& saved : cells) {
    const Ref<MyGrid> cell = Board().FindGridByIndex(saved.index);
    if (!cell) continue;
    // A saved entry means an unlocked cell, so the cell is switched on even when it has no
    // content.
    cell->Owner().SetActive(true);
    if (!RestoreContent(saved, *cell) || !cell->HoldsUnits()) continue;
    if (const auto kept = keptOf(saved); kept != keptCells.end()) RestoreKept(*kept, *cell);
  }
  // Both refreshes need the whole board in place. Life is filled after them, so that it matches
  // the final totals.
  Armies().RefreshPlayerGridLeaderBonus();
  Game().randomEventManager->RefreshAllRandomEventBuffUnits();
  for (const Ref<StatusC>& unit : Armies().BoardUnits()) unit->curHp = unit->totalHData.Hp;
}

// Cards that are neither creatures nor skills are looked up as stratagems. The hand is filtered
// with this before it is dealt, so that an id unknown to the tables does not become a card.
bool IsInTables(Card card) {
  switch (card.type) {
    case CardType::Hero:
    case CardType::Troop: return static_cast<bool>(Tables().GetBaseCreatureDataByID(card.id));
    case CardType::Skill: return static_cast<bool>(Tables().GetSkillsLvid(card.id, 1));
    default: return static_cast<bool>(Tables().GetStratagem(card.id));
  }
}

std::string WithoutUnknownCards(std::string_view hand) {
  std::vector<Card> cards = ParseHand(hand);
  std::erase_if(cards, [](Card card) {
    if (IsInTables(card)) return false;
    LogWarning("棋盘存档中的手牌无法还原：{}", CardText(card));
    return true;
  });
  return HandText(cards);
}

// The flags of the card phase are set before the manager resumes, so the phase starts with the
// hero's placing already known. If he was not yet placed, the work ends after the phase is
// resumed, and the saved hand, the map and the year are not brought back.
void ResumePlay(GameManager& manager, const SavedBoard& board, bool isVisitOver) {
  CardUsagePhase& cardPhase = manager.PhaseOf<CardUsagePhase>();
  cardPhase.PlaceHero = cardPhase.hasDealtHuanJinInitialCards = board.heroPlaced;
  if (board.heroPlaced && board.phase == GamePhase::CardUsage) manager.ResumeNextCardUsage();
  manager.ResumeInPhase(board.phase);
  if (!board.heroPlaced) return;
  manager.hand.Deal(WithoutUnknownCards(board.hand));
  if (IsTower()) isVisitOver ? manager.ResumeHuanJinVisit() : manager.ShowHuanJinMap();
  View().ShowYear(manager.RealRound());
}

}  // namespace

void CardGameSaveLoad::Save() {
  if (!GameManager::Instance) return;
  const GameManager& manager = Game();
  manager.randomEventManager->RefreshAllRandomEventBuffUnits();  // as a restore does: base values may have changed
  SavedBoard board{manager.Round(), manager.CurPlayerHp(), manager.currentPhaseType,
                   manager.PhaseOf<CardUsagePhase>().PlaceHero, WholeHand(manager)};
  BoardRest rest{.RealRound = manager.RealRound(),
                 .Skills = manager.pools.AllSkills,
                 .Bonds = manager.skillGroupManager->activedSkillGroups,
                 .Buffs = manager.randomEventManager->activeRandomEventBuffs,
                 .IsVisitOver = manager.IsHuanJinVisitOver(),
                 .Elites = Armies().QueuedReplacements(),
                 .Bosses = Armies().QueuedBossRules()};
  for (const Ref<MyGrid>& cell : Board().GetActiveGrids()) board.cells.push_back(Describe(*cell));
  // The order of FilledCells goes into the second text as it is, since RestoreGridState fills the
  // board in that order. Buildings are left out, as the first text holds all that is kept of them.
  for (const Ref<MyGrid>& cell : FilledCells()) {
    if (cell->HoldsUnits()) rest.Cells.push_back(KeptOf(*cell));
  }
  ThisRun().SaveCardGameState(BoardText(board));
  ThisRun().boardRest = BoardRestText(rest);
}

bool CardGameSaveLoad::TryRestore() {
  const std::optional<SavedBoard> board = TryParseBoard(ThisRun().GetCardGameState());
  if (!board || !GameManager::Instance) return false;
  // Without a readable second text the restore goes on: the year is then estimated from the round,
  // and no kept values are applied.
  const std::optional<BoardRest> rest = TryParseBoardRest(ThisRun().boardRest);
  GameManager& manager = Game();
  manager.calendar.Restore(board->round, rest ? rest->RealRound : UsualYear(*board));
  manager.RestorePlayerHp(board->hearts);
  if (rest) RestoreProgress(manager, *rest);

  SkillGroupManager& bonds = *manager.skillGroupManager;
  // Refilling the cells can complete bonds anew, above all when the second text is missing and no
  // bond is known as active. With grantsCards off they are only recorded. It must be on again
  // before play resumes, or later bonds would give no card.
  bonds.grantsCards = false;
  RestoreGridState(board->cells, rest ? rest->Cells : std::vector<KeptCell>());
  bonds.UpdateSkillGroup();
  bonds.grantsCards = true;

  ResumePlay(manager, *board, rest && rest->IsVisitOver);
  View().ShowGold(ThisRun().migongStone);
  return true;
}

}  // namespace ember
