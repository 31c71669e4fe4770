/*
 * Moves the shadow rig along with the hero. `SetUp` waits frame by frame for a target, then places
 * the rig there at once; after that, `onLateFrame` follows sideways exactly and in height
 * gradually.
 */
#include "view/shadows/FollowPlayerOffset.h"

#include "engine/effects/Projector.h"
#include "engine/effects/ShadowReceiver.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Routine FollowPlayerOffset::SetUp() {
  object()->setTag(kRigTag);
  while (!Shared().target) co_yield nextFrame;
  FindParts();
  InitData();
  isStart = true;
}

void FollowPlayerOffset::InitData() {
  ShadowRigFollower::InitData();
  if (shadowProjector && shadowProjector->material) shadowProjector->material->setFloat("_Alpha", 0.55f);
  if (Shared().target) transform()->setPosition(Shared().target->transform()->position() + Offset());
}

void FollowPlayerOffset::onLateFrame() {
  if (!Shared().target) return;
  // Steps and jumps must not shake the shadow, but it does not trail behind a fall.
  constexpr float kLargestLag = 5;
  Vector3 place = Shared().target->transform()->position() + Offset();
  const float height = transform()->position().y;
  // At speed 1, a frame of 0.02 seconds closes a gap of 2 by 0.04. A gap above 5 skips this and
  // closes at once.
  if (std::abs(height - place.y) <= kLargestLag) place.y = lerp(height, place.y, yFollowSpeed * Clock::delta());
  transform()->setPosition(place);
  // Comes after the move, so that the receiver works from the new place.
  if (m_receiver) m_receiver->updateShadow();
}

}  // namespace brelm
