// The program's one random generator. The same seed gives the same draws in every build. Two draws in one expression
// have no fixed order in C++: give each a statement of its own.
#pragma once

#include <cstdint>

namespace ember {

// Without a seed every start draws differently.
void SeedRandom(uint64_t seed);
// From [least, bound); `least` when the bound is not above it.
int RandomInt(int least, int bound);
// From [least, most], both ends included.
float RandomFloat(float least, float most);

// A generator of its own, for what is only seen or heard: a picture must not use up the draws of the rules.
class Dice {
 public:
  explicit Dice(uint64_t seed) : state_(seed) {}
  int Int(int least, int bound);
  float Float(float least, float most);

 private:
  uint64_t Next();
  uint64_t state_;
};

// While it stands the program draws from this seed, and afterwards it goes on as before.
class SeededDraws {
 public:
  explicit SeededDraws(uint64_t seed);
  ~SeededDraws();
  SeededDraws(const SeededDraws&) = delete;
  SeededDraws& operator=(const SeededDraws&) = delete;

 private:
  const Dice before_;
};

}  // namespace ember
