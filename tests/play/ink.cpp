/*
 * Records the quads that one shown thing draws and measures how much of a box they hide. ShareOf
 * lays a grid of sample points over the part of the box that the drawing's bounds touch, and a
 * point counts as hidden when one quad is solid enough there. The alphas of a page are kept
 * between calls, for all instances together, and are read again when the page's version changes.
 */
#include "tests/play/ink.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/base/immortal.h"

namespace ember {
namespace {

constexpr float kSolid = 0.6f;
constexpr float kSampleDistance = 4;
constexpr int kMostSamples = 32;  // along a side

struct PageAlphas {
  int version = -1;
  std::vector<uint8_t> values;
};
struct KeptAlphas : std::map<const Page*, PageAlphas> {};

// From the page's smallest level, which is fine enough and quickly read.
float AlphaAt(const Page& page, Vec2 pixel) {
  const int level = page.Levels() - 1;
  // At level 3, pixel (100, 40) becomes (12, 5). The clamp keeps a pixel on the far edge inside
  // the level.
  const glm::ivec2 size = page.Size() >> level, at = glm::clamp(glm::ivec2(pixel) >> level, glm::ivec2(0), size - 1);
  PageAlphas& alphas = Immortal<KeptAlphas>()[&page];
  // The exchange notes the new version while it compares the old one, so the pixels are read once
  // for each version.
  if (std::exchange(alphas.version, page.Version()) != page.Version()) {
    alphas.values.clear();
    for (const uint32_t color : page.LevelPixels(level)) alphas.values.push_back(color >> 24);
  }
  return alphas.values.at(at.y * size.x + at.x) / 255.f;
}

float AlphaAt(const Quad& quad, Vec2 point) {
  const glm::mat2 sides(quad.corners[1] - quad.corners[0], quad.corners[3] - quad.corners[0]);
  // A quad without area has no inverse, so it must be sorted out before the next step.
  if (quad.blend != Blend::Normal || !quad.clip.Contains(point) || glm::determinant(sides) == 0) return 0;
  // Expresses the point in shares of the quad's two sides, which also works when it is turned or
  // slanted. Shares outside 0 to 1 lie beside the quad.
  const Vec2 shares = glm::inverse(sides) * (point - quad.corners[0]);
  if (!Box{Vec2(0), Vec2(1)}.Contains(shares)) return 0;
  if (!quad.page || quad.opaque) return quad.color.a;
  // The source runs the other way in y: a share of 0 in y reads at source.max.y.
  return quad.color.a * AlphaAt(*quad.page, glm::mix(quad.source.min, quad.source.max, Vec2(shares.x, 1 - shares.y)));
}

}  // namespace

SolidInk::SolidInk(const Shown& shown) {
  paint_.software = false;
  paint_.SetClip(shown.clip);
  shown.drawable->Draw(paint_, shown.showing.plane, shown.showing.alpha);
  for (const Quad& quad : paint_.Quads()) bounds_ = bounds_.Joined(BoundsOf(quad.corners));
}

bool SolidInk::IsAt(Vec2 point) const {
  // Quads are judged one by one: two of alpha 0.5 on top of each other do not make a solid one.
  return std::ranges::any_of(paint_.Quads(), [&](const Quad& quad) { return AlphaAt(quad, point) >= kSolid; });
}

float SolidInk::ShareOf(const Box& box) const {
  const Box shared = box.Within(bounds_);
  if (shared.IsEmpty()) return 0;
  // One sample for every 4 units: 50 by 10 gives 12 by 2. A thin strip still gets one, and a side
  // never more than 32.
  const glm::ivec2 samples = glm::clamp(glm::ivec2(shared.Size() / kSampleDistance), 1, kMostSamples);
  float hidden = 0;
  for (int y = 0; y < samples.y; ++y) {
    for (int x = 0; x < samples.x; ++x)
      hidden += IsAt(shared.min + shared.Size() * (Vec2(x, y) + 0.5f) / Vec2(samples));
  }
  // If half the samples are hidden and the shared part covers 50 of the box's 200, the share is
  // 0.5 * 50 / 200 = 0.125.
  return hidden / (samples.x * samples.y) * shared.Area() / box.Area();
}

}  // namespace ember
