#pragma once
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonItem.h"

namespace engine {
class Transform;
}

namespace brelm {

/// Waits a moment, then flies at a fixed angle with the speed that takes it to the summoner's target, or to where a
/// catapult aims.
class StoneThrowerFXAI : public SummonAI {
 public:
  StoneThrowerFXAI();
  ~StoneThrowerFXAI() override;

  void SetTarget(const Ptr<SceneObject>& target) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime, int frame) override;
  void ReSet() override;

  /// The part of the model that shows the explosion.
  Ptr<Transform> m_boomTrans;

 protected:
  void Init() override;

 private:
  VInt3 Aim() const;
  VInt3 LaunchPosition() const;
  void Launch();

  VInt3 m_targetPos, m_startPos, m_startForward;
  /// Over the ground, and upwards.
  VInt m_SpeedX, m_SpeedY;
  VInt m_updateTime;
  bool m_start = false;
};

/// A catapult's stone. It explodes on the ground or at an enemy, and ends a second later.
class StoneThrowerFX : public SummonItem {
 public:
  SummonAIType m_type() const override { return SummonAIType::StoneThrowerFX; }
  void OnCollideActor(SceneActor* actor, bool isStay) override;
  void TriggerDamage();

  bool m_hasTrigger = false;

 protected:
  Ptr<SummonAI> CreateAI() override { return make<StoneThrowerFXAI>(); }
  void LifeEnd() override { m_hasTrigger = false; }
};

}  // namespace brelm
