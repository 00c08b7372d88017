// Hundreds of tufts or trees from one line of a template. They are only seen: their places come from dice of their own,
// the same each time, and a level that shows no pictures makes none.
#pragma once

#include <vector>

#include "engine/base/random.h"
#include "engine/draw/drawable.h"

namespace ember {

// So many places, evenly along a path and at random across it.
struct Strewing {
  Dice OwnDice() const;
  // x and z.
  std::vector<Vec2> Places(Dice& dice) const;

  EMBER_FIELDS(along, width, count)

  std::vector<Vec2> along;
  float width = 0;
  int count = 0;
};

// What has a `shade` stands: it is sorted among the units, and only its shadow lies on the ground.
class Scatter : public Drawable {
 public:
  void OnStart() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Fields(auto& v) {
    Drawable::Fields(v);
    strewing_.Fields(v);
    EMBER_VISIT(v, sprite_, shade_, scale_, clump_);
  }

 private:
  struct Piece {
    Vec3 place;
    float scale;
  };
  void Stand(const Piece& piece);

  Strewing strewing_;
  Sprite sprite_ = nullptr, shade_ = nullptr;
  float scale_ = 1;
  int clump_ = 1;  // at most so many at each place
  std::vector<Piece> lying_;
};

}  // namespace ember
