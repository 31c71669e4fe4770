#pragma once
#include <optional>

#include "combat/summons/bullets/FlyBulletAI.h"

/// The bullets that go more or less straight at something.
namespace brelm {

/// Flies a parabola, which is a straight line when the row has no gravity.
class ThrownBulletAI : public FlyBulletAI {
 protected:
  void UpdateBulletPos(VInt deltaTime) override;
  /// The way from the start after so much time, along a direction over the ground.
  VInt3 Offset(const VInt3& dir, VInt time) const;
  void FaceAlong(const VInt3& dir);
};

/// Launched where the shooter looks, by the row's two angles.
class NoTargetBulletAI : public ThrownBulletAI {
 protected:
  void SetTargetAndEndPos() override;
  void InitLogic() override;
  void UpdateBulletPos(VInt deltaTime) override;
  std::optional<Vector3> InitWarningPos() override { return (m_startActorPos + m_hitPosOffset).vec3(); }
};

/// Thrown so that it passes through the place where its target stood at the shot. No target, no bullet.
class HasTargetBulletAI : public ThrownBulletAI {
 protected:
  void InitLogic() override;
  std::optional<Vector3> InitWarningPos() override;

 private:
  /// False when there is no way to go over the ground, or no speed.
  bool CalculateVerticalSpeed();
};

/// Heads for its target at every step, and goes when that dies.
class FollowTargetBulletAI : public FlyBulletAI {
 protected:
  void InitLogic() override;
  void UpdateBulletPos(VInt deltaTime) override;
  std::optional<Vector3> InitWarningPos() override;

 private:
  /// The places of this step at which it may touch somebody.
  void SetFollowSplitPos(VInt deltaTime, VInt maxDis, const VInt3& dir);
};

}  // namespace brelm
