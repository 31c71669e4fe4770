#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {
class Projector;
class ShadowReceiver;
}  // namespace engine

namespace brelm {

/// Places a shadow rig, and then has its receiver follow.
class ShadowRigFollower : public Component {
 public:
  /// Readies camera and projector, and places the rig for the first time.
  virtual void InitData();
  void onEnable() override;

  float xOffset = 10, yOffset = 15, zOffset = 5;
  /// The set-up is done.
  bool isStart = false;

 protected:
  static constexpr char kRigTag[] = "ShadowCamera";
  Vector3 Offset() const { return {xOffset, yOffset, zOffset}; }
  void FindParts();

  Ptr<ShadowReceiver> m_receiver;
  Ptr<Projector> shadowProjector;
  Ptr<Camera> shadowCam;
};

}  // namespace brelm
