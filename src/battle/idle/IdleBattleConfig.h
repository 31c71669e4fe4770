#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The place of one hero card.
struct IdleBattlePlayerConfig : Object {
  /// The least and the most seconds between two combos.
  Vector2 m_idleTimeRange;
  Vector3 m_pos, m_euler;
};

struct IdleBattleEnemyConfig : Object {
  int32_t m_monsterID = 0;
  /// The least and the most seconds for which it stays away after a death.
  Vector2 m_waitTimeRange;
  float m_startDelay = 0;
  int32_t m_maxHitCnt = 10;
  /// Where it appears, and then where it walks.
  List<Vector3> m_posList;
};

/// The whole idle battle, on the root of its scene. Places are in that root's space.
class IdleBattleConfig : public Component {
 public:
  List<Ptr<IdleBattlePlayerConfig>> m_playerConfigList;
  List<Ptr<IdleBattleEnemyConfig>> m_enemyConfigList;
};

}  // namespace brelm
