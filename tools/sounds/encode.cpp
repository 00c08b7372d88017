/*
 * Turns a signal into the bytes of a WAV or an Ogg Vorbis file, in memory. WAV is a header written
 * by hand and then the samples. Ogg goes through a writer that holds the encoder's state for one
 * file: tags must be set before encoding, because the headers that go out first carry them, and
 * finished pages gather in one string.
 */
#include "tools/sounds/encode.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cstdint>
#include <span>

namespace ember {
namespace {

constexpr float kVorbisQuality = 0.4f;

// Lowest byte first, as WAV wants it: 0x1234 in a width of 2 gives 34 12. Bytes above the width
// are dropped.
void AppendNumber(std::string& bytes, size_t value, int width) {
  for (int i = 0; i < width; ++i) bytes += static_cast<char>(value >> (8 * i));
}

void AppendSample(std::string& bytes, float value) {
  // Without the clamp a sample beyond full scale would wrap to the opposite sign. The cast keeps
  // the two's complement of negative values: -0.5 becomes -16384, stored as 00 C0.
  AppendNumber(bytes, static_cast<uint16_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)), 2);
}

class OggWriter {
 public:
  OggWriter() {
    vorbis_info_init(&info_);
    vorbis_encode_init_vbr(&info_, 2, kSampleRate, kVorbisQuality);
    vorbis_comment_init(&comment_);
    vorbis_analysis_init(&encoder_, &info_);
    vorbis_block_init(&encoder_, &block_);
    ogg_stream_init(&stream_, 1);
  }
  // The encoder's structures point to one another, so a copy would point into the original.
  OggWriter(const OggWriter&) = delete;
  // Taken down in the reverse order of setting up, since the later structures use the earlier
  // ones.
  ~OggWriter() {
    ogg_stream_clear(&stream_);
    vorbis_block_clear(&block_);
    vorbis_dsp_clear(&encoder_);
    vorbis_comment_clear(&comment_);
    vorbis_info_clear(&info_);
  }

  void Tag(const char* name, size_t value) { vorbis_comment_add_tag(&comment_, name, std::to_string(value).c_str()); }

  std::string Encode(std::span<const StereoSample> rest) {
    ogg_packet headers[3];
    vorbis_analysis_headerout(&encoder_, &comment_, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers) ogg_stream_packetin(&stream_, &header);
    // Flushing forces out a page that is not full: Vorbis wants the sound to begin on a new page
    // after the headers.
    TakePages(ogg_stream_flush);
    while (!rest.empty()) {
      const size_t count = std::min<size_t>(rest.size(), 4096);
      Write(rest.first(count));
      rest = rest.subspan(count);
    }
    Write({});  // No samples mark the end.
    return std::move(bytes_);
  }

 private:
  void Write(std::span<const StereoSample> samples) {
    float** channels = vorbis_analysis_buffer(&encoder_, static_cast<int>(samples.size()));
    std::ranges::transform(samples, channels[0], &StereoSample::left);
    std::ranges::transform(samples, channels[1], &StereoSample::right);
    vorbis_analysis_wrote(&encoder_, static_cast<int>(samples.size()));
    while (vorbis_analysis_blockout(&encoder_, &block_) == 1) {
      ogg_packet packet;
      vorbis_analysis(&block_, &packet);
      ogg_stream_packetin(&stream_, &packet);
      // Gives a page when enough has gathered, or at the end of the stream. That is why Encode
      // finishes with an empty Write; without it the last samples would stay in the encoder.
      TakePages(ogg_stream_pageout);
    }
  }

  void TakePages(int (*next)(ogg_stream_state*, ogg_page*)) {
    for (ogg_page page; next(&stream_, &page) != 0;) {
      // The page points into memory of the stream, so it is copied before the next call.
      bytes_.append(page.header, page.header + page.header_len);
      bytes_.append(page.body, page.body + page.body_len);
    }
  }

  vorbis_info info_;
  vorbis_comment comment_;
  vorbis_dsp_state encoder_;
  vorbis_block block_;
  ogg_stream_state stream_;
  std::string bytes_;
};

}  // namespace

std::string EncodeWav(const Signal& signal) {
  constexpr size_t kBytesPerSample = 4;
  const size_t size = signal.size() * kBytesPerSample;
  std::string bytes = "RIFF";
  // The size counts what follows its own field: 1000 stereo samples are 4000 bytes, this says
  // 4036, and the file has 4044.
  AppendNumber(bytes, 36 + size, 4);
  bytes += "WAVEfmt ";
  AppendNumber(bytes, 16, 4);  // Size of the description that follows.
  AppendNumber(bytes, 1, 2);   // Plain samples.
  AppendNumber(bytes, 2, 2);   // Channels.
  AppendNumber(bytes, kSampleRate, 4);
  AppendNumber(bytes, kSampleRate * kBytesPerSample, 4);
  AppendNumber(bytes, kBytesPerSample, 2);
  AppendNumber(bytes, 16, 2);  // Bits.
  bytes += "data";
  AppendNumber(bytes, size, 4);
  for (const StereoSample& sample : signal) {
    AppendSample(bytes, sample.left);
    AppendSample(bytes, sample.right);
  }
  return bytes;
}

std::string EncodeOgg(const Signal& signal, size_t loopStart, size_t loopLength) {
  OggWriter writer;
  if (loopLength > 0) {
    writer.Tag("LOOPSTART", loopStart);
    writer.Tag("LOOPLENGTH", loopLength);
  }
  return writer.Encode(signal);
}

}  // namespace ember
