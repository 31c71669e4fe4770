#pragma once
#include <optional>

#include "engine/base/Delegate.h"
#include "engine/math/Bounds.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {

class UiPanel;

/// Lets people push the content of the panel on its object around, under the region that the panel shows.
///
/// It moves the panel as a whole, so nothing is built anew. Touches reach it through `UiDragScrollView`.
class UiScrollView : public Component {
 public:
  /// Scripts know these numbers.
  enum class Movement { Horizontal = 0, Vertical = 1, Unrestricted = 2, Custom = 3 };
  /// What happens after a drag: nothing, the content glides on, or it also may leave the region and springs back.
  enum class DragEffect { None, Momentum, MomentumAndSpring };

  Movement movement = Movement::Horizontal;
  /// With custom movement: how much of a drag counts along each axis.
  Vector2 customMovement{1, 0};
  DragEffect dragEffect = DragEffect::MomentumAndSpring;
  /// How much of each drag becomes momentum.
  float momentumAmount = 35;
  /// How much a turn of the wheel moves; 0 ignores the wheel.
  float wheelFactor = 0.25f;
  /// Whether the content has to cover the region or, if it is smaller, to stay in it.
  bool keepsContentInside = true;
  bool isFixedIfContentFits = false;
  /// The first way of a touch only shows that it is a drag. Without this the content jumps after the finger.
  bool ignoresFirstDrag = true;
  /// Where the content lies after a reset.
  UiWidget::Pivot contentPivot = UiWidget::Pivot::TopLeft;

  using Notice = Delegate<void()>;
  Notice onDragStarted, onDragFinished;
  /// The content rests again, after drag, momentum and spring.
  Notice onStoppedMoving;

  /// Way of the content in a sixtieth of a second.
  Vector2 momentum;

  Ptr<UiPanel> panel() const;
  bool movesHorizontally() const { return share().x != 0; }
  bool movesVertically() const { return share().y != 0; }

  /// The box around all active widgets of the content, in the panel's own space. It is measured when a touch comes and
  /// goes, and when somebody says that it has changed.
  const Bounds& content() const;
  void contentChanged() { content_.reset(); }
  bool contentFits() const;

  /// Moves the content, and the region the other way, so that this stays where it is.
  void move(const Vector2& way);
  /// Back to the place that the content's pivot gives it.
  void reset();
  /// Shows a part of the content: 0 is its left and upper end, 1 the other. Only along axes that can be moved.
  void showPart(float horizontal, float vertical);
  /// Moves content that has left its place back, at once or by a spring. Tells whether it had.
  bool bringBack(bool atOnce);
  void stopSpring();
  /// Ends every movement: the content stays where it is now.
  void stop();
  /// How far its momentum is going to take the content.
  Vector2 wayToCome() const;

  // ---- Touches. The first that presses holds the content until it lets go; others are ignored meanwhile.
  void press(bool pressed, int touch = 0);
  /// In pixels.
  void drag(const Vector2& way, int touch = 0);
  void scroll(float wheel);
  bool isDragged() const noexcept { return isDragged_; }

  void onDisable() override;
  void onLateFrame() override;
  void onDestroy() override { onDragStarted = onDragFinished = onStoppedMoving = nullptr; }

 private:
  Vector2 share() const;
  Vector2 wayBack() const;

  mutable std::optional<Bounds> content_;
  std::optional<int> heldBy_;
  bool isDragged_ = false;
  bool isMoving_ = false;
  /// It was switched off under the finger.
  bool comesBack_ = false;
  float wheel_ = 0;
};

}  // namespace engine
