// Power is the sum of stats times their weights, and a stat's weight is that of the first EquipRand row of its type.
// Players compare these numbers, so they are computed in single precision and in this order.
#include <array>
#include <cmath>
#include <optional>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/board_entries.h"
#include "game/data/list_tools.h"
#include "game/data/tables/table_set.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// From here on a formation's power is not believed.
constexpr int kIncrediblePower = 600'010;

// The stats that a snapshot holds of a unit, in its order. The unit's level follows them.
constexpr std::array kSnapshotStats = {EquipAddType::HeroHp,       EquipAddType::HeroAtk, EquipAddType::HeroDef,
                                       EquipAddType::HeroAp,       EquipAddType::ApDef,   EquipAddType::AtkCd,
                                       EquipAddType::HeroWuliXixue};

// "kind+id+place+count#stats+level"
struct BoardUnit {
  // The values are those of the first field of a snapshot entry.
  enum Kind { kHero = 1, kTroop = 2 };
  int kind, id, count;
  std::array<float, kSnapshotStats.size()> stats{};
};

std::optional<BoardUnit> TryParseBoardUnit(const PvpEntry& entry) {
  const std::vector<std::string>&card = entry.head, &stats = entry.stats;
  // The stats need one field more than kSnapshotStats because the level follows them. It must be
  // present but is not read, and neither is the place in the head.
  if (card.size() != 4 || stats.size() != kSnapshotStats.size() + 1) return {};
  // An unreadable id or count becomes 0 and is refused below. An unreadable kind also becomes 0,
  // which is neither hero nor troop, so the caller passes over the unit.
  const auto number = [&](size_t i) { return TryParseInt(card[i]).value_or(0); };
  BoardUnit unit{number(0), number(1), number(3)};
  if (unit.id < 1 || unit.count < 1) return {};
  for (size_t i = 0; i < unit.stats.size(); ++i) {
    const auto stat = TryParseFloat(stats[i]);
    // One unreadable stat discards the whole unit rather than weighing it with a gap.
    if (!stat) return {};
    unit.stats[i] = *stat;
  }
  return unit;
}

// The first match in the order of the map decides, so the order of the rows matters. A type
// without a row weighs 0 and adds nothing to any power.
float GetPvpPowerAttributeValue(EquipAddType type) {
  for (const auto& [id, row] : Tables().All().EquipRandDict) {
    if (row->Type == type) return static_cast<float>(row->NumValue);
  }
  return 0;
}

float TroopPower(const BoardUnit& troop) {
  float one = 0;
  for (size_t i = 0; i < troop.stats.size(); ++i) one += GetPvpPowerAttributeValue(kSnapshotStats[i]) * troop.stats[i];
  const auto count = static_cast<float>(troop.count);
  // More units add less and less, and at most three times the power of one per unit. Ten count as
  // about 25.1, since 10 to the power of 1.4 is below 30; twenty count as 60, since the power
  // would give about 66.3.
  return one * std::min(3 * count, std::pow(count, 1.4f));
}

float HeroStat(const PlayerHeroData& hero, const Creature& row, int level, EquipAddType type) {
  // What is worn is added after the rank's factor, so a rank raises the hero's own stats but not
  // his equipment.
  const float worn = PlayerDataController::SetPlayerHeroEquipDataNumType(hero.equipList, type);
  const auto grown = [&](int base, float growth, int points) {
    return PlayerDataController::SetCretureSingleCalculatedValue(
        static_cast<float>(base), growth, static_cast<float>(level), static_cast<float>(points), hero.heroRank);
  };
  switch (type) {
    case EquipAddType::HeroHp: return grown(row.HP, row.UpHP, 0) + worn;
    case EquipAddType::HeroAtk: return grown(row.Atk, row.UpAtk, hero.atkup) + worn;
    case EquipAddType::HeroDef: return grown(row.Def, row.UpDef, hero.defup) + worn;
    case EquipAddType::HeroAp: return grown(row.Ap, row.UpAp, hero.apup) + worn;
    // Move and range do not grow with level or rank. The hundredth applies to the sum, so worn
    // values are in the same unit as the row: 300 with 20 worn gives 3.2.
    case EquipAddType::Move: return (worn + static_cast<float>(row.Move)) * 0.01f;
    case EquipAddType::AtkRange: return (worn + static_cast<float>(row.Range)) * 0.01f;
    // The remaining types come from equipment alone.
    default: return worn;
  }
}

// The second and third hero count for less, and those that the player does not own for nothing.
float HeroesPower(const PlayerDataController& player, const std::vector<int>& ids) {
  float sum = 0;
  for (size_t place = 0; place < ids.size(); ++place) {
    const Rec<PlayerHeroData> hero = player.GetPlayerHeroDataByID(ids[place]);
    // The place is the position in the list, so a hero who is not owned still takes one up. Powers
    // of 1000, 500 and 500 make 1000 + 150 + 150 = 1300.
    if (hero->heroId != 0) sum += player.CalculateHeroPower(*hero) * (place == 1 || place == 2 ? 0.3f : 1);
  }
  return sum;
}

}  // namespace

