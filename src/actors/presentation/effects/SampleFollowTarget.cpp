/*
 * Moves a ghost part of the way to its target in every late frame, and shows its children only
 * while the squared distance exceeds a configured limit.
 */
#include "actors/presentation/effects/SampleFollowTarget.h"

#include "core/settings/ConstantsData.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

/// A squared distance.
constexpr int kShowGhostDistanceID = 2002009;

}  // namespace

void SampleFollowTarget::SetShowMesh(bool show) {
  if (std::exchange(m_bShow, show) == show) return;
  // Switches the children and not the object itself, so this component stays active and can show
  // them again.
  for (const auto& child : transform()->children()) child->object()->setActive(show);
}

void SampleFollowTarget::onLateFrame() {
  if (!m_targetTrans) return;
  const Vector3 way = m_targetTrans->position() - transform()->position();
  SetShowMesh(way.lengthSquared() > ConstantsData::GetValue(kShowGhostDistanceID));
  // At speed 10 and a frame of 0.05 s it covers half the way; the upper bound keeps a long frame
  // from overshooting the target.
  transform()->setPosition(transform()->position() + way * std::clamp(Clock::delta() * m_speed, 0.f, 1.f));
  if (m_bShow) transform()->setRotation(m_targetTrans->rotation());
}

}  // namespace brelm
