#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/controls/UiCallbacks.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

/// Gives way under the finger, and tells of clicks.
class UiButton : public Component, public UiEventReceiver {
 public:
  /// What gets smaller while it is pressed; the button itself unless set.
  Ptr<Transform> scaleTarget;
  /// As a part of the size that it has otherwise.
  float pressedScale = 0.95f;
  /// Seconds until it has that size.
  float duration = 0.1f;
  Ptr<UiCallbacks> onClicked = make<UiCallbacks>();

  void onPress(bool pressed) override;
  void onClick() override;
  void onFrame() override;
  void onDisable() override;
  void onDestroy() override { onClicked = nullptr; }

 private:
  void showPressed(float share);
  const Ptr<Transform>& target() const { return scaleTarget ? scaleTarget : transform(); }
  /// Its own size, and the one that it was given last.
  Vector3 size_, shown_;
  bool isPressed_ = false;
  /// How far it has given way, 0 to 1.
  float share_ = 0;
};

}  // namespace engine
