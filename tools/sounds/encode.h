// The bytes of the two kinds of sound file.
#pragma once

#include <string>

#include "tools/sounds/signal.h"

namespace ember {

// 16 bits, stereo. Effects are stored so: they load twenty times faster than compressed ones.
std::string EncodeWav(const Signal& signal);

// Ogg Vorbis; with a `loopLength` above 0 it carries the tags LOOPSTART and LOOPLENGTH, in samples.
std::string EncodeOgg(const Signal& signal, size_t loopStart, size_t loopLength);

}  // namespace ember
