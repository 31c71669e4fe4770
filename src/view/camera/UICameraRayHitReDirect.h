#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class UiCamera;
}  // namespace engine

namespace brelm {

/// Says whose windows a texture shows, and how large it is.
class UICameraRayHitReDirect : public Component {
 public:
  void onWake() override;

  Ptr<UiCamera> m_targetCam;
  /// In pixels; that of the screen unless the scene says otherwise.
  Vector2 m_renderTargetSize;
};

}  // namespace brelm
