#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace engine {

class Texture;

/// What all players of videos have in common. No picture is shown, but everything comes about as if there were one: a
/// frame after `play` the video is ready, or has failed when there is no such file; after its length it has ended.
/// Videos run in real time.
class VideoPlayback : public Component {
 public:
  enum class Event { Ready, Ended, Failed };

  /// Begins again after the end without a new event.
  bool loop = false;

  /// From the beginning, or from where it was paused. Does nothing while it plays or is switched off.
  void play();
  void pause();
  void stop();
  /// True from `play` on, also while the video is being made ready.
  bool isPlaying() const noexcept { return state_ == State::Preparing || state_ == State::Playing; }
  /// Seconds that have been shown.
  float time() const noexcept { return time_; }
  /// The picture of this moment, in the size of the video; always black. None until the video is ready.
  const Ptr<Texture>& picture() const noexcept { return picture_; }

  /// The step of the frame that moves all players on.
  static void advanceAll();

  // ---- For tests

  /// From now on events come only by `fire`.
  static void setManual(bool manual);
  void fire(Event event, const std::string& message = "");

  void onEnable() override;
  void onDisable() override;

 protected:
  /// What to play; asked at the beginning.
  virtual const std::string& source() const = 0;
  virtual void onEvent(Event event, const std::string& message) = 0;
  void rewind() noexcept { time_ = 0; }
  void dropPicture() { picture_ = nullptr; }

 private:
  enum class State { Stopped, Preparing, Playing, Paused };
  void prepare();
  void advance();

  State state_ = State::Stopped;
  float time_ = 0, length_ = 0;
  int startFrame_ = 0;
  Ptr<Texture> picture_;
};

}  // namespace engine
