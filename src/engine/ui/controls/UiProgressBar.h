#pragma once
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"

namespace engine {

class UiPicture;

/// Shows a value from 0 to 1 as a picture that is so long.
class UiProgressBar : public Component {
 public:
  enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

  /// The one on the same object unless set. A picture of the filled type is filled, any other gets shorter.
  Ptr<UiPicture> foreground;
  /// Stands where the picture ends.
  Ptr<Transform> thumb;
  Direction direction = Direction::LeftToRight;

  float value() const noexcept { return value_; }
  /// Held to 0..1.
  void setValue(float value);
  Ptr<UiCallbacks> onChange = make<UiCallbacks>();

  void onWake() override { show(); }
  void onDestroy() override { onChange = nullptr; }

 protected:
  Ptr<UiPicture> picture() const;
  bool isHorizontal() const { return direction < Direction::BottomToTop; }
  bool isReversed() const { return direction == Direction::RightToLeft || direction == Direction::TopToBottom; }

 private:
  void show();
  float value_ = 1;
};

}  // namespace engine
