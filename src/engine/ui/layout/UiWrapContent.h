#pragma once
#include "engine/base/Delegate.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {

/// Makes a few children serve an endless list: those that leave a scroll view at one side come in again at the other.
class UiWrapContent : public Component {
 public:
  /// Way from one child to the next, in the direction in which the scroll view moves.
  int itemSize = 100;

  /// Called for every child that has got a place: with its number among the children, and with that of the entry which
  /// it has to show. Entries count from 0 to the right or downwards, and below 0 the other way.
  Delegate<void(const Ptr<SceneObject>& item, int wrapIndex, int realIndex)> onInitializeItem;
  /// The same, with the entry alone.
  Delegate<void(const Ptr<Transform>& item, int realIndex)> onUpdateItem;

  /// Lines the active children up from entry 0 on.
  void reset();

  void onStart() override;
  void onLateFrame() override;
  void onDestroy() override;

 private:
  bool isHorizontal() const;
  void wrap();
  void tell(const Ptr<Transform>& item, int wrapIndex) const;

  /// What the scroll view showed when the children were wrapped last.
  Vector2 shown_;
};

}  // namespace engine
