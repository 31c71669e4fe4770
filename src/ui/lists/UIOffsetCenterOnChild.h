#pragma once
#include "Ground.h"
#include "engine/ui/layout/UiCenterOnChild.h"

namespace brelm {

/// The toolkit's centring with its `offset`, as scripts know it.
class UIOffsetCenterOnChild : public UiCenterOnChild {
 public:
  /// Nothing outside of a scroll view.
  void CenterOnTarget(const Ptr<Transform>& target, int nudge) { center(target, nudge); }
  /// The middle is one in the world.
  void CenterOn(const Ptr<Transform>& target, const Vector3& panelCenter, int nudge) {
    centerAt(target, panelCenter, nudge);
  }
};

}  // namespace brelm
