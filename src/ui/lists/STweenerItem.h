#pragma once
#include "Ground.h"

namespace engine {
class Transform;
class Tween;
class TweenPosition;
}  // namespace engine

namespace brelm {

/// A tween of an item, with the timing that it had before its list changed that.
struct STweenerItem {
  explicit STweenerItem(const Ptr<Tween>& tween);

  void RestoreTiming() const;
  /// Its own timing again, stopped, and at its start. One that moves the item leaves it where the list has put it.
  void Reset() const;
  /// At its end.
  void Finish() const;

  /// Shifts the way of the tween so that it ends where its object stands now.
  static void Rebase(TweenPosition& tween);
  /// The same for the item's own one, if it has one.
  static void Rebase(const Transform& item);

  Ptr<Tween> tweener;
  float m_duration, m_delay;
};

}  // namespace brelm
