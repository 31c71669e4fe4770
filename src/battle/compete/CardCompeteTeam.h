#pragma once
#include "Ground.h"

namespace brelm {

class SceneActor;
enum class CampType;

/// One player of a boss room, or its boss: whom he attacks, whom he follows and who follows him. The manager owns all
/// teams and ends them together.
class CardCompeteTeam : public Object {
 public:
  enum class CardType { Card = 0, Boss = 1 };

  CardCompeteTeam(CardType type, int64_t rid, SceneActor* actor);

  const int ID;
  const CardType CType;
  /// For the boss its serial id.
  const int64_t Rid;
  LifePtr<SceneActor> Actor;
  bool IsEliminated = false;
  CardCompeteTeam* Leader = nullptr;
  /// In the order in which they joined.
  List<CardCompeteTeam*> MemberList;

  /// Null stands for the boss.
  CardCompeteTeam* TargetTeam() const { return _targetTeam; }
  SceneActor* Target() const;
  /// The members follow.
  void SetTargetTeam(CardCompeteTeam* target);

  void CombineOther(CardCompeteTeam* team);
  void CancelCombine();
  /// Only the list changes, not whom the member follows.
  void AddCombiner(CardCompeteTeam* team);
  void RemoveCombiner(CardCompeteTeam* team) { MemberList.remove(team); }
  void ClearAllMember();
  void PlayerFail();

  int MemberCount() const { return MemberList.count(); }
  bool IsCombiner(int64_t rid) const;
  bool IsYourCombiner(CardCompeteTeam* team) const { return MemberList.contains(team); }
  // Only for what the player who sits here is told and shown: it is his team, or he is among its allies.
  bool IsLocal() const;
  bool HasLocalCombiner() const;
  std::string GetActorName() const;
  void SetActorCamp(CampType camp) const;

 private:
  /// The local player sees his target as an enemy and all others as friends.
  void Aim(CardCompeteTeam* target);

  CardCompeteTeam* _targetTeam = nullptr;
};

}  // namespace brelm
