#pragma once
#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace brelm {

class ActorMoveComponent;
class CAttackedInfo;
class FlyBulletAI;
class SceneActor;
class SummonAI;

/// The hits of bullets, waiting for their time: an attack may begin after the touch, and repeat.
class BulletDamageMgr : public TCoreSystem<BulletDamageMgr> {
 public:
  BulletDamageMgr();
  ~BulletDamageMgr() override;
  void Init() override {}
  void Release() override { Clear(); }

  /// Queues the attack once for each repeat. Answers the time of the last hit that waits, of whichever bullet.
  VInt AddDamage(const Ptr<CAttackedInfo>& attackInfo, FlyBulletAI& bulletAI, const VInt3& pos);
  /// Applies what is due, the earliest first; of equal ones the one queued last.
  void UpdateLogic();
  /// A combo has hit the defender directly: the same attack of the bullets that it shot will pass it by.
  void UpdateAttackedCreatureData(SceneActor* attacker, ActorMoveComponent* defender, int damageIndex);
  void RemoveBySummmonAI(const SummonAI* ai);
  void Clear();
  int Count() const { return m_damageList.count(); }

 private:
  struct BulletDamageInfo {
    Ptr<CAttackedInfo> m_attackInfo;
    Ptr<FlyBulletAI> m_bulletAI;
    VInt3 m_triggerPos;
    VInt m_startTime;
  };

  /// The latest first.
  List<BulletDamageInfo> m_damageList;
};

}  // namespace brelm
