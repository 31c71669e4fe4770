#pragma once
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

class SceneActor;

/// Monsters by their id, buildings, bosses in sight, and the serial ids of the actors that the client numbers itself.
///
/// The list of an id stays when it gets empty, so that a reference to it is good for as long as the registry.
class ActorMonsterContainer final : public BaseActorContainer {
 public:
  /// -2, -3 and so on, passing over those that are in use. For a monster id above 0 it is noted in its list.
  int GetSerailID(int monsterId);
  const List<int>& GetSerialList(int monsterId) { return m_mosnterSerialDic[monsterId]; }
  /// Notes an id of the client once more, for an actor that was initialised anew.
  void KeepSerialID(int monsterId, int64_t serialID);
  void RemoveSerialByID(int monsterId, int64_t serialID);
  void ClearSerialIDList();

  /// Both pass over actors without monster data.
  void AddMonsterActor(SceneActor* actor);
  void RemoveMonsterActor(SceneActor* actor);
  void InsertActorToMonsterActors(int monsterId, SceneActor* actor);
  void RemoveActorFromMonsterActors(int monsterId, SceneActor* actor);
  const List<SceneActor*>& GetMonsterActorById(int id) { return m_monsterActors[id]; }
  const List<SceneActor*>& GetBuildings() const { return m_monsterBuildActors; }

  /// Not the double that plays a boss's entrance.
  void AddBossList(SceneActor* actor);
  void RemoveBossList(SceneActor* actor) { m_CurrentBossList.remove(actor); }
  void ClearBossList() { m_CurrentBossList.clear(); }
  const List<SceneActor*>& GetBossList() const { return m_CurrentBossList; }
  SceneActor* CurrentTargetBoss() const;
  /// The hero's guide arrow follows.
  void SetCurrentTargetBoss(SceneActor* boss);

  /// The numbering begins anew.
  void Clear() override;
  void Dispose() override;

 private:
  int m_serialID = -1;
  OrderedMap<int, List<int>> m_mosnterSerialDic;
  OrderedMap<int, List<SceneActor*>> m_monsterActors;
  List<SceneActor*> m_monsterBuildActors, m_CurrentBossList;
  LifePtr<SceneActor> m_currentTargetBoss;
};

}  // namespace brelm
