/*
 * Mixes pixels first across and then down: Stretch brings a row of the source to the target width,
 * and Row mixes two such rows. Begin works out the neighbours of each column once and must run
 * before Row. The source is not copied, so its pixels must stay in place until the last row is
 * made.
 */
#include "engine/draw/scaled_rows.h"

#include <algorithm>
#include <utility>

#include "engine/draw/four_pixels.h"

namespace ember {
namespace {

// The texels on both sides of a pixel's middle.
struct Neighbours {
  // With 4 texels on 8 pixels, the middle of pixel 1 is at 192, less half a texel 64: texel 0 with
  // 64/256 of texel 1. At the rim the clamp leaves a share of 0, so `after` never passes the last
  // texel.
  Neighbours(int pixel, int pixels, int texels) {
    const auto middle = static_cast<int>((pixel + 0.5) * (256.0 * texels / pixels));
    const int in256ths = std::clamp(middle - 128, 0, (texels - 1) * 256);
    before = in256ths >> 8;
    share = in256ths & 255;
    after = before + (share > 0);
  }
  uint32_t before, after, share;
};

}  // namespace

void ScaledRows::Begin(const PixelRows& source, glm::ivec2 size, int left, int width) {
  source_ = source;
  height_ = size.y;
  width_ = width;
  // The loops write four pixels at a time, so a width of 5 needs room for 8.
  const size_t columns = (width_ + 3) / 4 * 4;
  for (auto* each : {&before_, &after_, &shares_, &row_, &stretched_[0].pixels, &stretched_[1].pixels}) {
    if (each->size() < columns) each->resize(columns);
  }
  for (size_t x = 0; x < columns; ++x) {
    const Neighbours texels(left + static_cast<int>(x), size.x, source.size.x);
    before_[x] = texels.before;
    after_[x] = texels.after;
    shares_[x] = texels.share;
  }
  // Rows stretched for an earlier source or width must not pass for rows of this one.
  for (Stretched& row : stretched_) row.sourceRow = -1;
}

std::span<const uint32_t> ScaledRows::Row(int y) {
  const Neighbours rows(y, height_, source_.size.y);
  // Two different rows adjoin, one even and one odd, so the second call cannot overwrite what the
  // first returned.
  const uint32_t *const upper = Stretch(rows.before), *const lower = Stretch(rows.after);
  if (upper == lower) return {upper, width_};
  const std::span row(row_.data(), width_);
  for (size_t x = 0; x < row.size(); x += 4)
    PutFour(&row[x], Between(FourAt(upper + x), FourAt(lower + x), Four{} + rows.share));
  return row;
}

const uint32_t* ScaledRows::Stretch(int sourceRow) {
  Stretched& stretched = stretched_[sourceRow % 2];
  const std::span row(stretched.pixels.data(), width_);
  if (std::exchange(stretched.sourceRow, sourceRow) == sourceRow) return row.data();
  const uint32_t *const texels = source_.Row(sourceRow), *const before = before_.data(), *const after = after_.data(),
                        *const shares = shares_.data();
  const auto gathered = [=](const uint32_t* at) {
    return Four{texels[at[0]], texels[at[1]], texels[at[2]], texels[at[3]]};
  };
  for (size_t x = 0; x < row.size(); x += 4)
    PutFour(&row[x], Between(gathered(before + x), gathered(after + x), FourAt(shares + x)));
  return row.data();
}

}  // namespace ember
