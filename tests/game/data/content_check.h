// For the tests of the game's own tables. A broken rule is one line with table, id and the rule as it is written, and
// the test goes on, so that one run shows every fault.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/list_tools.h"
#include "game/data/tables/table_set.h"
#include "game/data/text_forms.h"
#include "tests/game/support/tables.h"

// A text that does not parse, or a row that is missing on the way, breaks the rule too.
#define MUST(...) ::ember::CheckRule([&] { return static_cast<bool>(__VA_ARGS__); }, #__VA_ARGS__, __FILE__, __LINE__)

namespace ember {

class Content : public testing::Test {
 protected:
  Content() { LoadTables(); }
  const TableSet& all = Tables().All();
};

void CheckRule(const std::function<bool()>& holds, const char* rule, const char* file, int line);
// Faults found meanwhile are those of this row.
void InRow(std::string_view table, std::string_view id, const std::function<void()>& check);

template <class Key, class Row, class Check>
void ForRows(std::string_view table, const OrderedMap<Key, Rec<Row>>& rows, Check check) {
  for (const auto& [id, row] : rows) InRow(table, fmt::format("{}", id), [&] { check(*row); });
}

// Rows without an id go by their place, from 1.
template <class Row, class Check>
void ForRows(std::string_view table, const Rows<Row>& rows, Check check) {
  for (size_t i = 0; i < rows.size(); ++i) InRow(table, fmt::format("row {}", i + 1), [&] { check(*rows[i]); });
}

template <class Check>
void ForSkillLevels(Check check) {
  for (const auto& [id, levels] : Tables().GetSkillIDList()) ForRows(fmt::format("Skills {},", id), levels, check);
}

inline bool In(double value, double least, double most) { return value >= least && value <= most; }
inline bool OneOf(int value, std::initializer_list<int> values) { return std::ranges::count(values, value) > 0; }
inline bool OneOf(std::string_view text, std::string_view words) { return std::ranges::count(Words(words), text) > 0; }
template <class List, class Test>
bool Each(const List& list, Test test) {
  return std::ranges::all_of(list, test);
}

// These ids, in this order, and no others: each pair is a range.
template <class Value>
bool HasIds(const OrderedMap<int, Value>& rows, std::initializer_list<std::pair<int, int>> ranges) {
  auto row = rows.begin();
  for (const auto& [first, last] : ranges) {
    for (int id = first; id <= last; ++id) {
      if (row == rows.end() || (row++)->first != id) return false;
    }
  }
  return row == rows.end();
}

inline bool IsCreature(int id) { return static_cast<bool>(Tables().GetBaseCreatureDataByID(id)); }
inline bool IsSkill(int id) { return !Tables().GetSkillIDList(id).empty(); }
// Every entry parses, and names a level that its skill has.
bool IsSkillList(std::string_view text);
// A hero is born with it. A book of it would set his slot to the book's level, and so undo what he has paid for.
bool IsInnate(int skillId);
// A reward list that is not empty, and holds only what the record service grants, and no book of an innate skill.
bool IsGrantable(std::string_view rewards);
int AmountIn(std::string_view rewards, ItemId item);

inline bool IsOfNumber(char c) { return In(c, '0', '9') || c == '.'; }
// Those that are written in digits, without their signs.
std::vector<double> NumbersIn(std::string text);
// Whether the text shows no number but these.
bool ShowsOnly(const std::string& text, const std::vector<double>& numbers);

}  // namespace ember