float PlayerDataController::SetCretureSingleCalculatedValue(float base, float growth, float level, float points,
                                                            int rank) {
  // Growth starts with the second level; levels 0 and 1 both give the base plus the points.
  const float value = (level > 0 ? level - 1 : 0) * growth + points + base;
  // Base 100, growth 10, level 5, 3 points and rank 2 make (40 + 3 + 100) * 1.2 = 171.6. A rank
  // outside 1 to 5 has no factor.
  return rank >= 1 && rank <= 5 ? value * (static_cast<float>(rank) * 0.1f + 1) : value;
}

float PlayerDataController::SetPlayerHeroEquipDataNumType(const Records<PlayerItemData>& equipment, EquipAddType type) {
  float sum = 0;
  // Pieces beyond kEquipTypes are not counted.
  for (size_t slot = 0; slot < std::min<size_t>(equipment.size(), kEquipTypes); ++slot) {
    const PlayerItemData& piece = *equipment[slot];
    for (const int id : AttributeIdsOf(piece.addInfo)) {
      // An id that the table lacks is skipped. The row only tells the type; the amount comes from
      // getEquipRandData, with the piece's level and star level.
      const Rec<EquipRand> attribute = ValueOrEmpty(Tables().All().EquipRandDict, id);
      if (attribute && attribute->Type == type) sum += Tables().getEquipRandData(id, piece.level, piece.startlevel);
    }
  }
  return sum;
}

// The hero needs a row in the tables, so HeroesPower must sort out the empty record of a hero who
// is not owned before it calls this. The player's base data must be there as well, for the level
// cap.
float PlayerDataController::CalculateHeroPower(const PlayerHeroData& hero) const {
  const Rec<Creature> row = Tables().GetBaseCreatureDataByID(hero.heroId);
  // A hero above the player's level is weighed as if he stood at that level.
  const int level = std::min(hero.heroLv, GetHeroMaxlevel());
  float sum = 0;
  // The types are numbered from 1 without gaps up to kEquipAddTypes. Adding them in another order
  // could change the last digits of the float sum.
  for (int number = 1; number <= kEquipAddTypes; ++number) {
    const auto type = static_cast<EquipAddType>(number);
    sum += HeroStat(hero, *row, level, type) * GetPvpPowerAttributeValue(type);
  }
  return sum;
}

int PlayerDataController::CalculatePlayerPVPPower(std::string_view formation) const {
  const FormationSlots slots = ParseFormation(formation);
  const auto factor = [](int steps) { return static_cast<float>(steps) * 0.03f + 1; };
  float sum = HeroesPower(*this, slots.heroes);
  for (const int id : slots.troops) {
    if (id == 0) continue;
    // Troops multiply the heroes' power instead of adding to it, so without heroes the result is
    // 0. A level of 10 gives 1.3 and a Persent of 2 gives 1.06: 1000 becomes 1378, and 137 is
    // returned.
    sum = sum * factor(GeBuduiDataById(id)->buduiLevel) * factor(Tables().GetBaseCreatureDataByID(id)->Persent);
  }
  const int power = Truncate(sum);
  return power >= kIncrediblePower ? RandomInt(58'000, 60'000) : power / 10;
}

int PlayerDataController::NewCalculatePlayerPVPPower(std::string_view snapshot) const {
  float troops = 0;
  std::vector<int> heroes;
  for (const PvpEntry& entry : SplitPvpFormation(snapshot)) {
    // A unit that cannot be read is left out and takes no place among the heroes, so the next one
    // moves up.
    const auto unit = TryParseBoardUnit(entry);
    if (unit && unit->kind == BoardUnit::kTroop) troops += TroopPower(*unit);
    if (unit && unit->kind == BoardUnit::kHero) heroes.push_back(unit->id);
  }
  // Unlike CalculatePlayerPVPPower this adds the two parts, rounds, and does not divide by 10:
  // troops of 1000 and heroes of 2000 give 500 + 1200 = 1700.
  return Round(troops * 0.5f + HeroesPower(*this, heroes) * 0.6f);
}

// Both formations must exist already, and so must the player's base data. The result is also kept
// in _PlayerPvpData, and the caller shares that record.
Rec<PlayerPVPData> PlayerDataController::CrateNewPlayerPvpData() {
  const std::string formation = formations_.at(kMainFormation)->formation;
  formations_.at(kArenaFormation)->formation = formation;
  const PlayerPVPBaseData card{.userId = PlayerBaseData->userid,
                               .nickName = PlayerBaseData->nickName,
                               .portraitId = PlayerBaseData->portrait,
                               .cityId = 1,
                               .power = CalculatePlayerPVPPower(formation),
                               .rank = 1000,
                               .rankLevel = 1};
  // No suzerain is an empty record with an empty card inside, not null, so readers can follow both
  // pointers.
  const CaptiveData nobody{.playerPVPInfo = New<PlayerPVPBaseData>()};
  return _PlayerPvpData = New(PlayerPVPData{.playerPVPInfo = New(card), .suzerain = New(nobody)});
}

}  // namespace ember
