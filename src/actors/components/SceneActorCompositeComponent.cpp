#include "actors/components/SceneActorCompositeComponent.h"

#include "actors/BaseSceneActor.h"
#include "actors/creation/CreateActorParam.h"

namespace brelm {

template <class... Parameters>
void SceneActorCompositeComponent::Forward(void (ActorComponent::*operation)(Parameters...),
                                           std::type_identity_t<Parameters>... arguments) {
  for (const Ptr<ActorComponent>& child : walk(m_childrenComponentList)) (child.raw()->*operation)(arguments...);
}

void SceneActorCompositeComponent::SetBaseOwner(BaseSceneActor* actor) {
  SceneActorComponent::SetBaseOwner(actor);
  Forward(&ActorComponent::SetBaseOwner, actor);
}

void SceneActorCompositeComponent::UnInitialize() {
  SceneActorComponent::UnInitialize();
  Forward(&ActorComponent::UnInitialize);
}

void SceneActorCompositeComponent::InitData(const Ptr<CreateActorParam>& data) {
  AddDynamicComponent(data);
  Forward(&ActorComponent::InitData, data);
}

void SceneActorCompositeComponent::Initialize() { Forward(&ActorComponent::Initialize); }
void SceneActorCompositeComponent::OnStartLogic() { Forward(&ActorComponent::OnStartLogic); }
void SceneActorCompositeComponent::Update(float deltaTime) { Forward(&ActorComponent::Update, deltaTime); }
void SceneActorCompositeComponent::UpdateLogic(VInt deltaTime) { Forward(&ActorComponent::UpdateLogic, deltaTime); }
void SceneActorCompositeComponent::OnActorInSight() { Forward(&ActorComponent::OnActorInSight); }
void SceneActorCompositeComponent::OnActorOutSight() { Forward(&ActorComponent::OnActorOutSight); }
void SceneActorCompositeComponent::OnActorDestory() { Forward(&ActorComponent::OnActorDestory); }
void SceneActorCompositeComponent::OnlyWhenActorDestory() { Forward(&ActorComponent::OnlyWhenActorDestory); }
void SceneActorCompositeComponent::OnAfterChangePrefab() { Forward(&ActorComponent::OnAfterChangePrefab); }
void SceneActorCompositeComponent::OnChangeCamp(int oldCamp) { Forward(&ActorComponent::OnChangeCamp, oldCamp); }

void SceneActorCompositeComponent::PreStore() {
  SceneActorComponent::PreStore();
  for (int i = 0; i < m_inherentChildrenComponentsNum; ++i) {
    m_childrenComponentList[i]->PreStore();
    m_childrenComponentList[i]->endLife();
  }
  RemoveDynamicComponent();
}

void SceneActorCompositeComponent::RemoveDynamicComponent() {
  for (int i = m_inherentChildrenComponentsNum; i < m_childrenComponentList.count(); ++i) {
    BaseSceneActor::StoreActorComponent(m_childrenComponentList[i]);
  }
  m_childrenComponentList.resize(m_inherentChildrenComponentsNum);
}

void SceneActorCompositeComponent::AddActorComponent(const Ptr<ActorComponent>& child) {
  child->SetBaseOwner(m_OwnerActor);
  child->Initialize();
  m_childrenComponentList.add(child);
}

}  // namespace brelm
