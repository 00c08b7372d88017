// What `fx` does to a layer: volume, outline, shadow, glow, blur, grain. Beyond the canvas the last pixel repeats,
// so that a cut-off bust gets no false rim.
#include <algorithm>
#include <cmath>

#include "tools/pages/film.h"

namespace ember {
namespace {

constexpr uint32_t kLight = 0xfff0cd, kDark = 0x260e1a;
// A blur of radius r has this many r as its standard deviation, and ends after kBlurReach r.
constexpr float kBlurSpread = .55f, kBlurReach = 3 * kBlurSpread;

// Channel 0 is the lowest byte, so 0xrrggbb is read as blue, green, red, the order of the film's
// planes.
float Channel(uint32_t colour, int c) { return static_cast<float>(colour >> (8 * c) & 255) / 255; }

// The result has rows of length height. Working in bands of 16 source rows keeps the reads within
// few stretches of memory at a time, where whole columns would jump through the entire plane.
Samples Transposed(const Samples& plane, int width, int height) {
  constexpr int kBand = 16;
  Samples turned(plane.size());
  for (int band = 0; band < height; band += kBand) {
    for (int x = 0; x < width; ++x) {
      for (int y = band; y < std::min(band + kBand, height); ++y) turned[x * height + y] = plane[y * width + x];
    }
  }
  return turned;
}

// The running mean of each column over `reach` rows to either side; the outermost rows count in part.
Samples ColumnMeans(const Samples& plane, int width, int height, float reach) {
  // A reach of 1.5 takes 1 whole row to either side, half of the next ones, and a weight of 1 / 4:
  // three full rows and two halves.
  const int whole = static_cast<int>(reach);
  const float part = reach - static_cast<float>(whole), weight = 1 / (2 * reach + 1);
  // Rows beyond the plane are its first or last row again, which keeps the edges from fading.
  const auto row = [&](int y) { return &plane[static_cast<size_t>(std::clamp(y, 0, height - 1)) * width]; };
  Samples sums(width), means(plane.size());
  for (int y = -whole; y <= whole; ++y) {
    std::transform(sums.begin(), sums.end(), row(y), sums.begin(), std::plus());
  }
  for (int y = 0; y < height; ++y) {
    const float *before = row(y - whole - 1), *first = row(y - whole), *after = row(y + whole + 1);
    float* mean = &means[static_cast<size_t>(y) * width];
    for (int x = 0; x < width; ++x) {
      mean[x] = (sums[x] + part * (before[x] + after[x])) * weight;
      // Moves the window down one row for the next round, so the mean has to be taken before this.
      // Clamped rows are added and dropped alike, which keeps the sum right at the edges.
      sums[x] += after[x] - first[x];
    }
  }
  return means;
}

// Three running means along each axis come close to a bell curve, at a cost that does not grow with the radius.
Samples Blurred(Samples plane, PixelBox box, float radius) {
  // Three means of reach h have the variance ((2h + 1)² - 1) / 4; solved for h, that is this line.
  // A radius of 10 has a deviation of 5.5 and so a reach of about 5.02. A radius of 0 gives reach
  // 0 and leaves the plane unchanged.
  const float reach = std::max(0.f, std::hypot(radius * kBlurSpread, .5f) - .5f);
  int width = box.width, height = box.height;
  // Each round blurs the columns and turns the plane, so the second round blurs the former rows
  // and turns it back. Width and height must be swapped with it.
  for (int axis = 0; axis < 2; ++axis, std::swap(width, height)) {
    for (int pass = 0; pass < 3; ++pass) plane = ColumnMeans(plane, width, height, reach);
    plane = Transposed(plane, width, height);
  }
  return plane;
}

// Shifts by whole pixels, to the right and down for positive values; the strip that opens is
// filled with the nearest edge pixel.
Samples Moved(const Samples& plane, PixelBox box, float byX, float byY) {
  const int dx = static_cast<int>(std::lround(byX)), dy = static_cast<int>(std::lround(byY));
  Samples moved(plane.size());
  for (int y = 0, i = 0; y < box.height; ++y) {
    const int row = std::clamp(y - dy, 0, box.height - 1) * box.width;
    for (int x = 0; x < box.width; ++x) moved[i++] = plane[row + std::clamp(x - dx, 0, box.width - 1)];
  }
  return moved;
}

// Adds colour only where the film is still clear: an alpha of .5 over full cover gains .5. The
// planes hold colour already multiplied by alpha, hence the plain sum. Alpha is the last plane to
// change, since the colours before it need the old value.
void LayUnder(Film& film, const Samples& cover, float strength, uint32_t colour) {
  const Samples& alpha = film.planes[Film::kAlpha];
  for (int c = 0; c < 4; ++c) {
    const float value = c == Film::kAlpha ? 1 : Channel(colour, c);
    Samples& plane = film.planes[c];
    for (size_t i = 0; i < plane.size(); ++i) {
      plane[i] += value * std::clamp(cover[i] * strength, 0.f, 1.f) * (1 - alpha[i]);
    }
  }
}

// Light comes from above and slightly left: where the blurred shape rises towards the lower right, it is lit.
void Relief(Film& film, float radius, float lit, float shaded) {
  const Samples& alpha = film.planes[Film::kAlpha];
  const Samples soft = Blurred(alpha, film.box, radius);
  // Moving the plane up and left brings the value from the lower right to each pixel, and the next
  // line does the opposite. With a radius below 1 pixel both shifts round to 0 and there is no
  // relief.
  const Samples below = Moved(soft, film.box, -radius / 4, -radius / 2);
  const Samples above = Moved(soft, film.box, radius / 4, radius / 2);
  for (int c = 0; c < 3; ++c) {
    const float light = Channel(kLight, c), dark = Channel(kDark, c);
    Samples& plane = film.planes[c];
    for (size_t i = 0; i < plane.size(); ++i) {
      // On the upper left rim the shape lies to the lower right, so the slope is positive. With .9
      // below and .4 above it is .8, and lit = .5 moves the colour .4 of the way to the light.
      // Multiplying the target by alpha keeps soft edges soft.
      const float slope = std::clamp(1.6f * (below[i] - above[i]), -1.f, 1.f);
      const float share = slope > 0 ? slope * lit : -slope * shaded;
      plane[i] += ((slope > 0 ? light : dark) * alpha[i] - plane[i]) * share;
    }
  }
}

// Stamps a disc on every pixel of the shape's edge; the pixel's own alpha says how far the true edge lies beyond it.
Samples Grown(const Samples& alpha, PixelBox box, float radius) {
  constexpr float kInside = .3f;
  // Cover ends at the radius plus the pixel's own alpha, at most 1 more, so this reach holds the
  // whole disc.
  const int reach = static_cast<int>(radius) + 1, side = 2 * reach + 1, width = box.width, height = box.height;
  Samples disc;
  for (int y = -reach; y <= reach; ++y) {
    for (int x = -reach; x <= reach; ++x) disc.push_back(radius - static_cast<float>(std::hypot(x, y)));
  }
  const auto inside = [&](int x, int y) {
    // The clamp makes a neighbour beyond the canvas equal to the border pixel, so a shape that is
    // cut off there gets no edge along the cut.
    return alpha[std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1)] >= kInside;
  };
  Samples cover(alpha.size());
  const auto stamp = [&](int atX, int atY) {
    const float own = alpha[atY * width + atX];
    for (int y = std::max(0, atY - reach); y <= std::min(height - 1, atY + reach); ++y) {
      for (int x = std::max(0, atX - reach); x <= std::min(width - 1, atX + reach); ++x) {
        float& value = cover[y * width + x];
        // With radius 3 and an alpha of .5, a pixel 3 away gets .5, one 4 away nothing. Nearer
        // ones may exceed 1, which LayUnder clamps.
        value = std::max(value, own + disc[(y - atY + reach) * side + x - atX + reach]);
      }
    }
  };
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      if (!inside(x, y)) continue;
      cover[y * width + x] = 1;
      // Pixels with all four neighbours inside are covered already, and stamping them too would
      // only cost time.
      if (!inside(x - 1, y) || !inside(x + 1, y) || !inside(x, y - 1) || !inside(x, y + 1)) stamp(x, y);
    }
  }
  return cover;
}

