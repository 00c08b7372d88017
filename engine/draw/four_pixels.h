// Arithmetic on four pixels (0xAARRGGBB) at once, in the compiler's vectors, which every processor has in some form.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

namespace ember {

using Four = uint32_t __attribute__((vector_size(16)));
// Two channels of each pixel, in sixteen bits: blue and red, or green and alpha.
using Channels = uint16_t __attribute__((vector_size(16)));

inline Four FourAt(const uint32_t* first) {
  Four pixels;
  std::memcpy(&pixels, first, sizeof pixels);
  return pixels;
}
inline void PutFour(uint32_t* first, Four pixels) { std::memcpy(first, &pixels, sizeof pixels); }

inline Channels BlueRed(Four pixels) { return std::bit_cast<Channels>(pixels) & 255; }
inline Channels GreenAlpha(Four pixels) { return std::bit_cast<Channels>(pixels) >> 8; }
inline Four Joined(Channels blueRed, Channels greenAlpha) { return std::bit_cast<Four>(blueRed | greenAlpha << 8); }
inline Channels ForBothChannels(Four numbers) { return std::bit_cast<Channels>(numbers | numbers << 16); }

// Each pixel so many 256ths of its way.
inline Four Between(Four from, Four to, Four of256) {
  const Channels share = ForBothChannels(of256);
  // The difference may wrap around; the sum is in range again.
  const auto mixed = [&](Channels a, Channels b) { return ((a << 8) + (b - a) * share + 128) >> 8; };
  return Joined(mixed(BlueRed(from), BlueRed(to)), mixed(GreenAlpha(from), GreenAlpha(to)));
}

}  // namespace ember
