#pragma once
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

/// All actors by serial id and by the object of their model, and how many of each monster were destroyed.
class CommonActorContainer final : public BaseActorContainer {
 public:
  void AddDictActors(int64_t serialID, BaseSceneActor* actor) { m_DictActors[serialID] = actor; }
  void RemoveActorByID(int64_t serialID) { m_DictActors.remove(serialID); }
  BaseSceneActor* GetActorByID(int64_t serialID) const { return m_DictActors.valueOr(serialID, nullptr); }
  const OrderedMap<int64_t, BaseSceneActor*>& GetAllActors() const { return m_DictActors; }
  /// Those nearer than that on the ground.
  List<BaseSceneActor*> GetActors(const VInt3& pos, VInt distance) const;

  void AddObjToActorMap(const Ptr<SceneObject>& model, BaseSceneActor* actor) { m_objToActorMap[model] = actor; }
  void RemoveObjToActorMap(const Ptr<SceneObject>& model) { m_objToActorMap.remove(model); }
  BaseSceneActor* GetActorByGameObject(const Ptr<SceneObject>& model) const;
  void ClearObjToMap() { m_objToActorMap.clear(); }

  void AddDeadActor(const BaseSceneActor* actor);
  void ClearDeadActors() { m_DeadActorNumDic.clear(); }
  const OrderedMap<int, int>& GetDeadActorsList() const { return m_DeadActorNumDic; }

  /// Only the counts: actors leave one by one.
  void Clear() override;
  void Dispose() override;

 private:
  OrderedMap<int, int> m_DeadActorNumDic;
  OrderedMap<Ptr<SceneObject>, LifePtr<BaseSceneActor>> m_objToActorMap;
  OrderedMap<int64_t, BaseSceneActor*> m_DictActors;
};

}  // namespace brelm
