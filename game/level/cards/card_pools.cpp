/*
 * Deals cards from three pools and keeps the deal free of repeats. Draw picks a pool for each card
 * and may repeat itself; EnsureUniqueEveryTurnCards then swaps repeats for the first untaken entry
 * of a pool. Both take skills out of the shared lists as they deal them, while troops and
 * stratagems remain. The pools have to be filled first, from the formation, the bonds and the
 * activated stratagem pools.
 */
#include "game/level/cards/card_pools.h"

#include <algorithm>
#include <array>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/draws.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr int kDefaultBondsRow = 1016;
// Bounds the redraws, as a pool with a single entry can never give another.
constexpr int kMostRedraws = 10;

enum Pool { kTroops, kSkills, kStratagems };
// All six orders of the three pools; Draw picks one for the whole deal.
constexpr std::array<std::array<Pool, 3>, 6> randCC{{{kTroops, kSkills, kStratagems},
                                                     {kSkills, kTroops, kStratagems},
                                                     {kTroops, kStratagems, kSkills},
                                                     {kSkills, kStratagems, kTroops},
                                                     {kStratagems, kTroops, kSkills},
                                                     {kStratagems, kSkills, kTroops}}};

Card TroopCard(int slot) { return {CardType::Troop, slot == 0 ? kDefaultTroop : slot}; }
Card SkillCard(int id) { return {CardType::Skill, id}; }
Card StratagemCard(const Rec<Stratagem>& row) { return {CardTypeOfKind(row->Kind), row->StaId}; }

bool Holds(const auto& list, const auto& entry) { return std::ranges::find(list, entry) != list.end(); }

// Draws again, a few times, for as long as `last` comes.
template <class T>
T DrawOtherThan(const T& last, auto draw) {
  T drawn = draw();
  for (int redraws = 0; drawn == last && redraws < kMostRedraws; ++redraws) drawn = draw();
  return drawn;
}

// The first entry whose card is not taken.
auto FirstUntaken(auto& entries, auto cardOf, const std::vector<Card>& taken) {
  return std::ranges::find_if(entries, [&](const auto& entry) { return !Holds(taken, cardOf(entry)); });
}

}  // namespace

std::vector<Card> CardPools::Draw(int count, bool oneOfEach) {
  const std::array<Pool, 3> order = AnyOf(randCC);
  std::vector<Card> cards;
  for (int i = 0; i < count; ++i) {
    // The open pools are listed anew for each card, because drawing a skill may empty its pool.
    // Troops are always open, as DrawTroop has a default.
    std::vector open{kTroops};
    if (HasAvailableRandomSkillCard()) open.push_back(kSkills);
    if (!celueList.empty()) open.push_back(kStratagems);
    // The order holds only while all three pools are open. With four cards, the first three follow
    // it and the fourth is random. If the first card takes the last skill, the rest are drawn at
    // random from troops and stratagems.
    const bool followsOrder = oneOfEach && i < std::ssize(order) && open.size() == order.size();
    const Pool pool = followsOrder ? order[i] : AnyOf(open);
    cards.push_back(pool == kTroops ? DrawTroop() : pool == kSkills ? DrawSkill() : DrawStratagem());
  }
  return cards;
}

Card CardPools::DrawTroop() {
  // An empty formation counts as one empty slot and gives troop 1001.
  const int slot = troopFormation.empty() ? 0 : DrawOtherThan(lastTroop, [&] { return AnyOf(troopFormation); });
  lastTroop = TroopCard(slot).id;
  return TroopCard(slot);
}

Card CardPools::DrawSkill() {
  // At least one of the two skill lists must have an entry; Draw makes sure of it by asking
  // HasAvailableRandomSkillCard.
  if (battleSkillTs.empty()) return SkillCard(TakeAnyOf(AllSkills));
  const Card first = SkillCard(battleSkillTs.front());
  battleSkillTs.erase(battleSkillTs.begin());
  return first;
}

Card CardPools::DrawStratagem() {
  return lastCeLue = DrawOtherThan(lastCeLue, [&] { return StratagemCard(AnyOf(celueList)); });
}

bool CardPools::HasOtherThan(const std::vector<Card>& cards) const {
  // Only looks, so no skill leaves its pool here.
  const auto holdsOther = [&](const auto& entries, auto cardOf) {
    return FirstUntaken(entries, cardOf, cards) != entries.end();
  };
  return holdsOther(troopFormation, TroopCard) || holdsOther(celueList, StratagemCard) ||
         holdsOther(battleSkillTs, SkillCard) || holdsOther(AllSkills, SkillCard);
}

int CardPools::GetRandomTroopCardId() const { return TroopCard(troopFormation.empty() ? 0 : AnyOf(troopFormation)).id; }

// Goes through the deal in order, and the first of equal cards stays. With the formation 1001,
// 1002 and troop 1001 dealt twice, the second becomes 1002. If a later card equals that
// replacement, it is replaced in its turn.
std::vector<Card> CardPools::EnsureUniqueEveryTurnCards(const std::vector<Card>& cards) {
  std::vector<Card> taken;
  for (const Card card : cards) {
    if (!Holds(taken, card)) {
      taken.push_back(card);
    } else if (const std::optional<Card> other = TryGetDifferentEveryTurnCard(card.type, taken)) {
      taken.push_back(*other);
    } else {
      LogMessage("当前可用卡池不足，已跳过重复卡牌：{}", CardText(card));
    }
  }
  return taken;
}

