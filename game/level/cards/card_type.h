// The kinds of cards, phases, buildings and years, and the text in which cards travel. The numbers stand in the tables
// and in saved runs.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

enum class CardType { NUll, Hero, Troop, Skill, Building, Magic };
enum class GamePhase { CardUsage, Battle, RewardCard, Expansion, Shop, EventPhase, StratagemChoose };
// Each is the id of its card.
enum class BuildType { Farm = 1, Smithy = 2, Forest = 4, Treasury = 7, FaithTower = 9, Cemetery = 11, Altar = 12 };

// The entries of a level's sequence. Any other number is a plain year.
enum YearKind {
  kPlainYear = 1,
  kEventYear = 5,
  kStratagemYear = 6,
  kShopYear = 11,
  kExpansionYear = 12,
  kFirstTipYear = 21,
  kLastTipYear = 25,
  kBossYear = 51,
};

// "1|5|11". An entry that is no number is logged, and read as a plain year.
std::vector<int> ParseYears(std::string_view sequence);

// Creatures below it are heroes.
inline constexpr int kFirstTroopId = 1000;

// The id is that of a creature, a skill or a stratagem.
struct Card {
  CardType type = CardType::NUll;
  int id = 0;
  bool operator==(const Card&) const = default;
};

// The hand text: "1+1003|2+215|3+7". A card's kind there is its CardType less one, as in a stratagem's `Kind`.

constexpr CardType CardTypeOfKind(int kind) { return static_cast<CardType>(kind + 1); }
// None unless it begins with a kind from 0 to 4 and an id.
std::optional<Card> TryParseCard(std::string_view entry);
// Empty entries are left out; a malformed one too, with a warning.
std::vector<Card> ParseHand(std::string_view text);
std::string CardText(Card card);
std::string HandText(const std::vector<Card>& cards);

}  // namespace ember
