#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt3.h"

namespace brelm {

/// Lets the crowd push its owner out of those who overlap it. Only the strongest of them push, and only if they are at
/// least as strong as the owner. A monster that flies into another may knock that one up too.
class ActorShoveComponent : public SceneActorComponent {
 public:
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override {}
  void OnActorInSight() override;
  void OnActorOutSight() override;
  /// Works out the push.
  void UpdateLogic(VInt deltaTime) override;

  /// Chooses the pushers among those whom the owner touches.
  void OnCollideActor(const List<SceneActor*>& collideActors);
  /// A routed monster is not held up.
  void HandleCollapse() { m_useShove = false; }
  /// The displacement of this frame, and whether there is one. Only logic calls move it on, once per frame.
  bool GetShoveVec(VInt deltaTime, VInt3& shoveVec, bool isLogic);
  /// The knock-on.
  static void GetSecondFloatAttackedInfo(SceneActor* attackeder, SceneActor* attacker);

  int m_shovePriority = 0;

 private:
  enum class Verdict { Never, Always, ByPriority };

  static int GetShovePriority(SceneActor* actor);
  bool CanBeShoved() const;
  Verdict Judge(SceneActor* other) const;
  void Press(SceneActor* other, bool isLogic);

  List<LifePtr<SceneActor>> m_colliderActors;
  bool m_useShove = true;
  /// A card or a driven vehicle is among those it touches.
  bool m_shovedByHero = false;
  bool m_disableShoveState = false;
  VInt3 m_curShoveDir;
  VInt m_curShoveSpeed;
  int m_nframe = -1;
  VInt3 m_curDeltaShove;
};

}  // namespace brelm
