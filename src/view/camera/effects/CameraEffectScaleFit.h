#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Below a camera: keeps a quad from -1 to 1 as large as the view is at its depth.
class CameraEffectScaleFit : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  Ptr<Transform> scaleTargetTrans;

 private:
  void Fit();

  Ptr<Camera> m_camera;
  float m_lastCameraFieldView = 33, currScaleY = 1, screenRate = 1, m_offsetZ = 0;
};

}  // namespace brelm
