#pragma once
#include <optional>

#include "math/VInt.h"

namespace brelm {

class BrBehaviorTree;
class SceneActor;

/// How much one enemy matters to an AI: a base that depends on what the enemy is and stays, and on top of it what its
/// hits and taunts have added, which lapses when nothing has been added for a while.
class TargetThreat {
 public:
  TargetThreat(SceneActor& source, SceneActor& owner);

  /// Whether it is too small to be listed before it has done something.
  static bool IsNormalMonster(SceneActor& actor);
  /// What one that is not listed counts for.
  static VInt GetNormalMonsterDefaultThreatValue(SceneActor& actor);

  VInt m_threatSum() const { return m_expiring ? m_base + m_expiring->m_threatValue : m_base; }
  void AddDamageThreatInfo(VInt damageValue, VInt threatCoef);
  /// Nothing takes the sum below the base.
  void AddThreatValue(VInt value);
  /// Tells whether the added part has lapsed, or the agent has left its small target far behind.
  bool Update(BrBehaviorTree& agent);
  /// Back to the base.
  void Clear() { m_expiring.reset(); }

  LifePtr<SceneActor> m_actor;

 private:
  struct ThreatInfo {
    VInt m_threatValue, m_endTime;
  };

  void Raise(VInt value);

  VInt m_base;
  std::optional<ThreatInfo> m_expiring;
  bool m_needCheckDis;
};

}  // namespace brelm
