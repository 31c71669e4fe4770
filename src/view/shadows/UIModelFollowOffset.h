#pragma once
#include "view/shadows/ShadowRigFollower.h"

namespace brelm {

/// Keeps the shadow rig of a model in a window at its offset and on its layers.
class UIModelFollowOffset : public ShadowRigFollower {
 public:
  /// `size` is half the side of what camera and projector see.
  void SetProjector(const Vector3& offset, float size);

  void InitData() override;
  void onStart() override { startRoutine(SetUp()); }
  void onLateFrame() override;

 private:
  Routine SetUp();
  void ResetLayers() const;
};

}  // namespace brelm
