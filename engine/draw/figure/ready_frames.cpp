/*
 * Turns a request for a figure into a key of pose, size step and side, and looks for its picture
 * on a shelf. On a miss, Get shows a neighbouring frame, returns none, or composes the picture
 * from page pixels kept on a second shelf. Both shelves measure age by Clock::Frame and make room
 * before new work, not while storing. The ReadyFrame objects stay in a deque and return through a
 * spare list, so pointers to them stay valid while their content changes.
 */
#include "engine/draw/figure/ready_frames.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <map>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

constexpr float kFramesPerSecond = 15;
constexpr int kMostFramesPerLoop = 10;  // a long loop is a slow one
constexpr float kSizeStepsPerDoubling = 12;
constexpr int kComposedPerFrame = 2;
constexpr int kLargeFigure = 80'000;  // pixels; it counts as two
constexpr int kOnScreenFrames = 30;   // since its last ready frame: two clips at once are painted piece by piece
constexpr size_t kFrameBudget = 14'000'000, kSourceBudget = 3'000'000;  // pixels

// Keeps values under a budget of pixels, and never drops what this frame has used.
template <class Key, class Value>
class Shelf {
 public:
  explicit Shelf(size_t budget) : budget_(budget) {}

  // Finding counts as use, which protects the entry from MakeRoom for the rest of this frame.
  Value* Find(const Key& key) {
    const auto found = entries_.find(key);
    if (found == entries_.end()) return nullptr;
    found->second.usedAt = Clock::Frame();
    return &found->second.value;
  }

  // The keys on both sides of where this one would stand.
  std::vector<Key> Around(const Key& key) const {
    std::vector<Key> keys;
    const auto after = entries_.upper_bound(key);
    if (after != entries_.begin()) keys.push_back(std::prev(after)->first);
    if (after != entries_.end()) keys.push_back(after->first);
    return keys;
  }

  // The frame that last used one of the keys next to this one which belong to it; negative for none.
  int LastUseAround(const Key& key, const auto& belongs) const {
    // Walks outwards from the key until `belongs` fails on each side, so entries that belong
    // together must be neighbours in the key's order.
    int last = std::numeric_limits<int>::min();
    const auto after = entries_.upper_bound(key);
    for (auto at = after; at != entries_.end() && belongs(at->first); ++at) last = std::max(last, at->second.usedAt);
    // Steps down before testing, because `after` itself was covered by the loop above.
    for (auto at = after; at != entries_.begin() && belongs((--at)->first);) last = std::max(last, at->second.usedAt);
    return last;
  }

  // The key must not be on the shelf yet, as the pixels of a replaced entry would stay counted.
  // The reference holds until the entry is dropped, since map nodes do not move.
  Value& Put(const Key& key, Value value, size_t pixels) {
    pixels_ += pixels;
    return (entries_[key] = {std::move(value), pixels, Clock::Frame()}).value;
  }

  // A quarter at a time, so that the search is rare.
  void MakeRoom(const auto& drop) {
    if (pixels_ <= budget_) return;
    std::multimap<int, Key> byUse;
    for (const auto& [key, entry] : entries_) byUse.emplace(entry.usedAt, key);
    for (const auto& [usedAt, key] : byUse) {
      // With a budget of 14,000,000, dropping starts above it and ends at 10,500,000. Entries come
      // oldest first, so once one was used in this frame the rest were too, and the shelf may stay
      // over its budget.
      if (pixels_ <= budget_ / 4 * 3 || usedAt == Clock::Frame()) break;
      auto node = entries_.extract(key);
      pixels_ -= node.mapped().pixels;
      drop(node.mapped().value);
    }
  }

 private:
  struct Entry {
    Value value{};
    size_t pixels = 0;
    int usedAt = 0;
  };
  std::map<Key, Entry> entries_;
  size_t budget_, pixels_ = 0;
};

// Keys compare in the order of these members. Figure and sprites come first so that IsOnScreen
// finds a figure's entries side by side; the frame comes last so that NeighbourOf finds frames of
// one clip next to each other.
struct FrameKey {
  const FigureData* figure;
  const Sprite* sprites;  // of a dyed figure they are others
  const FigureClip* clip;
  int sizeStep;
  bool mirrored;
  int frame;
  auto operator<=>(const FrameKey&) const = default;
};

class ReadyFrames {
 public:
  const ReadyFrame* Get(const FigureData& figure, std::span<const Sprite> sprites, ClipMoment moment, float scale,
                        bool mayWait) {
    // A scale of 2 is step 12 and 2.1 is step 13, which is composed at about 2.12. The scale must
    // not be 0, which has no logarithm. The small addition keeps a time on a frame's edge from
    // falling into the frame before.
    const FrameKey key{&figure,     sprites.data(),
                       moment.clip, static_cast<int>(std::lround(std::log2(std::abs(scale)) * kSizeStepsPerDoubling)),
                       scale < 0,   static_cast<int>(moment.time / FrameSeconds(moment.clip) + 0.001f)};
    if (ReadyFrame** known = frames_.Find(key)) return *known;
    // The counts start anew at the first miss of each frame.
    if (std::exchange(countedAt_, Clock::Frame()) != Clock::Frame()) composed_ = newcomers_ = 0;
    // Without a neighbour the figure is composed even beyond the limit, unless it is a newcomer
    // that may wait.
    if (const ReadyFrame* neighbour = composed_ < kComposedPerFrame ? nullptr : NeighbourOf(key)) return neighbour;
    const bool isNewcomer = mayWait && !IsOnScreen(key);
    if (isNewcomer && newcomers_ >= kComposedPerFrame) return nullptr;
    ReadyFrame& frame = SpareFrame();
    frame.Replace([this, key, sprites] { return Compose(key, sprites); });
    const int pixels = frame.Size().x * frame.Size().y, count = pixels < kLargeFigure ? 1 : 2;
    composed_ += count;
    if (isNewcomer) newcomers_ += count;
    return frames_.Put(key, &frame, pixels);
  }

