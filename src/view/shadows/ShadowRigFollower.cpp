/*
 * Gathers the receiver, camera and projector of a shadow rig and gives the camera and the
 * projector the same reach. Each enabling does this again until `isStart` is set, and only a
 * derived class sets it.
 */
#include "view/shadows/ShadowRigFollower.h"

#include "core/tools/M2Util.h"
#include "engine/effects/Projector.h"
#include "engine/effects/ShadowReceiver.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void ShadowRigFollower::onEnable() {
  if (isStart) return;
  FindParts();
  InitData();
}

void ShadowRigFollower::FindParts() {
  if (!m_receiver) m_receiver = object()->componentInChildren<ShadowReceiver>();
  // A manual receiver waits for `updateShadow`, which the derived follower calls after it has
  // moved the rig.
  if (m_receiver) m_receiver->isManual = true;
  shadowCam = object()->component<Camera>();
  shadowProjector = object()->componentInChildren<Projector>(true);
}

void ShadowRigFollower::InitData() {
  constexpr float kReach = 100;
  if (shadowCam) {
    shadowCam->setReplacement(M2Util::FindShader("Hidden/Shadow_Mask"), "RenderType");
    shadowCam->far = kReach;
  }
  if (shadowProjector) shadowProjector->far = kReach;
}

}  // namespace brelm
