/*
 * Cuts a text into rows of words and reads words as numbers. ReadWordRows drops rows that blank
 * lines or remarks leave empty, so other code may take the first and last word for granted. Number
 * goes through Numbers, and Numbers through Word; their failures end in Refuse, which throws with
 * the place stored in the row.
 */
#include "engine/draw/figure/model/words.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/text.h"

namespace ember {

void WordRow::Refuse(std::string_view reason) const { throw FigureTextError(fmt::format("{}: {}", where, reason)); }

const std::string& WordRow::Word(size_t index) const {
  if (index >= words.size()) Refuse(fmt::format("a word is missing after \"{}\"", words.back()));
  return words[index];
}

float WordRow::Number(size_t index) const { return Numbers(index, 1).front(); }

std::vector<float> WordRow::Numbers(size_t index, size_t most) const {
  const std::string& word = Word(index);
  const char* const end = word.data() + word.size();
  std::vector<float> numbers;
  // Returns only when a number ends exactly where the word does. "12,", "12x" and, with `most` at
  // 3, a fourth number all leave the loop and are refused.
  for (const char* next = word.data(); numbers.size() < most;) {
    const auto [stop, error] = std::from_chars(next, end, numbers.emplace_back());
    if (error != std::errc() || !std::isfinite(numbers.back())) break;
    if (stop == end) return numbers;
    if (*stop != ',') break;
    next = stop + 1;
  }
  Refuse(most == 1 ? fmt::format("\"{}\" is no number", word)
                   : fmt::format("\"{}\" is no list of up to {} numbers", word, most));
}

bool WordRow::Has(std::string_view word, size_t from) const {
  return from < words.size() && std::find(words.begin() + static_cast<long>(from), words.end(), word) != words.end();
}

std::vector<WordRow> ReadWordRows(std::string_view text, std::string_view fileName) {
  std::vector<WordRow> rows;
  int number = 0;
  for (const std::string& line : Split(text, '\n')) {
    ++number;
    WordRow row{Words(line.substr(0, line.find('#')))};
    if (row.words.empty()) continue;
    row.indented = line[0] == ' ' || line[0] == '\t';
    row.where = fmt::format("{}:{}", fileName, number);
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace ember
