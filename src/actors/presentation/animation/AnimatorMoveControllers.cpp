/*
 * Carries an actor along with its model in scripted scenes: the root motion of the clips is added
 * to the actor's position, and the view follows.
 */
#include "actors/presentation/animation/AnimatorMoveControllers.h"

#include "actors/BaseSceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void ActorAnimatorMoveController::AttachActor(BaseSceneActor* actor) { m_actor = actor; }

void MonoChiBiAnimMoveController::AttachActor(BaseSceneActor* actor) { m_actor = actor; }

void MonoChiBiAnimMoveController::onAnimatorMove() {
  const auto animator = object()->component<Animator>();
  if (!m_actor || !m_actor->moveComponent || !animator || !animator->rootMotion ||
      animator->deltaPosition().lengthSquared() <= 0)
    return;
  // The actor's position goes first, because the view is then synced to it; an actor without a
  // view still moves.
  m_actor->SetPosition(m_actor->GetPosition() + animator->deltaPosition());
  if (m_actor->viewComponent) m_actor->viewComponent->SyncTransformPositionAndRotation();
}

}  // namespace brelm