 private:
  // In any pose and size.
  bool IsOnScreen(const FrameKey& key) const {
    const auto isSameFigure = [&](const FrameKey& other) {
      return other.figure == key.figure && other.sprites == key.sprites;
    };
    return frames_.LastUseAround(key, isSameFigure) >= Clock::Frame() - kOnScreenFrames;
  }

  // Takes over the other key's frame, so that equality then means that all the rest agrees.
  const ReadyFrame* NeighbourOf(FrameKey key) {
    for (const FrameKey& other : frames_.Around(key)) {
      key.frame = other.frame;
      if (other == key) return *frames_.Find(other);
    }
    return nullptr;
  }

  ComposedPose Compose(const FrameKey& key, std::span<const Sprite> sprites) {
    const float scale = std::exp2(key.sizeStep / kSizeStepsPerDoubling);
    std::vector<PlacedPiece> pose;
    PoseFigure(*key.figure, {key.clip, key.frame * FrameSeconds(key.clip)}, {}, pose);
    // Must come before the loop, for `pictures` point into the shelved pixels until ComposePose is
    // done.
    sources_.MakeRoom([](const auto&) {});
    std::vector<PiecePixels> pictures(sprites.size());
    for (const PlacedPiece& placed : pose) {
      const Sprite sprite = sprites[placed.piece];
      if (sprite) pictures[placed.piece] = PixelsOf(*sprite, scale * key.figure->pieces[placed.piece].scale);
    }
    return ComposePose(pose, pictures, {key.mirrored ? -scale : scale, scale});
  }

  static float FrameSeconds(const FigureClip* clip) {
    if (!clip) return 1;
    // A loop of 1 second would have 15 frames and is held to 10 of 0.1 seconds; a clip of that
    // length that does not loop keeps its 15.
    const float frames = std::ceil(clip->length * kFramesPerSecond);
    return clip->length / (clip->loop ? std::min<float>(frames, kMostFramesPerLoop) : frames);
  }

  ReadyFrame& SpareFrame() {
    frames_.MakeRoom([this](ReadyFrame* frame) {
      // The empty pose frees the pixels and raises the version while the object waits for its next
      // use.
      frame->Replace([] { return ComposedPose(); });
      spare_.push_back(frame);
    });
    // A deque grows at its end without moving its elements, so earlier pointers stay good.
    if (spare_.empty()) return all_.emplace_back();
    ReadyFrame* const frame = spare_.back();
    spare_.pop_back();
    return *frame;
  }

  // From the smallest level of the page that has about a texel for each pixel.
  PiecePixels PixelsOf(const SpriteData& sprite, float scale) {
    const float density = sprite.source.Size().x / sprite.size.x;
    // At 4 texels a unit and scale 1 this gives level 2, where one texel stands for four. The 0.9
    // accepts a slightly coarse level: 3.7 texels a unit also give level 2 instead of 1.
    const int level = std::clamp(static_cast<int>(std::log2(density / (0.9f * scale))), 0, sprite.page->Levels() - 1);
    const std::pair key(sprite.page, level);
    const glm::ivec2 size = sprite.page->Size() >> level;
    std::vector<uint32_t>* pixels = sources_.Find(key);
    if (!pixels) pixels = &sources_.Put(key, sprite.page->LevelPixels(level), static_cast<size_t>(size.x) * size.y);
    const float shrink = static_cast<float>(1 << level);
    const glm::ivec2 low = glm::floor(sprite.source.min / shrink);
    const glm::ivec2 high = glm::min(glm::ivec2(glm::ceil(sprite.source.max / shrink)), size);
    // `low` was rounded down to a whole texel of the level, so the corner moves back by the same
    // amount and the drawing stays in place.
    const Vec2 corner = sprite.origin + (Vec2(low) * shrink - sprite.source.min) / density;
    return {pixels->data() + low.y * size.x + low.x, size.x, high - low, Affine::Of(corner, 0, Vec2(shrink / density))};
  }

  Shelf<FrameKey, ReadyFrame*> frames_{kFrameBudget};
  Shelf<std::pair<const Page*, int>, std::vector<uint32_t>> sources_{kSourceBudget};
  std::deque<ReadyFrame> all_;
  std::vector<ReadyFrame*> spare_;
  int composed_ = 0, newcomers_ = 0, countedAt_ = 0;
};

}  // namespace

void ReadyFrame::WriteLevel(int /*level*/, std::span<uint32_t> into) const {
  // Only the pixels are given away; size and corner stay in `pose_` for Size and Corner.
  const std::vector<uint32_t> pixels = pose_.pixels.empty() ? compose_().pixels : std::exchange(pose_.pixels, {});
  std::copy_n(pixels.begin(), std::min(pixels.size(), into.size()), into.begin());
}

void ReadyFrame::Replace(std::function<ComposedPose()> compose) {
  compose_ = std::move(compose);
  pose_ = compose_();
  ++version_;
}

const ReadyFrame* ReadyFrameOf(const FigureData& figure, std::span<const Sprite> sprites, ClipMoment moment,
                               float scale, bool mayWait) {
  return Immortal<ReadyFrames>().Get(figure, sprites, moment, scale, mayWait);
}

}  // namespace ember
