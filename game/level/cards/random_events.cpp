/*
 * Draws a year's event and applies the effects of the choice made in it. An effect is a text cut
 * at '*': the first piece is its type, which picks a function from a table, and the rest are its
 * numbers. Choosing takes two stages, a preparation that settles what was drawn and checks the
 * gold, and an execution that runs the effects at once or, when one lets the player pick cards, in
 * a routine that waits. Buffs stay in a list, and the units are rebuilt from that list when a buff
 * is added or removed.
 */
#include "game/level/cards/random_events.h"

#include <algorithm>
#include <memory>

#include "engine/object/types.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/data/number_fields.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/draws.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<RandomEventManager> kRegistered("RandomEventManager");

constexpr size_t RecentEventLimit = 5;

// These numbers come in the effect text. They must stay without gaps, as AddRandomEventBuff checks
// only the first and the last.
enum EventBuffType { kLifeBuff = 1, kAttackBuff, kSpeedBuff, kRangeBuff, kMagicBuff };

bool HasEnoughGoldForEvents(const EventEffects& effects) {
  if (ThisRun().CanPay(GoldCostOf(effects))) return true;
  ShowTips("金币不足！");
  return false;
}

// Each is given the pieces after the type, and answers what is wrong with them, or nothing.
using Numbers = std::span<const std::string>;
using Fault = std::string_view;
constexpr Fault kUnreadable = "随机事件效果配置错误：";

Fault ChangeGold(Numbers numbers) {
  int gold = 0;
  if (!ReadFirst(numbers, gold)) return kUnreadable;
  SkillEffectManager::ChangePlayerGold(gold);
  return {};
}

Fault ChangeHand(Numbers numbers) {
  int count = 0, id = 0;
  // With two numbers the second is the id of the card to get. One number is a count: 2 draws two
  // random cards, -2 takes two away, and 0 asks for INT_MAX to be taken, thus the whole hand.
  if (ReadExactly(numbers, count, id)) {
    SkillEffectManager::GetCardById(id);
  } else if (!ReadExactly(numbers, count)) {
    return kUnreadable;
  } else if (count > 0) {
    SkillEffectManager::GetRandomCard(count);
  } else {
    SkillEffectManager::ReduceRandomCard(count == 0 ? INT_MAX : ClampedProduct(count, -1));
  }
  return {};
}

Fault AddBuff(Numbers numbers) {
  int years = 0, side = 0, type = 0;
  float share = 0;
  if (!ReadExactly(numbers, years, side, type, share)) return "随机事件 Buff 配置错误：";
  // For example, the numbers 3, 0, 2 and 0.2 give the player's side 20 % more attack for three
  // years.
  const bool isAdded = Game().randomEventManager->AddRandomEventBuff(years, side, type, share);
  return isAdded ? "" : "随机事件 Buff 参数无效：";
}

Fault PromiseElites(Numbers numbers) {
  std::string steps;
  float strength = 0;
  if (!ReadExactly(numbers, steps, strength) || strength <= 0) return "随机事件怪物替换配置错误：";
  std::vector<int> increments;
  for (const std::string& step : Split(steps, '&')) {
    // A step that is no positive number is logged and left out, and the others still count: 1&x&3
    // leaves 1 and 3.
    if (const int increment = TryParseInt(step).value_or(0); increment > 0) {
      increments.push_back(increment);
    } else {
      LogError("随机事件精英怪 ID 增量无效：{}", step);
    }
  }
  return Armies().AddNextEnemyFormationReplacement(increments, strength) ? "" : "随机事件怪物替换参数无效：";
}

Fault PromiseBoss(Numbers numbers) {
  int id = 0;
  float strength = 0;
  if (!ReadExactly(numbers, id, strength) || strength <= 0) return "随机事件 BOSS 配置错误：";
  return Armies().AddNextEnemyBossRule(id, strength) ? "" : "随机事件 BOSS 参数无效：";
}

