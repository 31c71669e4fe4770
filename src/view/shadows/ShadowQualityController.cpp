/*
 * Turns the hero's projected shadow on or off as one unit, according to the quality setting read
 * at the start. `ReloadShadow` can be called again with another choice; it switches the camera,
 * texture, follower, projector and receiver together, and parts other than the projector may be
 * absent.
 */
#include "view/shadows/ShadowQualityController.h"

#include "core/settings/LayerConstants.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/FollowPlayerOffset.h"
#include "view/shadows/ShadowRender.h"

namespace brelm {

bool ShadowQualityController::CheckUseProjectorShadow() {
  return QualitySys::GetShadowCondition() == ShadowCondition::ProjectorShadow;
}

void ShadowQualityController::ReloadShadow(bool use) {
  const Ptr<Transform> projector = transform()->find("ShadowProjector");
  if (!projector) return;
  if (const auto camera = object()->component<Camera>()) {
    // The hero is alone on that layer.
    camera->cullingMask = 1u << (LayerConstants::SafeArea() & 31);
    camera->setEnabled(use);
  }
  // Disabling this also releases its render texture; enabling it makes a new one.
  if (const auto texture = object()->component<ShadowRender>()) texture->setEnabled(use);
  if (const auto follower = object()->component<FollowPlayerOffset>()) follower->setEnabled(use);
  projector->object()->setActive(use);
  if (const Ptr<Transform> receiver = transform()->find("ShadowReceiver")) receiver->object()->setActive(use);
}

}  // namespace brelm
