#pragma once
#include <memory>

#include "engine/assets/Asset.h"

namespace engine {

/// A sound. The file is WAV or Ogg Vorbis, or a text that gives nothing but a length:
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
  int channels() const noexcept { return channels_; }
  /// As it was loaded, for whoever plays it; empty when there is only a length.
  std::string_view soundFile() const noexcept { return file_ ? *file_ : std::string_view(); }

 protected:
  void readBytes(const std::string& bytes) override;
  void readText(const TextNode& text) override;

 private:
  static constexpr int kStandardRate = 44100;
  void readWav(const std::string& bytes);
  void readOgg(const std::string& bytes);
  void set(int64_t samples, int64_t rate, int channels);

  std::shared_ptr<const std::string> file_;
  int64_t samples_;
  int rate_ = kStandardRate;
  int channels_ = 2;
};

}  // namespace engine
