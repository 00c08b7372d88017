/*
 * Splits a scenario's text into numbered lines of pieces, cutting each line from the front until
 * it is empty or a remark begins, and compares texts with patterns.
 */
#include "tests/play/script.h"

#include "engine/base/text.h"

namespace ember {
namespace {

// Takes it off the front.
std::string TakePiece(std::string_view& rest) {
  std::string piece;
  bool inQuotes = false;
  size_t i = 0;
  for (; i < rest.size() && (inQuotes || (rest[i] != ' ' && rest[i] != '\t')); ++i) {
    if (rest[i] == '\\' && i + 1 < rest.size()) {
      piece += rest[++i] == 'n' ? '\n' : rest[i];
      continue;
    }
    inQuotes ^= rest[i] == '"';
    piece += rest[i];
  }
  // Trimmed so that the caller finds the next piece, or the # of a remark, at the very front. A #
  // within a piece stays in it.
  rest = Trim(rest.substr(i));
  return piece;
}

}  // namespace

std::vector<ScenarioLine> ParseScenario(std::string_view text) {
  std::vector<ScenarioLine> lines;
  int number = 0;
  for (const std::string& written : Split(text, '\n')) {
    ScenarioLine line{++number, std::string(Trim(written)), {}};
    // A view into line.written, so the line may be moved only after the loop.
    std::string_view rest = line.written;
    while (!rest.empty() && !rest.starts_with('#')) line.pieces.push_back(TakePiece(rest));
    if (!line.pieces.empty()) lines.push_back(std::move(line));
  }
  return lines;
}

bool IsQuoted(std::string_view piece) { return piece.size() >= 2 && piece.starts_with('"') && piece.ends_with('"'); }

std::string Unquoted(std::string_view piece) {
  return std::string(IsQuoted(piece) ? piece.substr(1, piece.size() - 2) : piece);
}

bool MatchesPattern(std::string_view text, std::string_view pattern) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, star))) return false;
  // Tries each length for the star, the empty one and the whole rest included: for "abc" and
  // "a*c", "bc" fails against "c", then "c" matches.
  for (size_t from = star; from <= text.size(); ++from) {
    if (MatchesPattern(text.substr(from), pattern.substr(star + 1))) return true;
  }
  return false;
}

}  // namespace ember
