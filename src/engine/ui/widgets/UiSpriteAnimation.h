#pragma once
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {

class UiSprite;

/// Has the sprite on the same object show one picture after the other.
class UiSpriteAnimation : public Component {
 public:
  int framesPerSecond = 30;
  bool loops = true;
  /// Whether the sprite takes the size of each picture.
  bool isPixelPerfect = true;

  /// Names of the pictures in their order. While there are none, all pictures of the atlas whose name begins with the
  /// prefix are shown, by name.
  const List<std::string>& frames() const noexcept { return frames_; }
  void setFrames(const List<std::string>& frames);
  const std::string& namePrefix() const noexcept { return namePrefix_; }
  void setNamePrefix(const std::string& prefix);

  bool isPlaying() const noexcept { return playing_; }
  void play() { playing_ = true; }
  void pause() { playing_ = false; }
  /// Back to the first picture, and plays.
  void restart();

  void onFrame() override;

 private:
  void findFrames(const UiSprite& sprite);

  List<std::string> frames_;
  std::string namePrefix_;
  int index_ = 0;
  float elapsed_ = 0;
  bool playing_ = true;
};

}  // namespace engine
