/*
 * Scales the samples of a WAV file in place with a straight ramp, then writes the file back.
 * FadeAtEndSec only works out the range of seconds; FadeAtSec turns it into byte positions and
 * goes through them sample by sample.
 */
#include "view/audio/wav/WavFadeHelper.h"

#include <algorithm>
#include <cmath>

namespace brelm {

namespace {

/// Samples of one byte have no sign: their silence is the middle.
void scaleByte(char& sample, double gain) {
  // At gain 0.5 the byte 228 becomes 128 + 50 = 178.
  constexpr int kSilence = 128;
  sample = static_cast<char>(static_cast<int>(kSilence + gain * (static_cast<uint8_t>(sample) - kSilence)));
}

void scaleWord(char& low, char& high, double gain) {
  const auto sample = static_cast<int16_t>(static_cast<uint8_t>(high) << 8 | static_cast<uint8_t>(low));
  const auto scaled = static_cast<int>(std::nearbyint(gain * sample));
  low = static_cast<char>(scaled);
  high = static_cast<char>(scaled >> 8);
}

}  // namespace

bool WavFadeHelper::FadeAtEndSec(FadeMode mode, int64_t seconds) {
  const int64_t end = m_wavFile.PlayTime();
  return FadeAtSec(mode, end - std::clamp<int64_t>(seconds, 0, end), end);
}

bool WavFadeHelper::FadeAtSec(FadeMode mode, int64_t startSecond, int64_t endSecond) {
  const WavFormat& format = m_wavFile.GetWavFormat();
  std::string& samples = m_wavFile.AudioDataBytes();
  const int width = format.BitsPerSample / 8;
  const int64_t bytesInASecond = int64_t{width} * format.Channels * format.SampleRate;
  const auto byteOf = [&](int64_t second) {
    // Clamped before it is multiplied, so a huge second cannot overflow. For 2.5 seconds of data
    // the bound is 3.
    return std::clamp<int64_t>(second, 0, std::ssize(samples) / bytesInASecond + 1) * bytesInASecond;
  };
  // Ending one byte before the size keeps the second byte of a word inside the buffer.
  const int64_t start = byteOf(startSecond), end = std::min(byteOf(endSecond), std::ssize(samples) - 1);

  for (int64_t place = start; place < end; place += width) {
    // With start 0 and end 1000, place 250 gets 0.75 when fading out and 0.25 when fading in.
    const double gain =
        static_cast<double>(mode == FadeMode::FadeOut ? end - place : place - start) / static_cast<double>(end - start);
    if (width == 1) scaleByte(samples[place], gain);
    if (width == 2) scaleWord(samples[place], samples[place + 1], gain);
  }
  m_wavFile.WriteWavFile(samples);
  return true;
}

}  // namespace brelm