struct EffectRule {
  int type;
  Fault (*apply)(Numbers);
};
constexpr EffectRule kEffectRules[] = {{kGoldEffect, ChangeGold},
                                       {kCardsEffect, ChangeHand},
                                       {kBuffEffect, AddBuff},
                                       {kElitesEffect, PromiseElites},
                                       {kBossEffect, PromiseBoss}};

void DoEffectByType(const std::string& effect) {
  LogMessage("{}", effect);
  const std::vector<std::string> pieces = Split(effect, '*');
  const std::optional<int> type = TryParseInt(pieces[0]);
  if (!type) return LogError("{}{}", kUnreadable, effect);
  const auto rule = std::ranges::find(kEffectRules, *type, &EffectRule::type);
  if (rule == std::end(kEffectRules)) return;
  if (const Fault fault = rule->apply(std::span(pieces).subspan(1)); !fault.empty()) LogError("{}{}", fault, effect);
}

void BeginType6CardSelection(std::string_view effect, std::function<void()> finished) {
  const int count = TryParseInt(Split(effect, '*').at(1)).value_or(0);
  GameManager& manager = Game();
  // No more can be asked for than the hand holds: -3 with two cards in hand gives 2. For a
  // positive count this is negative, and the first branch runs before it is read.
  const int discards = std::min(ClampedProduct(count, -1), manager.hand.Count());
  if (count > 0) {
    View().OfferCards(manager.CalEveryTurnCard(kCardsOfADeal), count, std::move(finished));
  } else if (discards > 0) {
    View().AskForCards(discards, std::move(finished));
  } else {
    // Nothing to choose, so the answer comes at once; the routine that waits for it would
    // otherwise never go on.
    finished();
  }
}

bool IsRandomEventBuffActive(const RandomEventBuff& buff) { return Game().RealRound() < buff.expireRound; }

void AddRandomEventBuffAttribute(StatusC& unit, const RandomEventBuff& buff) {
  BaseHData& gains = unit.randomEventBuffHData;
  // The first three gains are in whole percent, so a share of 0.2 becomes 20.
  const int percent = Round(buff.percent * 100);
  switch (buff.buffType) {
    case kLifeBuff: gains.Hp_P += percent; break;
    case kAttackBuff: gains.Atk_P += percent; break;
    case kSpeedBuff: gains.AtkSpeed_P += percent; break;
    // Range and magic gain an amount taken from the base value, so when that changes they are out
    // of date until the unit is refreshed.
    case kRangeBuff: gains.AtkRange += unit.baseHData.AtkRange * buff.percent; break;
    case kMagicBuff: gains.Ap += unit.baseHData.Ap * buff.percent; break;
  }
}

}  // namespace

Rows<RougeEvent> RandomEventManager::GetRandomEvent() {
  const RowGroups<RougeEvent>& pools = Tables().GetRougeEventPools();
  // Without pools no candidate could ever turn up, and the loop would pop from an empty deque.
  if (pools.empty()) return {};
  std::vector<int> candidates;
  // While every pool is among the recent ones, the oldest of those is forgotten and the search
  // repeated. With three pools, the fourth draw drops the first one drawn, which is then the only
  // candidate.
  for (;; recentEventPoolIds.pop_front()) {
    for (const auto& [id, rows] : pools) {
      if (std::ranges::count(recentEventPoolIds, id) == 0) candidates.push_back(id);
    }
    if (!candidates.empty()) break;
  }
  recentEventPoolIds.push_back(AnyOf(candidates));
  if (recentEventPoolIds.size() > RecentEventLimit) recentEventPoolIds.pop_front();
  return pools.at(recentEventPoolIds.back());
}

std::optional<EventEffects> RandomEventManager::TryPrepareSelect(std::string_view value) {
  LogMessage("{}", value);
  const std::optional<EventEffects> effects = TryResolveSelectEvents(value);
  return effects && HasEnoughGoldForEvents(*effects) ? effects : std::nullopt;
}

std::optional<RouletteOutcome> RandomEventManager::TryPrepareRouletteSelect(std::string_view value) {
  const std::optional<RouletteOutcome> outcome = TrySpinRoulette(value);
  return outcome && HasEnoughGoldForEvents(outcome->effects) ? outcome : std::nullopt;
}

