#pragma once
#include "actors/CampType.h"
#include "actors/containers/ActorViewLists.h"
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

class SceneActor;

/// For each camp its members, and those whom it may attack. The lists follow every creation, death, revival and change
/// of camp, so that no search for a target has to sift all actors. An actor has a bit for each list that it is in.
class ActorCampStrategyContainer final : public BaseActorContainer {
 public:
  using Actors = List<SceneActor*>;

  void AddCampSceneActor(SceneActor* actor);
  /// Out of every list, whatever its camp is now.
  void RemoveCampSceneActor(SceneActor* actor);
  void ChangeActorCamp(SceneActor* actor, CampType oldCamp, CampType newCamp);
  /// Drops and those who take no damage are never targets.
  void InsertEnemyCampList(CampType campType, SceneActor* actor);
  void RemoveEnemyCampList(CampType campType, SceneActor* actor);

  static const List<CampType>& GetAttackEnemyCampByCamp(CampType campType);
  const Actors& GetFriends(CampType campType) const { return m_campSceneActor[campType]; }
  const Actors& GetEnemys(CampType campType) const { return m_campEnemyActors[campType]; }
  /// All members of the camps that it attacks, put together once in a frame.
  const Actors& GetAllEnemys(CampType campType);
  Actors GetAllActors() const;

  void Clear() override;
  void Dispose() override;

 private:
  template <class T>
  using ByCamp = ArrayBy<CampType, T, CampType::Num>;
  struct AllEnemys {
    int frame = -1;
    Actors actors;
  };

  void Join(CampType campType, SceneActor* actor);
  void Leave(CampType campType, SceneActor* actor);
  void LeaveEnemyList(CampType attacker, SceneActor* actor);

  ByCamp<Actors> m_campSceneActor, m_campEnemyActors;
  ByCamp<AllEnemys> m_allEnemys;
};

/// Friends and enemies on card-compete maps, where each team fights the one target that the mode gives it. A result is
/// good until the next question.
class CardCompeteCampStrategyContainer final : public BaseActorContainer {
 public:
  using Actors = List<SceneActor*>;

  /// A card's target; for anybody else the main cards of all players.
  const Actors& GetEnemys(const SceneActor* actor);
  /// For green the hero's target.
  const Actors& GetEnemys(CampType campType);
  const Actors& GetFriends(const SceneActor* actor);

  void Clear() override { m_tmpActorList.clear(); }

 private:
  Actors m_tmpActorList;
};

}  // namespace brelm
