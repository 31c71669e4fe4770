#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// On the main camera during a cut shot: tells when a wall comes between it and the hero, and when that is gone again.
class PeerlessMoveCameraTrigger : public Component {
 public:
  /// The wall that hides an upper corner of the view from the hero's head, or none.
  Ptr<SceneObject> CameraRayHitWall() const;

  void onEnable() override { m_triggerHit = false; }
  void onFrame() override;

  Ptr<Transform> m_targetTrans;

 private:
  bool m_triggerHit = false;
};

/// On the main camera while it glides into a pose: keeps it on the hero's side of walls.
class CameraPositionFixer : public Component {
 public:
  void onStart() override;
  void onEnable() override;
  void onDisable() override { m_targetTrans = nullptr; }
  void onLateFrame() override;

  /// Without a wall the camera goes back to its parent.
  bool m_needResetToZero = false;

 private:
  Ptr<Transform> m_targetTrans;
  float m_cameraOutSize = -1;
};

}  // namespace brelm