void RandomEventManager::DoPreparedSelect(const EventEffects& effects) {
  if (HasEventCardSelection(effects)) return ExecuteEventCardSelectionSequence(effects);
  EventEffects ordered = effects;
  // Losses go first, so that none of them can hit a card that this same choice brings; the rest
  // keep their order.
  std::ranges::stable_partition(ordered, IsRemoveCardEvent);
  std::ranges::for_each(ordered, DoEffectByType);
}

bool RandomEventManager::DoSelect(std::string_view value) {
  const std::optional<EventEffects> effects = TryPrepareSelect(value);
  if (effects) DoPreparedSelect(*effects);
  return effects.has_value();
}

std::function<bool()> RandomEventManager::GetSelectFunc(std::string value) {
  return [self = Ref(this), value] { return self->DoSelect(value); };
}

void RandomEventManager::ExecuteEventCardSelectionSequence(EventEffects effects, std::function<void()> completion) {
  StartRoutine(RunSelections(std::move(effects), std::move(completion)));
}

// The parameters are taken by value because the routine outlives the call that starts it.
Routine RandomEventManager::RunSelections(EventEffects effects, std::function<void()> completion) {
  for (const std::string& effect : effects) {
    if (!IsType6Event(effect)) {
      DoEffectByType(effect);
      continue;
    }
    // Shared, as both the callback and the wait below need the flag until the choice is made.
    const auto isChosen = std::make_shared<bool>(false);
    BeginType6CardSelection(effect, [isChosen] { *isChosen = true; });
    co_await Until([isChosen] { return *isChosen; });
  }
  if (completion) completion();
}

bool RandomEventManager::AddRandomEventBuff(int years, int side, int buffType, float percent) {
  if ((side != 0 && side != 1) || buffType < kLifeBuff || buffType > kMagicBuff || percent == 0) return false;
  // Two years given in year 4 end at 6, so the buff acts in 4 and 5. The clamped sum keeps a huge
  // number of years from overflowing.
  const int end = years > 0 ? ClampedSum(Game().RealRound(), years) : RandomEventBuff::kPermanent;
  activeRandomEventBuffs.push_back({end, side == 1, buffType, percent});
  RefreshAllRandomEventBuffUnits();
  return true;
}

void RandomEventManager::PassYearWithoutFight() {
  // The clamp keeps a permanent buff at INT_MAX, where a plain addition would overflow.
  for (RandomEventBuff& buff : activeRandomEventBuffs) buff.expireRound = ClampedSum(buff.expireRound, 1);
}

void RandomEventManager::RemoveExpiredRandomEventBuffs() {
  if (std::erase_if(activeRandomEventBuffs, std::not_fn(IsRandomEventBuffActive))) RefreshAllRandomEventBuffUnits();
}

void RandomEventManager::ClearRandomEventBuffs() {
  activeRandomEventBuffs.clear();
  RefreshAllRandomEventBuffUnits();
}

void RandomEventManager::RefreshAllRandomEventBuffUnits() const {
  for (const Ref<MyGrid>& cell : Board().AllGrids) {
    for (const Ref<StatusC>& unit : cell->Units) ApplyActiveRandomEventBuff(*unit, false);
  }
  for (const Ref<StatusC>& unit : Battle().allRightUnits) {
    if (unit) ApplyActiveRandomEventBuff(*unit, true);
  }
}

void RandomEventManager::ApplyActiveRandomEventBuff(StatusC& unit, bool isEnemy) const {
  // Cleared first, so that a repeated refresh does not add the same buff twice and a lapsed one
  // leaves no trace.
  unit.randomEventBuffHData = {};
  for (const RandomEventBuff& buff : activeRandomEventBuffs) {
    if (buff.isEnemy == isEnemy && IsRandomEventBuffActive(buff)) AddRandomEventBuffAttribute(unit, buff);
  }
  unit.CalculateStatus();
}

}  // namespace ember
