#include "actors/components/SceneActorComponent.h"

#include "actors/SceneActor.h"

namespace brelm {

void SceneActorComponent::SetBaseOwner(BaseSceneActor* actor) {
  ActorComponent::SetBaseOwner(actor);
  _m_OwnerActor = dynamic_cast<SceneActor*>(actor);
}

void SceneActorComponent::PreStore() {
  ActorComponent::PreStore();
  _m_OwnerActor = nullptr;
}

}  // namespace brelm
