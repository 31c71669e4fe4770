#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace engine {

class UiScrollView;

/// Lets a touch on its object push the content of a scroll view. It belongs on the items, and on a background that
/// lies behind them.
class UiDragScrollView : public Component, public UiEventReceiver {
 public:
  /// The one above the object unless set.
  Ptr<UiScrollView> scrollView;

  void onPress(bool pressed) override;
  void onDrag(const Vector2& way) override;
  void onScroll(float wheel) override;
  void onDisable() override;

 private:
  Ptr<UiScrollView> target() const;
  void letGo();
  /// What the first touch on the object pushes, also when the object has come below another one since.
  Ptr<UiScrollView> held_;
  int touch_ = 0;
};

}  // namespace engine
