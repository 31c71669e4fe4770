#include "actors/containers/TypedActorContainers.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/kinds/DropActor.h"
#include "actors/kinds/EffectActor.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiPanel.h"

namespace brelm {

PlayerActorContainer::PlayerActorContainer()
    : BaseActorTypeContainer(ActorType::Player, "Player", CardBuilder::GetInstance(), /*capacity=*/3,
                             &CreateActorCallback<CardActor>) {
  SetPolicy(25, 35, 50);
  ActorUpdateTime = 0.5f;
}

EffectActorContainer::EffectActorContainer()
    : BaseActorTypeContainer(ActorType::Effect, "Effect", EffectBuilder::GetInstance(), /*capacity=*/1,
                             &CreateActorCallback<EffectActor>) {
  SetPolicy(10, 35, 50);
}

DropActorContainer::DropActorContainer()
    : BaseActorTypeContainer(ActorType::Drop, "Drop", NPCBuilder::GetInstance(), /*capacity=*/1,
                             &CreateActorCallback<DropActor>) {
  GetActorRoot()->addComponent<UiPanel>();
}

void DropActorContainer::AddDropActorList(SceneActor* drop) {
  if (drop && !m_dropActorList.contains(drop)) m_dropActorList.add(drop);
}

CollectionActorContainer::CollectionActorContainer()
    : BaseActorTypeContainer(ActorType::Collection, "Collection", CollectionBuilder::GetInstance(), /*capacity=*/1,
                             &CreateActorCallback<CollectionActor>) {
  SetPolicy(10, 35, 50);
}

void CollectionActorContainer::AddCollectionActor(CollectionActor* actor) {
  RemoveCollectionActor(actor);
  m_collectActors[static_cast<int>(actor->m_CurrentPrefabID())].add(actor);
}

void CollectionActorContainer::RemoveCollectionActor(CollectionActor* actor) {
  for (auto& [id, actors] : m_collectActors) actors.remove(actor);
}

}  // namespace brelm