std::optional<Card> CardPools::TryGetDifferentEveryTurnCard(CardType preferred, const std::vector<Card>& taken) {
  // The wanted kind comes first, then the others. Building stands here for all stratagems:
  // buildings and magic share one pool, so a repeated magic card may turn into a building.
  for (const CardType type : {preferred, CardType::Troop, CardType::Skill, CardType::Building}) {
    const std::optional<Card> card = type == CardType::Troop   ? TryGetUniqueTroopCard(taken)
                                     : type == CardType::Skill ? TryGetUniqueSkillCard(taken)
                                     : type == CardType::Hero  ? std::nullopt
                                                               : TryGetUniqueStratagemCard(taken);
    if (card) return card;
  }
  return {};
}

std::optional<Card> CardPools::TryGetUniqueTroopCard(const std::vector<Card>& taken) const {
  const auto slot = FirstUntaken(troopFormation, TroopCard, taken);
  if (slot == troopFormation.end()) return {};
  return TroopCard(*slot);
}

std::optional<Card> CardPools::TryGetUniqueSkillCard(const std::vector<Card>& taken) {
  // The skills that are to be dealt first are also tried first here.
  for (std::vector<int>* skills : {&battleSkillTs, &AllSkills}) {
    const auto skill = FirstUntaken(*skills, SkillCard, taken);
    if (skill == skills->end()) continue;
    const Card card = SkillCard(*skill);
    // The card is made before this, since erasing ends the iterator's validity.
    skills->erase(skill);
    return card;
  }
  return {};
}

std::optional<Card> CardPools::TryGetUniqueStratagemCard(const std::vector<Card>& taken) const {
  const auto row = FirstUntaken(celueList, StratagemCard, taken);
  if (row == celueList.end()) return {};
  return StratagemCard(*row);
}

std::optional<Card> CardPools::TryGetFirstStratagem(std::string_view firstStratagem, int year) const {
  const std::vector<std::string> years = Split(firstStratagem, ':');
  // Years count from 1: with "0:12", year 2 gives 12, while year 1 gives 0 and so no card. A year
  // beyond the list or an entry that is no number gives none as well.
  const int id = year >= 1 && year <= std::ssize(years) ? TryParseInt(years[year - 1]).value_or(0) : 0;
  if (id <= 0) return {};
  const Rec<Stratagem> row = Tables().GetStratagem(id);
  const CardType type = row ? CardTypeOfKind(row->Kind) : CardType::NUll;
  if (type != CardType::Building && type != CardType::Magic) {
    LogWarning("FirstStratagem 配置无效：{}", firstStratagem);
    return {};
  }
  // The row must already be in the active list; naming it in the level does not activate its pool.
  if (!Holds(celueList, row)) return {};
  return StratagemCard(row);
}

void CardPools::AddSkillsOf(const std::vector<int>& bonds) {
  for (const int bond : bonds) {
    // Each bond must have a row in the table, as it is read unchecked.
    const std::vector<int> members = ParseInts(Tables().GetSkillGroupDataByDoSkill(bond)->SkillChild, '+');
    AllSkills.insert(AllSkills.end(), members.begin(), members.end());
  }
}

void CardPools::RemoveCarriedHeroSkillsFromRandomPool(std::string_view heroSkills) {
  for (const SkillEntry skill : ParseSkillSlots(heroSkills)) {
    // Removes every copy, so a skill that two bonds brought in is gone entirely. Bonds added after
    // this call could bring it back.
    std::erase(AllSkills, skill.id);
    std::erase(battleSkillTs, skill.id);
  }
}

std::vector<int> CardPools::GetRemainingStratagemPoolChoices(int count) const {
  std::vector<int> choices;
  for (const auto& [poolId, cards] : Tables().GetStratagemsPoolDicByPoolId()) {
    if (!cards.empty() && !activatedStratagemPoolIds.contains(poolId)) choices.push_back(poolId);
  }
  return SomeOf(std::move(choices), count);
}

bool CardPools::ActivateBattleStratagemPool(int poolId) {
  const Rows<Stratagem> cards = Tables().GetStratagemsByPoolId(poolId);
  // The insertion stands last, so that a refused pool is not marked as active. It fails for an id
  // already in the set, which keeps the cards from being added twice.
  if (poolId <= 0 || cards.empty() || !activatedStratagemPoolIds.insert(poolId).second) return false;
  celueList.insert(celueList.end(), cards.begin(), cards.end());
  return true;
}

std::vector<int> GetUnlockedSkillGroupFormation(const std::vector<int>& saved) {
  const std::vector<int> unlocked = Player().GetUnlockSkillList();
  // The saved list is taken whole or not at all: one bond that is not unlocked brings back the
  // defaults. The test for emptiness is needed because all_of is true of an empty list.
  if (!saved.empty() && std::ranges::all_of(saved, [&](int bond) { return Holds(unlocked, bond); })) return saved;
  return ParseInts(Tables().GetGlobalByID(kDefaultBondsRow)->Value2, '+');
}

}  // namespace ember