// Smooth noise from -1 to 1 that repeats after `across` and `down` cells.
float Noise(float x, float y, int across, int down) {
  // A hash of the wrapped cell, so column across equals column 0 and the pattern closes. Adding
  // across gives layers of different fineness different values. Both counts must be at least 1,
  // and x and y not negative.
  const auto corner = [&](int column, int row) {
    uint32_t n = static_cast<uint32_t>(column % across) * 374761393u + static_cast<uint32_t>(row % down) * 668265263u +
                 static_cast<uint32_t>(across);
    n = (n ^ n >> 13) * 1274126177u;
    return static_cast<float>((n ^ n >> 16) & 0xffff) / 0x7fff - 1;
  };
  // The weight t²(3 - 2t) is level at both ends, so no crease shows between cells; t = .25 gives
  // about .16.
  const auto mix = [](float a, float b, float t) { return a + (b - a) * t * t * (3 - 2 * t); };
  const int column = static_cast<int>(x), row = static_cast<int>(y);
  const float right = x - static_cast<float>(column), lower = y - static_cast<float>(row);
  return mix(mix(corner(column, row), corner(column + 1, row), right),
             mix(corner(column, row + 1), corner(column + 1, row + 1), right), lower);
}

void Grain(Film& film, float strength, int across, int down, const Easel& easel) {
  const PixelBox box = film.box;
  for (int y = box.y, i = 0; y < box.y + box.height; ++y) {
    for (int x = box.x; x < box.x + box.width; ++x, ++i) {
      // Measured on the canvas and not on the film, so the grain stays in place however the film
      // is cut, and the canvas edges match when tiled.
      const float u = static_cast<float>(x * across) / static_cast<float>(easel.width);
      const float v = static_cast<float>(y * down) / static_cast<float>(easel.height);
      // The two layers together stay within about .8 either way: a strength of .25 changes the
      // colour by up to a fifth.
      const float noise = .5f * Noise(u, v, across, down) + .3f * Noise(2 * u, 2 * v, 2 * across, 2 * down);
      for (int c = 0; c < 3; ++c) film.planes[c][i] *= 1 + strength * noise;
    }
  }
}

