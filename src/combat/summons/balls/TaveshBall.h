#pragma once
#include "combat/summons/SummonItem.h"

namespace brelm {

class TaveshBallAI;

/// One of a hero's balls. It hurts whom it touches, each of them once in each of its states.
class TaveshBall : public SummonItem {
 public:
  SummonAIType m_type() const override { return SummonAIType::TaveshQiu; }
  /// An event for its AI, with the life time that it has from now on in a box.
  void TrickInput(int reson, const std::string& strParam, const Ptr<Object>& ob) override;
  void OnCollideActor(SceneActor* actor, bool isStay) override;
  TaveshBallAI& m_BAI() const;

  /// Its place among its summoner's balls, the oldest first.
  int m_teamID = 0;

 protected:
  Ptr<SummonAI> CreateAI() override;
  void LifeEnd() override;
};

}  // namespace brelm
