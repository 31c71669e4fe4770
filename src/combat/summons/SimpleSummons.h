// The summons that do not move by themselves.
#pragma once
#include "combat/summons/SummonAI.h"
#include "combat/summons/SummonItem.h"

namespace brelm {

/// Has one attack entry for its whole life.
class SingleAttackSummonAI : public SummonAI {
 public:
  SingleAttackSummonAI();
  ~SingleAttackSummonAI() override;
  void ReSet() override;

  /// None when the skill has no such attack.
  Ptr<CAttackedInfo> m_attInfo;

 protected:
  void Init() override;
};

/// Goes with its summoner.
class SuicideBomberAI : public SingleAttackSummonAI {
 public:
  void UpdateLogic(VInt deltaTime, int frame) override;
};

/// The summoner's own body, unseen, hurting whom it touches at every touch.
class SuicideBomber : public SummonItem {
 public:
  SummonAIType m_type() const override { return SummonAIType::SuicideBomber; }
  void OnCollideActor(SceneActor* actor, bool isStay) override;

 protected:
  Ptr<SummonAI> CreateAI() override { return make<SuicideBomberAI>(); }
};

/// Lies at a random place of the area that the map has for the skill, and touches only while its attack lasts.
class RandomPosFXAI : public SingleAttackSummonAI {
 public:
  void SetTarget(const Ptr<SceneObject>& target) override;
  void UpdateLogic(VInt deltaTime, int frame) override;

 protected:
  void Init() override;

 private:
  void SetPosition();
};

/// Something that comes down somewhere in an area and hurts each enemy there once.
class RandomPosFX : public SummonItem {
 public:
  SummonAIType m_type() const override { return SummonAIType::RandomPosFX; }
  void OnCollideActor(SceneActor* actor, bool isStay) override;

 protected:
  Ptr<SummonAI> CreateAI() override { return make<RandomPosFXAI>(); }
};

}  // namespace brelm
