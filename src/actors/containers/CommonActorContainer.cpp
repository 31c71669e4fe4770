#include "actors/containers/CommonActorContainer.h"

#include "actors/BaseSceneActor.h"
#include "actors/data/MonsterData.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

List<BaseSceneActor*> CommonActorContainer::GetActors(const VInt3& pos, VInt distance) const {
  List<BaseSceneActor*> near;
  for (const auto& [serialID, actor] : m_DictActors) {
    const VInt3 way = pos - actor->GetLogicPosition();
    if (way.x * way.x + way.z * way.z < distance * distance) near.add(actor);
  }
  return near;
}

BaseSceneActor* CommonActorContainer::GetActorByGameObject(const Ptr<SceneObject>& model) const {
  const LifePtr<BaseSceneActor>* actor = model ? m_objToActorMap.get(model) : nullptr;
  return actor ? actor->get() : nullptr;
}

void CommonActorContainer::AddDeadActor(const BaseSceneActor* actor) {
  if (const Ptr<MonsterData>& data = actor->GetMonsterData()) ++m_DeadActorNumDic[data->m_ID];
}

void CommonActorContainer::Clear() { ClearDeadActors(); }

void CommonActorContainer::Dispose() {
  ClearDeadActors();
  ClearObjToMap();
  m_DictActors.clear();
}

}  // namespace brelm
