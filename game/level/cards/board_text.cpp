/*
 * Turns a saved board into its two texts and back. The first text is cut by separators, from the
 * outside in: '@', then ';' for the header or '#' for the cells, then ':' and '+'. Reading is
 * lenient by entry, so one bad cell does not cost the board, while the JSON of the second text is
 * taken whole or not at all.
 */
#include "game/level/cards/board_text.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/store/json.h"
#include "game/data/number_fields.h"
#include "game/level/cards/arena_text.h"

namespace ember {
namespace {

// The two levels stand in a different order for troops and buildings. T+1005+2+6 has the cell's
// level 2 after the id, whereas B+1+2+3 is a building of level 2 on a cell of level 3.
std::string ContentText(const SavedCell& cell) {
  switch (cell.type) {
    case CardType::Hero: return fmt::format("H+{}", cell.id);
    case CardType::Troop:
      return fmt::format("T+{}+{}+{}+{}+{}+{}", cell.id, cell.level, cell.units, cell.people, cell.ownLevel,
                         ShortestText(cell.investment));
    case CardType::Building:
      return fmt::format("B+{}+{}+{}{}", cell.id, cell.ownLevel, cell.level,
                         cell.altarStrength ? "+" + ShortestText(*cell.altarStrength) : "");
    default: return "E";
  }
}

// A damaged save may hold numbers with which no fight can count. Those of a sound one stay far below.
constexpr int kMostOfAny = 100'000'000;
constexpr float kMostShare = 1'000'000;

// An int holds a little over 2.1 billion, so some twenty numbers at this bound can still be added
// up without overflow.
void Bound(int& number) { number = std::clamp(number, -kMostOfAny, kMostOfAny); }

void BoundNumbers(BoardRest& rest) {
  Bound(rest.RealRound);
  for (RandomEventBuff& buff : rest.Buffs) buff.percent = std::clamp(buff.percent, -kMostShare, kMostShare);
  for (KeptCell& cell : rest.Cells) {
    VisitFields(cell.Values, []<class Field>(std::string_view, Field& value) {
      if constexpr (std::is_same_v<Field, int>) Bound(value);
    });
  }
}

// The first five numbers are required. The sixth, the investment, may be missing, but if it is
// there it must be readable. A count of units below 1 becomes 1, while one above kMostUnitsOnCell
// rejects the entry.
bool ReadTroop(std::span<const std::string> numbers, SavedCell& cell) {
  if (!ReadFirst(numbers, cell.id, cell.level, cell.units, cell.people, cell.ownLevel)) return false;
  Bound(cell.people);
  cell.units = std::max(cell.units, 1);
  return cell.units <= kMostUnitsOnCell && (numbers.size() < 6 || ReadField(numbers[5], cell.investment));
}

bool ReadBuilding(std::span<const std::string> numbers, SavedCell& cell) {
  // An unreadable strength does not spoil the entry: altarStrength stays empty, which a restore
  // takes as 0.
  if (float strength = 0; numbers.size() > 3 && ReadField(numbers[3], strength)) cell.altarStrength = strength;
  return ReadFirst(numbers, cell.id, cell.ownLevel, cell.level);
}

// The type is set only after all required numbers have been read, so a half-read cell still has
// the type NUll and is refused. Only the text "E" may give that type. Split must return at least
// one token, even for an empty text.
std::optional<SavedCell> TryParseContent(Vec2 index, std::string_view text) {
  const std::vector<std::string> tokens = Split(text, '+');
  const std::span numbers = std::span(tokens).subspan(1);
  SavedCell cell{.index = index};
  if (tokens[0] == "H" && ReadFirst(numbers, cell.id)) cell.type = CardType::Hero;
  if (tokens[0] == "T" && ReadTroop(numbers, cell)) cell.type = CardType::Troop;
  if (tokens[0] == "B" && ReadBuilding(numbers, cell)) cell.type = CardType::Building;
  if (cell.type == CardType::NUll && text != "E") return {};
  return cell;
}

std::vector<SavedCell> ParseCells(std::string_view text) {
  std::vector<SavedCell> cells;
  for (const std::string& entry : Split(text, '#')) {
    if (entry.empty()) continue;
    const size_t colon = entry.find(':');
    const std::optional<Vec2> index = colon == entry.npos ? std::nullopt : ParseIndex(entry.substr(0, colon));
    const std::optional<SavedCell> cell = index ? TryParseContent(*index, entry.substr(colon + 1)) : std::nullopt;
    if (!cell) LogWarning("棋盘存档中的地块无法读取：{}", entry);
    // The index alone is enough to keep a cell unlocked. "0,1:X+5" is logged and gives an empty
    // cell at 0,1, while an entry without a colon or a readable index gives none.
    if (index) cells.push_back(cell.value_or(SavedCell{.index = *index}));
  }
  return cells;
}

}  // namespace

// The hand is written as it is, so its text must not contain ';' or '@', at which the reader cuts.
std::string BoardText(const SavedBoard& board) {
  std::vector<std::string> entries;
  for (const SavedCell& cell : board.cells) entries.push_back(FormatIndex(cell.index) + ":" + ContentText(cell));
  return fmt::format("{};{};{};{:d};{}@{}", board.round, board.hearts, static_cast<int>(board.phase), board.heroPlaced,
                     board.hand, Join(entries, "#"));
}

std::optional<SavedBoard> TryParseBoard(std::string_view text) {
  const std::vector<std::string> parts = Split(text, '@'), header = Split(parts[0], ';');
  SavedBoard board;
  int phase = 0, heroPlaced = 0;
  if (!ReadFirst(header, board.round, board.hearts, phase, heroPlaced)) return {};
  Bound(board.round);
  board.phase = std::clamp(static_cast<GamePhase>(phase), GamePhase::CardUsage, GamePhase::Shop);
  // After round 0 the hero counts as placed whatever the flag says: "3;2;0;0" still gives true.
  board.heroPlaced = board.round > 0 || heroPlaced == 1;
  if (header.size() > 4) board.hand = header[4];
  if (parts.size() > 1) board.cells = ParseCells(parts[1]);
  return board;
}

std::string BoardRestText(const BoardRest& rest) { return WriteJson(rest); }

std::optional<BoardRest> TryParseBoardRest(std::string_view text) {
  if (text.empty()) return {};
  try {
    BoardRest rest;
    ReadStrictJson(text, rest);
    BoundNumbers(rest);
    return rest;
  } catch (const JsonError& error) {
    LogWarning("棋盘存档的补充部分无法读取：{}", error.what());
    return {};
  }
}

}  // namespace ember
