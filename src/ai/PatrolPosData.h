#pragma once
#include "math/VInt3.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCopyRouteNode;
}

namespace brelm {

enum class EMoveType;

/// One point of a monster's patrol route.
class PatrolPosData : public Object {
 public:
  /// What the last point of a route does with it.
  static constexpr int kEnds = 0, kBackAndForth = 2, kVanishes = 3;

  /// A row with a random radius draws from the battle's generator.
  explicit PatrolPosData(const Ptr<ResCopyRouteNode>& row);
  /// A point to stroll to, without a wait.
  explicit PatrolPosData(const VInt3& pos);

  VInt3 m_pos;
  /// Degrees that the monster faces while it waits; 0 leaves it as it came.
  VInt m_rotY;
  VInt m_waitTime;
  EMoveType m_speedState;
  int m_loopType = kEnds;
  Ptr<ResCopyRouteNode> m_resCopyRoute;

  // ---- Kept by the patrol tasks
  /// When the wait here is over, and whether that has been set for this arrival.
  VInt m_nextPatrolTime;
  bool m_isChangedNextTime = false;
  int nextIndex = 0;
};

}  // namespace brelm
