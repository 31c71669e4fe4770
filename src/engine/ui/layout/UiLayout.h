#pragma once
#include "engine/base/Containers.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {

/// Puts the children of its object in their places: once when it starts, and whenever it is asked to.
class UiLayout : public Component {
 public:
  /// Otherwise inactive children get a place too.
  bool skipsInactive = false;
  /// The point of the whole block that lies where the object is.
  UiWidget::Pivot pivot = UiWidget::Pivot::TopLeft;
  /// Whether one child comes before another; none leaves them in the order of the hierarchy.
  Delegate<bool(const Ptr<Transform>& a, const Ptr<Transform>& b)> order;

  void layOut();
  /// In the next frame.
  void layOutLater() { isDue_ = true; }

  // A class that overrides this calls it as well.
  void onFrame() override;

 protected:
  virtual void place(const List<Ptr<Transform>>& children) = 0;

 private:
  bool isDue_ = true;
};

}  // namespace engine
