// What rig and figure texts share: rows of words, "#" remarks, and the error that names the line.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace ember {

// Its text is one line: "file:line: reason".
struct FigureTextError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct WordRow {
  std::vector<std::string> words;  // never empty
  bool indented = false;
  std::string where;  // "file:line"

  [[noreturn]] void Refuse(std::string_view reason) const;
  // These refuse the row when the word is missing or is not what was asked for.
  const std::string& Word(size_t index) const;
  float Number(size_t index) const;
  std::vector<float> Numbers(size_t index, size_t most) const;  // "12,0,-3"

  bool Has(std::string_view word, size_t from) const;
};

std::vector<WordRow> ReadWordRows(std::string_view text, std::string_view fileName);

}  // namespace ember
