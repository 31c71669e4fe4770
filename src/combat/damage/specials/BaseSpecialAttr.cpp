/*
 * Ties an attribute to its actor and gives the derived kinds null-checked access to the model and
 * its animations.
 */
#include "combat/damage/specials/BaseSpecialAttr.h"

#include <string_view>

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void BaseSpecialAttr::Init(SceneActor* actor) {
  m_actor = actor;
  m_md = actor->GetMonsterData();
  // Comes last, because derived kinds read m_actor here.
  AttrInit();
}

Ptr<Transform> BaseSpecialAttr::ModelRoot() const {
  return m_actor && m_actor->gameObject() ? m_actor->gameObject()->transform() : nullptr;
}

void BaseSpecialAttr::PlayOnce(std::string_view state, const Delegate<void()>& onEnd) const {
  // Without a view component nothing plays, and onEnd is not called from here.
  if (m_actor->viewComponent) m_actor->viewComponent->m_animationComponent->PlayAnimator(state, 1, {.callback = onEnd});
}

}  // namespace brelm
