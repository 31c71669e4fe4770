#pragma once
#include "engine/assets/Asset.h"

namespace engine {

/// A sound, of which only the length is known. The file is WAV or Ogg Vorbis, or a text:
///
///   length: 2.5
class AudioClip : public Asset {
 public:
  explicit AudioClip(float seconds = 0) : samples_(static_cast<int64_t>(seconds * kStandardRate)) {}
  /// Another clip of the same sound.
  Ptr<AudioClip> clone() const { return make<AudioClip>(*this); }

  /// In seconds.
  float length() const noexcept { return static_cast<float>(static_cast<double>(samples_) / rate_); }
  /// Of one channel.
  int64_t samples() const noexcept { return samples_; }
  int samplesPerSecond() const noexcept { return rate_; }
  int channels() const noexcept { return channels_; }

 protected:
  void readBytes(const std::string& bytes) override;
  void readText(const TextNode& text) override;

 private:
  static constexpr int kStandardRate = 44100;
  void readWav(const std::string& bytes);
  void readOgg(const std::string& bytes);
  void set(int64_t samples, int64_t rate, int channels);

  int64_t samples_;
  int rate_ = kStandardRate;
  int channels_ = 2;
};

}  // namespace engine
