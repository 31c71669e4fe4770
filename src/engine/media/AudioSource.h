#pragma once
#include "engine/media/AudioSettings.h"
#include "engine/scene/Component.h"

namespace engine {

class AudioClip;

/// Plays a clip where its object stands. It ends by itself after the length of the clip, in real time and divided by
/// the pitch, unless it loops.
class AudioSource : public Component, public AudioSettings {
 public:
  AudioSettings& settings() noexcept { return *this; }

  const Ptr<AudioClip>& clip() const noexcept { return clip_; }
  /// Another clip stops the present one.
  void setClip(const Ptr<AudioClip>& clip);

  /// From the beginning, or from where it was paused. Without a clip or switched off it does nothing.
  void play();
  void pause();
  /// Goes on at the same place; what was not paused stays as it is.
  void unpause();
  void stop();
  /// False also while it is paused.
  bool isPlaying() const noexcept { return state_ == State::Playing; }

  /// Seconds of the clip that have been played.
  float time() const noexcept { return time_; }
  /// Beyond the ends of the clip the nearest end counts.
  void setTime(float seconds);

  /// The step of the frame that moves all sources on.
  static void advanceAll();

  void onEnable() override;
  void onDisable() override;

 private:
  friend void registerMedia();
  enum class State { Stopped, Playing, Paused };
  void start();
  void advance(float seconds);

  // Files name the output by mixer and group, in any order.
  const Ptr<AudioMixer>& mixer() const noexcept { return mixer_; }
  void setMixer(const Ptr<AudioMixer>& mixer);
  const std::string& group() const noexcept { return group_; }
  void setGroup(const std::string& group);
  void findOutput();

  Ptr<AudioClip> clip_;
  State state_ = State::Stopped;
  float time_ = 0;
  /// The frame in which it began to move: that one's time was before.
  int startFrame_ = 0;
  Ptr<AudioMixer> mixer_;
  std::string group_;
};

}  // namespace engine
