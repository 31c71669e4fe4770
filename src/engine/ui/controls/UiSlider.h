#pragma once
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

/// A bar whose value is set by touching it, or by pulling its thumb if that has a collider.
class UiSlider : public UiProgressBar, public UiEventReceiver {
 public:
  void onPress(bool pressed) override;
  void onDrag(const Vector2& way) override;
  void onWake() override;

 private:
  void followTouch();
};

}  // namespace engine
