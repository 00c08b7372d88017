// The two texts of a saved card battle. The first has a header and an entry for each unlocked cell:
//
//   3;2;0;1;1+1005@0,0:H+101#1,0:T+1005+2+6+3+1+0#0,1:B+1+1+1#1,1:E
//   round;hearts;phase;hero placed;hand @ x,y: H+id | T+id+level+units+people+unit level+investment
//                                              | B+id+building level+level, for an altar +strength | E
//
// The second is a record of what the first would lose.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/combat/unit/stat_records.h"
#include "game/level/cards/card_type.h"
#include "game/level/cards/random_events.h"
#include "game/level/units/enemy_formation.h"

namespace ember {

struct SavedCell {
  Vec2 index{0};
  CardType type = CardType::NUll;
  int id = 0;
  int level = 1;     // the cell's
  int ownLevel = 1;  // that of its units or its building
  int units = 1;
  int people = 0;
  float investment = 0;
  std::optional<float> altarStrength;

  bool operator==(const SavedCell&) const = default;
};

struct SavedBoard {
  int round = 0;
  int hearts = 0;
  GamePhase phase = GamePhase::CardUsage;
  bool heroPlaced = false;
  std::string hand;
  std::vector<SavedCell> cells;

  bool operator==(const SavedBoard&) const = default;
};

std::string BoardText(const SavedBoard& board);
// None unless the header can be read. An entry that cannot is logged; where its index can, it gives an empty cell.
// An event or a stratagem choice reads as the shop.
std::optional<SavedBoard> TryParseBoard(std::string_view text);

struct KeptValues : BaseHData {
  EMBER_FIELDS(Leader, Atk, Def, Ap, ApDef, Hp, Move, AtkRange, AtkCd, Hp_P, Atk_P, AtkSpeed_P, Range_P, Move_P)
};

// Values and skills are those of the cell's first unit, with its passives off. The lists have a value for each unit.
struct KeptCell {
  std::string Index;
  KeptValues Values;
  std::string Skills;  // a skill list
  std::vector<int> LifeSteal;
  std::vector<float> AtkByKills, ApByKills;  // used for soldiers only; the run has the hero's

  EMBER_FIELDS(Index, Values, Skills, LifeSteal, AtkByKills, ApByKills)
};

struct BoardRest {
  int RealRound = 0;
  std::vector<int> Skills;   // that are still to be dealt
  std::vector<int> Refused;  // unused; older saves have it
  std::vector<int> Bonds;    // that have granted their cards
  std::vector<RandomEventBuff> Buffs;
  bool IsVisitOver = false;  // a visit in the tower waits for the end of its year
  std::vector<NextEnemyFormationReplacement> Elites;
  std::vector<NextEnemyBossRule> Bosses;
  std::vector<KeptCell> Cells;  // in the order in which they were filled

  EMBER_FIELDS(RealRound, Skills, Refused, Bonds, Buffs, IsVisitOver, Elites, Bosses, Cells)
};

std::string BoardRestText(const BoardRest& rest);
// None for the empty text, and with a warning for a damaged one.
std::optional<BoardRest> TryParseBoardRest(std::string_view text);

}  // namespace ember
