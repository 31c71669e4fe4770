#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Lets a scene object trail another: it waits while the target is near, walks after it, and jumps when it has fallen
/// far behind. For the view alone; distances are those on the ground.
class FollowComponent : public Component {
 public:
  enum class EnumCurrentState { ECT_None, ECT_Idle, ECT_Follow };
  using Callback = Delegate<void()>;

  /// The follower's component, which is added if need be, after its `Init`.
  static Ptr<FollowComponent> AddFollowComponent(const Ptr<SceneObject>& follower, const Ptr<SceneObject>& target,
                                                 float baseFollowSpeed, float speedBonus, const Vector3& offset,
                                                 float maxIdleDistance, float minFollowDistance,
                                                 float maxFollowDistance, const Callback& fromIdleToFollow,
                                                 const Callback& fromFollowToIdle);
  /// It starts walking at `maxIdleDistance`, stops at `minFollowDistance`, and jumps at `maxFollowDistance`. The offset
  /// is in the target's own space.
  void Init(const Ptr<SceneObject>& target, float baseFollowSpeed, float speedBonus, const Vector3& offset,
            float maxIdleDistance, float minFollowDistance, float maxFollowDistance, const Callback& fromIdleToFollow,
            const Callback& fromFollowToIdle);
  void ChangeTarget(const Ptr<SceneObject>& target) { m_targetGB = target; }

  void onLateFrame() override;
  /// Without a callback, as it changes by itself.
  virtual void ChangeState(EnumCurrentState state) { m_currentState = state; }
  virtual bool CheckLegal() const { return static_cast<bool>(m_targetGB); }
  /// Each calls the callback that is named for the way out of its state.
  virtual void ChangeToIdle();
  virtual void ChangeToFollow();
  virtual Vector3 GetMoveDir() const;
  virtual float GetDistance() const;

  EnumCurrentState m_currentState = EnumCurrentState::ECT_None;

 protected:
  virtual void UpdateNoneState();
  virtual void UpdateIdleState();
  virtual void UpdateFollowState();

 private:
  Vector3 TargetPoint() const;

  Callback m_fromIdleToFollow, m_fromFollowToIdle;
  float m_maxIdleDistance = 0, m_minFollowDistance = 0, m_maxFollowDistance = 20;
  Ptr<SceneObject> m_targetGB;
  Vector3 m_offset;
  float m_followSpeed = 0;
};

}  // namespace brelm
