/*
 * Turns cards and year sequences from text into values and cards back into text. Entries are
 * parted by "|", and a card's kind and id by "+". TryParseCard and CardText must stay each other's
 * inverse.
 */
#include "game/level/cards/card_type.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {
namespace {

// Troop is 2 in the enum and so 1 in the text: troop 1003 is written "1+1003".
constexpr int KindOf(CardType type) { return static_cast<int>(type) - 1; }

}  // namespace

std::vector<int> ParseYears(std::string_view sequence) {
  std::vector<int> kinds;
  for (const std::string& entry : Split(sequence, '|')) {
    const std::optional<int> kind = TryParseInt(entry);
    if (!kind) LogWarning("LevelSequence 配置无效：{}", sequence);
    // A bad entry still takes its place, so the years after it don't move up.
    kinds.push_back(kind.value_or(kPlainYear));
  }
  return kinds;
}

std::optional<Card> TryParseCard(std::string_view entry) {
  const std::vector<std::string> parts = Split(entry, '+');
  if (parts.size() < 2) return {};
  const std::optional<int> kind = TryParseInt(parts[0]), id = TryParseInt(parts[1]);
  // NUll would be kind -1 and is refused. Parts after the second are ignored.
  if (!kind || !id || *kind < KindOf(CardType::Hero) || *kind > KindOf(CardType::Magic)) return {};
  return Card{CardTypeOfKind(*kind), *id};
}

std::vector<Card> ParseHand(std::string_view text) {
  std::vector<Card> cards;
  for (const std::string& entry : Split(text, '|')) {
    if (const std::optional<Card> card = TryParseCard(entry)) {
      cards.push_back(*card);
    } else if (!entry.empty()) {
      LogWarning("卡牌数据无效：{}", entry);
    }
  }
  return cards;
}

std::string CardText(Card card) { return fmt::format("{}+{}", KindOf(card.type), card.id); }

std::string HandText(const std::vector<Card>& cards) {
  std::vector<std::string> entries;
  for (const Card card : cards) entries.push_back(CardText(card));
  return Join(entries, "|");
}

}  // namespace ember
