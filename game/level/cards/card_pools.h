// What a level's cards are dealt from: the troops of the formation, the skills of its bonds, and the cards of the
// active stratagem pools. A skill leaves its pool when it is dealt; all others stay. No deal holds a card twice.
#pragma once

#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "engine/base/rec.h"
#include "game/level/cards/card_type.h"

namespace ember {

struct Stratagem;

// Stands in for an empty slot of the formation.
inline constexpr int kDefaultTroop = 1001;

class CardPools {
 public:
  // With `oneOfEach` the first three are a troop, a skill and a stratagem, in any order. Cards may repeat.
  std::vector<Card> Draw(int count, bool oneOfEach);
  // Each repeated card becomes another one, if possible of its kind, or is dropped.
  std::vector<Card> EnsureUniqueEveryTurnCards(const std::vector<Card>& cards);
  // The card that a level's `FirstStratagem` names for this year, if its pool is active.
  std::optional<Card> TryGetFirstStratagem(std::string_view firstStratagem, int year) const;
  int GetRandomTroopCardId() const;
  bool HasAvailableRandomSkillCard() const { return !battleSkillTs.empty() || !AllSkills.empty(); }
  // Whether a deal could hold any card but these.
  bool HasOtherThan(const std::vector<Card>& cards) const;

  // The bonds are named by their `DoSkill`.
  void AddSkillsOf(const std::vector<int>& bonds);
  void RemoveCarriedHeroSkillsFromRandomPool(std::string_view heroSkills);

  // At most so many of the pools that are not active, in random order.
  std::vector<int> GetRemainingStratagemPoolChoices(int count) const;
  // False for a pool that is active already or has no cards.
  bool ActivateBattleStratagemPool(int poolId);

  std::vector<int> troopFormation;  // 0 is an empty slot
  std::vector<int> battleSkillTs;   // dealt first, in this order
  std::vector<int> AllSkills;       // a skill of two bonds stands twice
  std::vector<Rec<Stratagem>> celueList;
  std::set<int> activatedStratagemPoolIds;

 private:
  Card DrawTroop();
  Card DrawSkill();
  Card DrawStratagem();
  std::optional<Card> TryGetDifferentEveryTurnCard(CardType preferred, const std::vector<Card>& taken);
  std::optional<Card> TryGetUniqueTroopCard(const std::vector<Card>& taken) const;
  std::optional<Card> TryGetUniqueSkillCard(const std::vector<Card>& taken);
  std::optional<Card> TryGetUniqueStratagemCard(const std::vector<Card>& taken) const;

  // Drawn last, and so avoided next.
  Card lastCeLue;
  int lastTroop = -1;
};

// The saved bonds if the player has all of them, else the default ones.
std::vector<int> GetUnlockedSkillGroupFormation(const std::vector<int>& saved);

}  // namespace ember
