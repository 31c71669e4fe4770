#pragma once
#include "Ground.h"
#include "engine/effects/MeshShadowReceiver.h"
#include "engine/effects/PlaneShadowReceiver.h"

namespace brelm {

/// The floor under a model in a window; `target` is the model. Its mesh lies in the world, whatever the window's scale.
class UIModelInfinitePlaneShadowReceiver : public PlaneShadowReceiver {
 protected:
  void updatePlane(const Plane& plane) override;
};

class UIModelMeshShadowReceiver : public MeshShadowReceiver {
 public:
  void onWillBeDrawn(const Ptr<Camera>& camera) override;
};

}  // namespace brelm
