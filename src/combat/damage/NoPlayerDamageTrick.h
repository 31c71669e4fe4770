#pragma once
#include "math/VInt.h"

namespace brelm {

class CAttackedInfo;
class SceneActor;

/// Damage without a skill, to whatever an actor runs into: a horse in a crowd. Everybody is hit once per interval.
class NoPlayerDamageTrick : public Object {
 public:
  using CanDamageCheck = Delegate<bool()>;
  using OnHitActor = Delegate<void(const List<SceneActor*>&)>;

  /// The skill id is -1 for none; both delegates may be empty.
  void Init(SceneActor* sourceActor, int damageID, VInt clearTargetTime, int qualityLimit, int skillID,
            CanDamageCheck canDamageCheck, OnHitActor onHitActor);
  /// Starts the interval. Without it nobody is ever hit twice.
  void OnEnable() { m_leftClearTime = m_clearTargetTime; }
  void Update(VInt deltaTime);

 private:
  void CreateAttInfo(int damageID, int qualityLimit, int skillID);

  LifePtr<SceneActor> m_sourceActor;
  Ptr<CAttackedInfo> m_attinfo;
  VInt m_clearTargetTime = VInt::PointFive, m_leftClearTime;
  CanDamageCheck m_canDamageCheck;
  OnHitActor m_onHitActor;
};

}  // namespace brelm
