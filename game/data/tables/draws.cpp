// Random names, skills and troops.
#include "game/data/list_tools.h"
#include "game/data/tables/table_set.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Rolls up to 60 give quality 2, 61 to 97 quality 3, and higher ones quality 4.
int RollSkillQuality() {
  const int roll = RandomInt(0, 100);
  return roll <= 60 ? 2 : roll <= 97 ? 3 : 4;
}

// Taking only level-1 rows keeps a skill with many levels from being drawn more often than one
// with few.
Rows<Skills> FirstLevelsOfPool(const RowGroups<Skills>& skills, int pool) {
  Rows<Skills> rows;
  for (const auto& [id, levels] : skills) {
    for (const Rec<Skills>& row : levels) {
      if (row->Level == 1 && (pool == 0 || row->PoolKind == pool)) rows.push_back(row);
    }
  }
  return rows;
}

Rec<Skills> SkillOfQuality(const Rows<Skills>& pool, int quality) {
  const auto fitting = RecordsWhere(pool, [&](const Skills& row) { return row.Quality == quality; });
  // When the pool has no skill of this quality, the draw falls back to the whole pool.
  return RandomOf(fitting.empty() ? pool : fitting);
}

Rec<Skills> SkillOfUse(const Rows<Skills>& pool, const RowGroups<Skills>& skills) {
  const auto& books = Player().GetPlayerSkillBookDataList();
  const auto drawable = RecordsWhere(pool, [](const Skills& row) { return row.Quality >= 2 && row.Quality <= 4; });
  const auto lacking = RecordsWhere(drawable, [&](const Skills& row) { return !books.contains(row.ID); });
  if (!lacking.empty()) return RandomOf(lacking);
  // Reached only when the player has a book for every drawable skill, so `books.at` finds each of
  // them. With 5 level rows, a book at level 4 still qualifies and one at 5 does not.
  return RandomOf(RecordsWhere(
      drawable, [&](const Skills& row) { return books.at(row.ID)->level < std::ssize(skills.at(row.ID)); }));
}

// The roll falls into consecutive stretches as wide as the weights. With weights 10, 30 and 60, a
// roll of 9 picks the first troop and 10 the second, since 10 - 10 is not yet below 0. An empty
// list gives none.
Rec<Creature> GetRandomByWeight(const Rows<Creature>& troops) {
  int sum = 0;
  for (const Rec<Creature>& troop : troops) sum += troop->Persent;
  int roll = RandomInt(0, sum);
  for (const Rec<Creature>& troop : troops) {
    roll -= troop->Persent;
    if (roll < 0) return troop;
  }
  return {};
}

// The column is a parameter so that one filter serves both quality and weight. Matches are picked
// evenly, whatever their weight.
Rec<Creature> LowTroopWith(const RowsById<Creature>& creatures, int Creature::* column, int value) {
  Rows<Creature> fitting;
  for (const auto& [id, row] : creatures) {
    if (id > 200 && id < 500 && *row.*column == value) fitting.push_back(row);
  }
  return RandomOf(fitting);
}

}  // namespace

std::string AllConfigController::GetRandomName() const {
  if (tables_->randomNames.empty()) throw MissingRow("RandName", "at all");
  const bool isBoy = RandomInt(0, 2) == 0;
  const Rec<RandName> first = RandomOf(tables_->randomNames);
  // Drawn separately from the first, so the two halves of a name can come from different rows, but
  // both use the columns of the same sex.
  const Rec<RandName> second = RandomOf(tables_->randomNames);
  return isBoy ? first->Boyname1 + second->Boyname2 : first->Girname1 + second->Girname2;
}

Rec<Skills> AllConfigController::GetSkillCardsDataByQuality(int type, bool notmaxskill) const {
  const Rows<Skills> pool = FirstLevelsOfPool(GetSkillIDList(), type);
  const Rec<Skills> skill = notmaxskill ? SkillOfUse(pool, GetSkillIDList()) : SkillOfQuality(pool, RollSkillQuality());
  // Gets here without a skill when the pool is empty or, with `notmaxskill`, when each drawable
  // skill is at its last level.
  return skill ? skill : New<Skills>();
}

Rec<Creature> AllConfigController::GetBuduiDataByQuality(int /*num*/, int type, int qutybuy) const {
  const Rows<Creature> pool = GetTroopsDataList(type);
  if (qutybuy <= 0) return GetRandomByWeight(pool);
  const auto ofQuality = [&](int quality) {
    return RecordsWhere(pool, [&](const Creature& troop) { return troop.Quality == quality; });
  };
  const Rows<Creature> wanted = ofQuality(qutybuy);
  // A quality missing from the pool is replaced by 3; if that is missing too, the result is none.
  // Weights count only among the troops left by the filter.
  return GetRandomByWeight(wanted.empty() ? ofQuality(3) : wanted);
}

Rec<Skills> AllConfigController::GetSkillCardsDataQualityProbability(int level, int /*num*/, int qutybuy) const {
  const int roll = RandomInt(0, 100);
  // A quality other than 0 overrides the roll. Otherwise up to 70 gives 2, 71 to 90 gives 3, and
  // above that 4. Unlike SkillOfQuality, there is no fallback to other qualities.
  const int quality = qutybuy != 0 ? qutybuy : roll <= 70 ? 2 : roll <= 90 ? 3 : 4;
  Rows<Skills> fitting;
  for (const auto& [id, levels] : GetSkillIDList()) {
    for (const Rec<Skills>& row : levels) {
      if (row->Level == level && row->Quality == quality) fitting.push_back(row);
    }
  }
  return RandomOf(fitting);
}

Rec<Creature> AllConfigController::GetBuduiDataByQuality(int qutybuy) const {
  return LowTroopWith(tables_->allBaseCreatureDataDict, &Creature::Quality, qutybuy);
}

// The weight serves here as an exact value to match, not as a chance.
Rec<Creature> AllConfigController::GetBuduiDataByPersent(int Persent) const {
  return LowTroopWith(tables_->allBaseCreatureDataDict, &Creature::Persent, Persent);
}

}  // namespace ember
