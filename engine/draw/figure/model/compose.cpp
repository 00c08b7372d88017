// Each pixel of a piece's turned box looks up its place in the piece, between four texels. Sums are premultiplied.
#include "engine/draw/figure/model/compose.h"

#include <algorithm>
#include <climits>
#include <glm/common.hpp>

namespace ember {
namespace {

// Four channels in the 16-bit lanes of one number, so that one multiplication weighs them all.
using Lanes = uint64_t;
constexpr Lanes kLowBytes = 0x00ff00ff00ff00ff;
constexpr int kAlphaShift = 48;

// A lane holds at most 255, and 255 * 256 = 65280 still fits in 16 bits, so no lane spills into
// the next as long as the weight stays within 256.
Lanes Weighed(Lanes colour, unsigned of256) { return (colour * of256 >> 8) & kLowBytes; }
Lanes Between(Lanes a, Lanes b, unsigned of256) { return ((a * (256 - of256) + b * of256) >> 8) & kLowBytes; }

Lanes Texel(const PiecePixels& picture, int x, int y) {
  if (x < 0 || y < 0 || x >= picture.size.x || y >= picture.size.y) return 0;
  const Lanes pixel = picture.first[y * picture.stride + x], alpha = pixel >> 24;
  // Blue stays in the lowest lane and red in the second; green moves up to the third, below alpha.
  const Lanes colour = (pixel & 0xff00ff) | (pixel & 0xff00) << 24;
  // One more than alpha, so that 255 weighs 256 and leaves a solid colour as it is.
  return Weighed(colour, static_cast<unsigned>(alpha) + 1) | alpha << kAlphaShift;
}

uint32_t Straight(Lanes colour) {
  const auto alpha = static_cast<uint32_t>(colour >> kAlphaShift);
  if (alpha == 0) return 0;
  // Alpha 128 gives a gain of 510, which turns a premultiplied 64 into 127.
  const uint32_t gain = 255 * 256 / alpha;
  const auto channel = [&](int shift) { return std::min<uint32_t>(255, (colour >> shift & 0xff) * gain >> 8); };
  return alpha << 24 | channel(16) << 16 | channel(32) << 8 | channel(0);
}

struct Stamp {
  const PiecePixels* picture;
  Affine place;  // from its pixels to those of the pose
  unsigned opacity;
  glm::ivec2 low{INT_MAX}, high{INT_MIN};
};

void Press(const Stamp& stamp, const ComposedPose& frame, std::vector<Lanes>& sums) {
  const Affine back = stamp.place.Inverse();
  const PiecePixels& picture = *stamp.picture;
  // One more than the size, since the last texel still fades out for half a texel beyond the edge.
  const glm::vec2 limit(picture.size + 1);
  for (int y = stamp.low.y; y < stamp.high.y; ++y) {
    // One texel further than the middle of the upper left neighbour, so that truncation rounds down.
    glm::vec2 at = back * glm::vec2(stamp.low.x + 0.5f, y + 0.5f) + 0.5f;
    Lanes* sum = &sums[(y - frame.corner.y) * frame.size.x + stamp.low.x - frame.corner.x];
    for (int x = stamp.low.x; x < stamp.high.x; ++x, ++sum, at.x += back.x.x, at.y += back.x.y) {
      if (at.x < 0 || at.y < 0 || at.x >= limit.x || at.y >= limit.y) continue;
      // Eight bits of fraction serve as weights. The middle of texel 3 is at 3.5, so `at` is 4.0,
      // u is 4 with no fraction, and texel u - 1 counts alone.
      const int fineX = static_cast<int>(at.x * 256), fineY = static_cast<int>(at.y * 256);
      const int u = fineX >> 8, v = fineY >> 8;
      const Lanes upper = Between(Texel(picture, u - 1, v - 1), Texel(picture, u, v - 1), fineX & 255);
      const Lanes lower = Between(Texel(picture, u - 1, v), Texel(picture, u, v), fineX & 255);
      // Later pieces cover earlier ones. Beneath a solid texel the old sum weighs 256 - 255 = 1,
      // which rounds down to nothing.
      const Lanes top = Weighed(Between(upper, lower, fineY & 255), stamp.opacity);
      *sum = top + Weighed(*sum, 256 - static_cast<unsigned>(top >> kAlphaShift));
    }
  }
}

// The boxes of turned pieces, and the far ends of glows, leave wide margins that would cost memory and drawing.
ComposedPose Cropped(const ComposedPose& frame, const std::vector<Lanes>& sums) {
  // Alphas of 1 and 2 do not widen the box, but stay where they fall inside it.
  constexpr Lanes kFaintest = 3;
  glm::ivec2 low = frame.size, high(0);
  for (int y = 0, i = 0; y < frame.size.y; ++y) {
    for (int x = 0; x < frame.size.x; ++x) {
      if (sums[i++] >> kAlphaShift < kFaintest) continue;
      low = {std::min(low.x, x), std::min(low.y, y)};
      high = {std::max(high.x, x + 1), y + 1};
    }
  }
  // Nothing was visible, and high - low would be negative.
  if (high.y == 0) return {};
  ComposedPose cropped{.size = high - low, .corner = frame.corner + low};
  cropped.pixels.reserve(static_cast<size_t>(cropped.size.x) * cropped.size.y);
  for (int y = low.y; y < high.y; ++y) {
    for (int x = low.x; x < high.x; ++x) cropped.pixels.push_back(Straight(sums[y * frame.size.x + x]));
  }
  return cropped;
}

}  // namespace

// Measures first, then paints: the common box must be known before the sums can be laid out.
ComposedPose ComposePose(std::span<const PlacedPiece> pose, std::span<const PiecePixels> pictures, glm::vec2 scale) {
  std::vector<Stamp> stamps;
  glm::ivec2 low(INT_MAX), high(INT_MIN);
  for (const PlacedPiece& placed : pose) {
    const PiecePixels& picture = pictures[placed.piece];
    // Read from the right: from the picture to the drawing, to the pose, to pixels. The clamp
    // keeps the weight within the 256 that the lanes allow.
    Stamp stamp{&picture, Affine::Of({0, 0}, 0, scale) * placed.place * picture.place,
                static_cast<unsigned>(std::clamp(placed.alpha, 0.0f, 1.0f) * 256)};
    // A piece squeezed to a line has no inverse for Press to look up with.
    if (!picture.first || stamp.place.Determinant() == 0) continue;
    for (glm::ivec2 corner : {glm::ivec2(0, 0), {1, 0}, {0, 1}, {1, 1}}) {
      const glm::vec2 point = stamp.place * glm::vec2(corner * picture.size);
      stamp.low = glm::min(stamp.low, glm::ivec2(glm::floor(point)));
      stamp.high = glm::max(stamp.high, glm::ivec2(glm::ceil(point)));
    }
    low = glm::min(low, stamp.low);
    high = glm::max(high, stamp.high);
    stamps.push_back(stamp);
  }
  // The bounds are still at their extremes here, and their difference would overflow.
  if (stamps.empty()) return {};
  ComposedPose frame{.size = high - low, .corner = low};
  std::vector<Lanes> sums(static_cast<size_t>(frame.size.x) * frame.size.y);
  for (const Stamp& stamp : stamps) Press(stamp, frame, sums);
  return Cropped(frame, sums);
}

}  // namespace ember
