/*
 * Passes the root motion of a mount's animation on to the rider's move component, from AttachActor
 * until DetachActor.
 */
#include "actors/equipment/MonoMountController.h"

#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void MonoMountController::AttachActor(SceneActor* rider) {
  m_actor = rider;
  // Looked up at each attach. Without an animator on this object onAnimatorMove does nothing.
  m_animator = object()->component<Animator>();
}

void MonoMountController::DetachActor() {
  m_actor = nullptr;
  m_animator = nullptr;
}

void MonoMountController::onAnimatorMove() {
  if (!m_actor || !m_actor->moveComponent || !m_animator || !m_animator->rootMotion) return;
  // Frames without any displacement don't reach the move component.
  if (m_animator->deltaPosition().lengthSquared() > 0)
    m_actor->moveComponent->AddDeltaPosition(m_animator->deltaPosition());
}

}  // namespace brelm
