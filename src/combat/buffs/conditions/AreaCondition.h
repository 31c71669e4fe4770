#pragma once
#include "Ground.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/records/Thousandths.h"
#include "math/VInt.h"

namespace brelm {

class Buff;
class SceneActor;

/// Enough actors of the wanted sort stand in a sector or a box near the carrier, which may be one of them.
class AreaCondition : public BuffConditionBase {
 public:
  explicit AreaCondition(const Buff& buff);
  bool Check() override;

 private:
  enum class Sort { Any = 0, Enemy = 1, Friend = 2, StrongEnemy = 3, StrongFriend = 4 };

  int CountActors() const;
  bool CheckTargetType(SceneActor& actor) const;
  bool CheckActorCanRemove(SceneActor& actor) const;

  const Sort m_target{ParseInt(1)};
  /// The shape; then, in thousandths, its two sizes, its turn, and how far it lies ahead and to the right.
  const List<int> m_radiusParam = ParseIntList(2);
  const int m_num = ParseInt(3);
  /// The least and the greatest share of health; 0 is no limit.
  const VInt m_hpGreater = FromThousandths(ParseInt(4)), m_hpLess = FromThousandths(ParseInt(5));
  /// Buff types of which they need one, and all.
  const List<int> m_buffType1 = ParseIntList(6), m_buffType2 = ParseIntList(7);
  /// A stack for each actor.
  const bool m_isByNumOfActors = ParseInt(8) == 1;
};

}  // namespace brelm