// Weighs the channels by how bright they look and darkens the result to three quarters: opaque
// white becomes .75. Alpha stays.
void Grey(Film& film) {
  auto& [blue, green, red, alpha] = film.planes;
  for (size_t i = 0; i < alpha.size(); ++i) {
    blue[i] = green[i] = red[i] = .75f * (.114f * blue[i] + .587f * green[i] + .299f * red[i]);
  }
}

}  // namespace

// Kinds that spread paint widen the film first, since the later steps write only inside its box.
// The alpha reference names the plane itself and so sees the widened samples. The numbers are read
// without a check, so the treatment must bring as many as its kind uses, four for a shadow.
void Treat(Film& film, const Treatment& treatment, const Easel& easel) {
  if (film.Empty()) return;
  const std::vector<float>& n = treatment.numbers;
  const Samples& alpha = film.planes[Film::kAlpha];
  const float unit = easel.unit;
  switch (treatment.kind) {
    case Treatment::Kind::Relief:
      Widen(film, n[0] * unit * kBlurReach, easel);
      return Relief(film, n[0] * unit, n[1], n[2]);
    case Treatment::Kind::Grow:
      // Even with radius 0, Grown would cover the half-clear pixels of the rim and LayUnder would
      // fill them with colour.
      if (n[0] == 0) return;
      Widen(film, n[0] * easel.outlineUnit, easel);
      return LayUnder(film, Grown(alpha, film.box, n[0] * easel.outlineUnit), 1, treatment.colour);
    case Treatment::Kind::Shadow:
      // The larger offset is added on every side: offsets 2 and 6 with radius 4 widen by 6 + 4 *
      // 1.65 = 12.6 units.
      Widen(film, (std::max(std::abs(n[0]), std::abs(n[1])) + n[2] * kBlurReach) * unit, easel);
      return LayUnder(film, Moved(Blurred(alpha, film.box, n[2] * unit), film.box, n[0] * unit, n[1] * unit), n[3],
                      treatment.colour);
    case Treatment::Kind::Glow:
      // A blurred shape is only half as strong at its edge, where the glow begins to show.
      Widen(film, n[0] * unit * kBlurReach, easel);
      return LayUnder(film, Blurred(alpha, film.box, n[0] * unit), 1.6f * n[1], treatment.colour);
    case Treatment::Kind::Blur:
      Widen(film, n[0] * unit * kBlurReach, easel);
      // Alpha is blurred like the colours, which keeps them in proportion, so clear pixels bleed
      // no colour into the shape.
      for (Samples& plane : film.planes) plane = Blurred(std::move(plane), film.box, n[0] * unit);
      return;
    case Treatment::Kind::Grain:
      return Grain(film, n[0], std::max(1, static_cast<int>(n[1])), std::max(1, static_cast<int>(n[2])), easel);
    case Treatment::Kind::Fade:
      for (Samples& plane : film.planes) {
        for (float& value : plane) value *= n[0];
      }
      return;
    case Treatment::Kind::Grey: return Grey(film);
    case Treatment::Kind::Clip:
    case Treatment::Kind::Erase: return;
  }
}

}  // namespace ember
