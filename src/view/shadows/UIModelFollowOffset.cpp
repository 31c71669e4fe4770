/*
 * Sets up the shadow rig one frame after the start, and then puts it back to its offset and layers
 * late in each frame before the receiver updates. `onEnable` of the base may have placed the rig
 * already; the set-up repeats that once the window has set its layers.
 */
#include "view/shadows/UIModelFollowOffset.h"

#include "core/settings/LayerConstants.h"
#include "engine/effects/Projector.h"
#include "engine/effects/ShadowReceiver.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Routine UIModelFollowOffset::SetUp() {
  object()->setTag(kRigTag);
  // The window puts all that it shows on its own layer first.
  co_yield nextFrame;
  FindParts();
  ResetLayers();
  InitData();
  // From here on enabling the object again no longer repeats the set-up.
  isStart = true;
}

void UIModelFollowOffset::ResetLayers() const {
  object()->setLayer(LayerConstants::Building());
  if (shadowProjector) shadowProjector->object()->setLayer(LayerConstants::Building());
  if (m_receiver) m_receiver->object()->setLayer(LayerConstants::NoneIngore());
}

void UIModelFollowOffset::InitData() {
  ShadowRigFollower::InitData();
  transform()->setLocalPosition(Offset());
}

void UIModelFollowOffset::SetProjector(const Vector3& offset, float size) {
  xOffset = offset.x, yOffset = offset.y, zOffset = offset.z;
  // Callers may come before the set-up has run, so the parts are looked up here too.
  FindParts();
  if (shadowCam) shadowCam->orthographicSize = size;
  if (shadowProjector) shadowProjector->orthographicSize = size;
}

void UIModelFollowOffset::onLateFrame() {
  // Only the rig's own layer is checked; if it has changed, the parts are reset with it.
  if (object()->layer() != LayerConstants::Building()) ResetLayers();
  transform()->setLocalPosition(Offset());
  if (m_receiver) m_receiver->updateShadow();
}

}  // namespace brelm
