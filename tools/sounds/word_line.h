// The sound texts are lines of words; "//" begins a remark. Whatever cannot be read throws a TextFault.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ember {

struct TextFault {
  int line = 0;
  std::string reason;
};

// "78>90", or one number for both ends.
struct Sweep {
  double from = 0;
  double to = 0;
  double At(double share) const { return from + (to - from) * share; }
};

// A number that a text may set by "word value".
template <class T>
struct NumberSetting {
  std::string_view word;
  double T::* field;
  double low;
  double high;
};

// One line, read from left to right. The words that it hands out live as long as it does.
class WordLine {
 public:
  WordLine(std::string_view text, int line);

  int Line() const { return line_; }
  std::string Text() const;
  bool AtEnd() const { return next_ == words_.size(); }
  std::string_view Peek() const { return AtEnd() ? std::string_view() : words_[next_]; }
  bool Skip(std::string_view word);
  std::string_view Next();
  // Letters, digits and "_" only: names become file names.
  std::string NextName();
  double NextNumber(double low, double high) { return Number(Next(), low, high); }
  Sweep NextSweep(double low, double high);
  double Number(std::string_view word, double low, double high) const;
  void ExpectEnd() const;
  [[noreturn]] void Fail(std::string reason) const { throw TextFault{line_, std::move(reason)}; }

  template <class T, size_t N>
  void ReadSetting(const NumberSetting<T> (&settings)[N], T& target) {
    for (const NumberSetting<T>& setting : settings) {
      if (!Skip(setting.word)) continue;
      target.*setting.field = NextNumber(setting.low, setting.high);
      return;
    }
    ExpectEnd();
  }

 private:
  std::vector<std::string> words_;
  size_t next_ = 0;
  int line_;
};

// Empty lines are left out.
std::vector<WordLine> ReadWordLines(std::string_view text);

bool IsName(std::string_view word);

}  // namespace ember
