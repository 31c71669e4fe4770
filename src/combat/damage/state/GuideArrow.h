#pragma once
#include "Ground.h"
#include "core/time/TimeCount.h"
#include "engine/math/Vector3.h"
#include "schema/enums/PointType.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm {

class SceneActor;

/// The arrow at the hero's feet that points to a place or to the boss. It hides where its goal is near and on the
/// screen.
class GuideArrow {
 public:
  /// Tells whether its models could be made.
  bool Show(PointType type, const Vector3& destination);
  void Hide();
  /// Late in every frame.
  void Update(const Vector3& ownerPosition);

  bool m_ArrowIsActive = false;
  /// During a Peerless attack or a scripted animation.
  bool m_CantShowArrow = false;

 private:
  void FollowBoss();
  bool IsTargetOnScreen() const;

  Ptr<Transform> m_CurrentArrow;
  PointType m_CurrentDesType = PointType::PT_NONE;
  Vector3 m_CurrentArrowDes;
  LifePtr<SceneActor> m_ArrowTarget;
  /// Squared.
  float m_CurrentMinArrowDistance = 0;
  TimeCount m_refreshArrowTargetCount{TimeCountType::ScaledNormal};
};

}  // namespace brelm
