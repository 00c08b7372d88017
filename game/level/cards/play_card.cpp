/*
 * Decides whether a cell takes a card, and carries the card out. RuleOf turns a card into two
 * functions: a judge, which reads the cell and may name a tip, and a play, which changes the cell.
 * CanPlayCard runs the judge alone, while PlayCard runs the same judge and goes on to the play
 * only after a yes, so both give the same answer for the same state. The play functions rely on
 * that order and do not test again for the cases that their judge refuses.
 */
#include "game/level/cards/play_card.h"

#include <algorithm>

#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_look.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/card_sounds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"
#include "game/player/skill_slots.h"

namespace ember {
namespace {

constexpr int kHeroesOnly = 1, kTroopsOnly = 2;  // a skill's LimitUnit
constexpr std::string_view kNeedsUnits = "请选择有单位的部队或英雄地块！";
constexpr std::string_view kNeedsTroop = "请选择部队地块！";
constexpr std::string_view kTaken = "该地块已被占用！";
constexpr std::string_view kTopLevel = "已经是最高等级！";

// Whether a cell takes a card; if not, there may be a tip that says why.
struct Verdict {
  bool isTaken;
  // Shown only on a refusal, so a judge may fill it in beside a yes. Left empty, the refusal is
  // silent.
  std::string_view tip;
  float tipSeconds = 2;
};

struct CardRule {
  Verdict (*judge)(int id, const MyGrid& cell);
  void (*play)(int id, MyGrid& cell);
};

Rec<Creature> CreatureOf(int id) { return Tables().GetBaseCreatureDataByID(id); }
bool IsEmpty(const MyGrid& cell) { return cell.Units.empty() && !cell.building; }
bool Holds(const MyGrid& cell, int creatureId) { return cell.HoldsUnits() && cell.Units[0]->characterId == creatureId; }
bool CanRise(const MyGrid& cell) { return cell.Level() < kTopBoardLevel; }

// A troop or a building goes onto an empty cell, or merges with its like.
Verdict JudgePlace(const MyGrid& cell, bool holdsItsLike) {
  // This comes before the test for emptiness, as a cell that holds the card's like is not empty
  // and would be refused as taken.
  if (holdsItsLike) return {CanRise(cell), kTopLevel};
  return {IsEmpty(cell), kTaken};
}

Verdict JudgeHero(int id, const MyGrid& cell) {
  // Heroes and troops share one table of creatures; ids below kFirstTroopId are heroes, the rest
  // troops.
  if (id >= kFirstTroopId || !CreatureOf(id)) return {false};
  return {IsEmpty(cell) || Holds(cell, id), kTaken};
}

void PlayHero(int id, MyGrid& cell) {
  if (IsEmpty(cell)) Armies().SpawnHero(CreatureOf(id), cell);
}

// A saved squad keeps its form, also when the troop has risen to the next one meanwhile.
Verdict JudgeTroop(int id, const MyGrid& cell) {
  if (id < kFirstTroopId || !CreatureOf(id)) return {false};
  // 0 for a cell without a troop, so that Units[0] is read only where there is a unit.
  const int held = cell.HoldsTroop() ? cell.Units[0]->characterId : 0;
  // Both ids lose their branch first, so a card also merges with a troop that differs from it only
  // in that.
  return JudgePlace(cell, TroopIdWithoutBranch(held) == TroopIdWithoutBranch(id));
}

void PlayTroop(int id, MyGrid& cell) {
  if (IsEmpty(cell)) return Armies().SpawnTroop(CreatureOf(id), cell);
  Armies().UplevelTroop(cell);
}

Verdict JudgeBuilding(int id, const MyGrid& cell) {
  const Rec<Stratagem> row = Tables().GetStratagem(id);
  if (!row || CardTypeOfKind(row->Kind) != CardType::Building) return {false};
  return JudgePlace(cell, cell.building && cell.building->buildId == id);
}

void PlayBuilding(int id, MyGrid& cell) {
  if (IsEmpty(cell)) return Armies().SpawnBuild(id, cell);
  Armies().UplevelBuilding(cell);
}

Rec<Skills> SkillOf(int id) { return Tables().GetSkillsLvid(id, GetSkillCardLevel(id)); }

Verdict JudgeSkill(int id, const MyGrid& cell) {
  const Rec<Skills> skill = SkillOf(id);
  if (!skill) return {false};
  // Must stay ahead of the checks below: they take a cell without a troop for a hero's, and the
  // last one reads Units[0].
  if (!cell.HoldsUnits()) return {false, kNeedsUnits};
  if (cell.HoldsTroop() && skill->LimitUnit == kHeroesOnly) return {false, "该技能只能英雄学习！"};
  if (!cell.HoldsTroop() && skill->LimitUnit == kTroopsOnly) return {false, "该技能只能部队学习！"};
  // The first unit answers for the cell; PlaySkill then teaches each of its units.
  return {cell.Units[0]->skillWindow->CanLearn(*skill), "最多拥有8个主动技能！"};
}

void PlaySkill(int id, MyGrid& cell) {
  const std::string entry = SkillListText({{id, SkillOf(id)->Level}});
  for (const Ref<StatusC>& unit : cell.Units) unit->skillWindow->AddOrUpdatePlayerSkill(entry, false);
  Game().randomEventManager->RefreshAllRandomEventBuffUnits();  // some are a share of the base values
  if (!cell.HoldsTroop()) Game().RecordThreeStarHeroLearnedSkill(id);
  ShowBoardEffect(VfxCreater::LevelUpVfx, cell.Owner());
  Game().skillGroupManager->UpdateSkillGroup();
}

// Cut to a whole number, so a value of 0.9 counts as 0 and the judges that need more than 0 refuse
// the card.
int ValueOf(int id) { return Truncate(ThisRun().GetStratagemCardValue(Tables().GetStratagem(id))); }
int InvestmentOf(int id) { return TryParseInt(Tables().GetStratagem(id)->CardValue2).value_or(0); }

Verdict JudgeLevelUp(int, const MyGrid& cell) {
  if (!cell.building && !cell.HoldsTroop()) return {false, "该单位无法升级！"};
  return {CanRise(cell), kTopLevel};
}

Verdict JudgeRecruits(int id, const MyGrid& cell) {
  if (!cell.HoldsTroop() || ValueOf(id) <= 0) return {false, kNeedsTroop};
  // One free place is enough for a yes, however many recruits the card brings.
  return {cell.Room() > 0, "人口已满！"};
}

Verdict JudgeInvestment(int id, const MyGrid& cell) {
  if (!cell.HoldsTroop()) return {false, kNeedsTroop};
  // A row with unusable values is refused without a tip, before the gold is looked at.
  if (ValueOf(id) <= 0 || InvestmentOf(id) <= 0) return {false};
  return {ThisRun().CanPay(InvestmentOf(id)), "金币不足！", 3};
}

struct MagicCard {
  int id;
  CardRule rule;
};
// A magic card needs a row here to do anything; RuleOf refuses one with another id. The lambdas
// capture nothing, which lets them serve as plain function pointers in a constant table.
constexpr MagicCard kMagicCards[] = {
    {3, {JudgeLevelUp, [](int, MyGrid& cell) { SkillEffectManager::AddGridLevel(cell); }}},
    {5,
     {[](int, const MyGrid& cell) { return Verdict{cell.building || cell.HoldsTroop(), "请选择部队或建筑地块！"}; },
      [](int, MyGrid& cell) { SkillEffectManager::CopyGridCard(cell); }}},
    {6, {JudgeRecruits, [](int id, MyGrid& cell) { SkillEffectManager::AddGridPeopleCount(cell, ValueOf(id)); }}},
    {8,
     {JudgeInvestment,
      [](int id, MyGrid& cell) { SkillEffectManager::ApplyZhonJinTouruEffect(cell, ValueOf(id), InvestmentOf(id)); }}},
    {10,
     {[](int id, const MyGrid& cell) { return Verdict{cell.HoldsUnits() && ValueOf(id) > 0, kNeedsUnits}; },
      [](int id, MyGrid& cell) { SkillEffectManager::AddGridXiXuePer(cell, ValueOf(id)); }}},
};

CardRule RuleOf(Card card) {
  switch (card.type) {
    case CardType::Hero: return {JudgeHero, PlayHero};
    case CardType::Troop: return {JudgeTroop, PlayTroop};
    case CardType::Skill: return {JudgeSkill, PlaySkill};
    case CardType::Building: return {JudgeBuilding, PlayBuilding};
    default: break;
  }
  const auto magic = std::ranges::find(kMagicCards, card.id, &MagicCard::id);
  // The type is tested too, as a card of another type may bear the same number.
  if (card.type == CardType::Magic && magic != std::end(kMagicCards)) return magic->rule;
  // The missing play is never called, because this judge always says no.
  return {[](int, const MyGrid&) { return Verdict{false}; }, nullptr};
}

}  // namespace

bool CanPlayCard(Card card, const MyGrid& cell) { return RuleOf(card).judge(card.id, cell).isTaken; }

bool PlayCard(Card card, MyGrid& cell) {
  const CardRule rule = RuleOf(card);
  if (const Verdict verdict = rule.judge(card.id, cell); !verdict.isTaken) {
    if (!verdict.tip.empty()) View().ShowTipStr(verdict.tip, verdict.tipSeconds);
    return false;
  }
  if (card.type != CardType::Magic) PlayCardPlaceSound();
  // Asked before the play, which fills the cell; afterwards it would no longer count as empty.
  if (IsEmpty(cell)) ShowLanding(cell.Owner());
  rule.play(card.id, cell);
  return true;
}

int GetSkillCardLevel(int skillId) {
  const Rec<PlayerSkillData> book = BookOf(skillId);
  return book ? std::max(book->level, 1) : 1;
}

bool IsCartOpen() { return Game().sellPlace->CanSellCard(); }

}  // namespace ember
