#include "actors/containers/BaseActorTypeContainer.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

BaseActorTypeContainer::BaseActorTypeContainer(ActorType type, const std::string& rootName,
                                               const IActorBuilder* builder, int capacity,
                                               Ptr<BaseSceneActor> (*create)())
    : ActorContainerType(type),
      Builder(builder),
      actorPool(capacity, MAX_ACTOR_POOL_LIMIT,
                [this, create] {
                  const Ptr<BaseSceneActor> actor = create();
                  actor->Init();
                  m_made.add(actor);
                  return actor;
                }),
      actorRoot(SceneObject::create(rootName)) {
  SceneSet::keep(actorRoot);
}

BaseActorTypeContainer::~BaseActorTypeContainer() {
  for (const Ptr<BaseSceneActor>& actor : m_made) actor->Dismantle();
}

bool BaseActorTypeContainer::RemoveActor(BaseSceneActor* actor) {
  const int index = GetIndexBySerialID(actorList, actor);
  if (index >= 0) actorList.removeAt(index);
  return index >= 0;
}

BaseSceneActor* BaseActorTypeContainer::GetActorFromPool() {
  BaseSceneActor* actor = actorPool.Fetch().get();
  actor->ResetLife();
  return actor;
}

void BaseActorTypeContainer::StoreActor(BaseSceneActor* actor) { actorPool.Store(actor); }

void BaseActorTypeContainer::Clear() {
  // Not only the list: monsters that were created hidden are in none.
  List<LifePtr<BaseSceneActor>> doomed;
  for (const Ptr<BaseSceneActor>& actor : m_made) {
    if (actor->GetState() != EnumActorState::EAS_HasDestory) doomed.add(actor.get());
  }
  std::ranges::stable_sort(doomed, std::less(), [](const BaseSceneActor* actor) { return actor->m_SerialID; });
  for (BaseSceneActor* actor : doomed) {
    if (actor != GameActorMgr::Instance()->GetHero()) GameActorMgrHelper::Instance()->OnActorDestroy(actor);
  }
}

void BaseActorTypeContainer::Dispose() {
  RemoveAllActors();
  m_Policy = {};
  ActorUpdateTime = 0;
  destroyNow(std::exchange(actorRoot, nullptr));
}

}  // namespace brelm
