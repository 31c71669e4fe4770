#pragma once
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {

class ActorMoveComponent;
class CAttackedInfo;
class CDamageInfo;
class SceneActor;
class VRect;

/// One execution of an attack entry: finds who stands in its scope, hits them, and lets follow what its record wants.
class Strike {
 public:
  /// Takes the size of the scope from the record, widened by the attacker's buff.
  Strike(const Ptr<CAttackedInfo>& entry, SceneActor& attacker);

  /// Around the attacker, as a skill strikes. Returns the place of the scope.
  VInt3 FromAttacker();
  /// Around a bullet at that place.
  void FromBullet(const VInt3& origin, const VInt3& forward);
  /// The record's triggers, and the attacker's list of hits.
  void Conclude();

  const List<SceneActor*>& Hits() const { return m_hits; }

 private:
  VInt3 Placement(const VInt3& forward, const VInt3& right) const;
  void Circle(const VInt3& center, VInt height);
  void CircleForFx(const VInt3& center);
  void Sector(const VInt3& apex, const VInt3& forward);
  void Rectangle(const VInt3& start, const VInt3& forward, const VInt3& bulletCenter);
  void ListedTargets(const VInt3& bulletCenter);
  void BlockCounter();
  /// Hits those in the rectangle that pass the test.
  template <class Test>
  void Sweep(const VRect& bounds, const char* logLabel, const VInt3& center, const VInt3& hitPos, Test isInside);
  bool IsFresh(const SceneActor* victim) const;
  bool IsLevelWith(const ActorMoveComponent& victim, VInt height) const;
  void Hit(SceneActor& victim, const VInt3& hitPos);

  const Ptr<CAttackedInfo> m_entry;
  const CDamageInfo& m_record;
  SceneActor& m_attacker;
  const VInt3 m_position;
  VInt m_param1, m_param2;
  List<SceneActor*> m_hits;
};

}  // namespace brelm
