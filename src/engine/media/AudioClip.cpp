/*
 * Finds out how long a sound lasts without decoding it. readBytes chooses a reader by the first
 * four bytes; the readers for WAV and Ogg take sample count, rate and channels from the headers
 * and hand them to set, which checks them before it stores anything. A number that would reach
 * past the end of the bytes raises a FormatError.
 */
#include "engine/media/AudioClip.h"

#include "engine/base/Error.h"
#include "engine/base/TextNode.h"

namespace engine {
namespace {

/// A little-endian number of a file that may end too early.
int64_t numberAt(const std::string& bytes, size_t place, size_t size) {
  // The first comparison keeps the unsigned difference in the second from wrapping round.
  if (place > bytes.size() || bytes.size() - place < size) throw FormatError("the sound file is cut off");
  uint64_t number = 0;
  for (size_t i = size; i-- > 0;) number = number << 8 | static_cast<uint8_t>(bytes[place + i]);
  return static_cast<int64_t>(number);
}

}  // namespace

void AudioClip::readBytes(const std::string& bytes) {
  const bool isWav = bytes.starts_with("RIFF");
  if (!isWav && !bytes.starts_with("OggS")) return Asset::readBytes(bytes);
  isWav ? readWav(bytes) : readOgg(bytes);
  // Kept only after the reader has succeeded, since both readers throw on a bad file.
  file_ = std::make_shared<const std::string>(bytes);
}

void AudioClip::readText(const TextNode& text) {
  const float length = text.at("length").as<float>();
  // The negated test turns away NaN as well.
  if (!(length >= 0 && length < 1e6f)) text.fail("a clip has a length in seconds");
  set(static_cast<int64_t>(length * kStandardRate), kStandardRate, 2);
}

void AudioClip::readWav(const std::string& bytes) {
  int64_t rate = 0, channels = 0, frame = 0;
  // The chunks begin after 12 bytes of RIFF header. When no data chunk comes, numberAt ends the
  // walk by throwing at the end of the bytes.
  for (size_t chunk = 12;;) {
    const std::string name = chunk + 4 <= bytes.size() ? bytes.substr(chunk, 4) : "";
    const int64_t size = numberAt(bytes, chunk + 4, 4);
    if (name == "fmt ") {
      channels = numberAt(bytes, chunk + 10, 2);
      rate = numberAt(bytes, chunk + 12, 4);
      frame = numberAt(bytes, chunk + 20, 2);
    } else if (name == "data") {
      if (frame == 0) throw FormatError("the sound file does not say how it is stored");
      // A file that was written as a stream claims more than there is.
      const auto there = static_cast<int64_t>(bytes.size() - chunk - 8);
      // With 176400 bytes and 4 per frame this gives 44100 samples, one second at a rate of 44100.
      return set(std::min(size, there) / frame, rate, static_cast<int>(channels));
    }
    // Chunks begin at even places.
    chunk += 8 + static_cast<size_t>(size + size % 2);
  }
}

void AudioClip::readOgg(const std::string& bytes) {
  const size_t header = bytes.find("\x01vorbis");
  if (header == std::string::npos) throw FormatError("only Vorbis sound is known in Ogg files");
  // Each page says how many samples have been played at its end.
  const size_t lastPage = bytes.rfind("OggS");
  set(numberAt(bytes, lastPage + 6, 8), numberAt(bytes, header + 12, 4),
      static_cast<int>(numberAt(bytes, header + 11, 1)));
}

void AudioClip::set(int64_t samples, int64_t rate, int channels) {
  // length() divides by the rate, so it must be above 0. A 64-bit count with its top bit set
  // arrives here as a negative number.
  if (samples < 0 || rate <= 0 || rate > 1'000'000) throw FormatError("the sound file has no length");
  samples_ = samples;
  rate_ = static_cast<int>(rate);
  channels_ = channels;
}

}  // namespace engine
