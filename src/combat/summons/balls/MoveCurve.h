#pragma once
#include "math/VInt3.h"

namespace brelm {

/// A motion, as the offset from a point that its owner chooses. `Start` begins it anew.
///
/// Fixed-point products cut off, so the order of the factors in each step is part of the path.
class MoveCurve {
 public:
  virtual ~MoveCurve() = default;

  virtual VInt m_speed() const { return m_curSpeed; }
  virtual void UpdateSpeed(VInt speed) { m_curSpeed = speed; }
  virtual VInt3 m_dir() const { return m_curDir; }
  void SetDir(const VInt3& dir) { m_curDir = dir; }

  VInt3 GetLogicPosition() const { return m_curPos; }
  /// The offset at the last `Update`.
  virtual Vector3 GetPosition() const { return m_curViewPos; }

  virtual void UpdateLogic(VInt deltaTime) = 0;
  /// Every frame; outside lockstep battles it takes the step too.
  virtual void Update(float deltaTime);

 protected:
  void Restart(const VInt3& dir, VInt speed);

  VInt m_curSpeed;
  VInt3 m_curDir, m_curPos;
  Vector3 m_curViewPos;
};

/// Straight on.
class LinerCurve : public MoveCurve {
 public:
  void Start(const VInt3& dir, VInt speed) { Restart(dir, speed); }
  void UpdateLogic(VInt deltaTime) override;
};

/// Straight on, until its owner reports a surface that it runs into steeply enough.
class RandomReflectCurve : public MoveCurve {
 public:
  using ReflectCheckDelegate = Delegate<bool(VInt3& normal)>;

  /// Begins as if it had just bounced off that surface.
  void Start(const VInt3& dir, const VInt3& normal, VInt speed);
  void SetReflectCheck(ReflectCheckDelegate check) { m_rcheck = std::move(check); }
  void UpdateLogic(VInt deltaTime) override;

 private:
  ReflectCheckDelegate m_rcheck;
};

/// A zigzag: mirrored on a side normal after every cycle, first after half of one.
class LeftRightCurve : public MoveCurve {
 public:
  void Start(bool isLeft, const VInt3& dir, const VInt3& leftNormal, VInt cycle_t, VInt speed);
  void UpdateLogic(VInt deltaTime) override;

 private:
  VInt m_cycle, m_leftTime;
  VInt3 m_leftNormal;
  bool m_beCurLeft = false;
};

/// A throw that loses its way over the ground while it falls. Setting its speed or direction changes nothing.
class ParabolaCurve : public MoveCurve {
 public:
  void Start(VInt vSpeed, VInt hSpeed, const VInt3& dir, VInt verticalAcc);
  VInt m_speed() const override { return Velocity().magnitude(); }
  VInt3 m_dir() const override { return Velocity().normalized(); }
  Vector3 GetPosition() const override { return m_curPos.vec3(); }
  void UpdateLogic(VInt deltaTime) override;

 private:
  VInt3 Velocity() const { return VInt3::up * m_verticalSpeed + m_horizonDir * m_horizonSpeed; }

  VInt3 m_horizonDir;
  VInt m_verticalAcc, m_verticalSpeed, m_horizonSpeed;
};

/// Round a centre, in whole degrees. It stands still before `Start` and after `Stop`.
class CirleFollowCurve : public MoveCurve {
 public:
  void Start(const VInt3& center, const VInt3& forward, VInt radius, VInt speed);
  void Stop() { m_active = false; }
  void UpdateSpeed(VInt speed) override;
  void UpdateLogic(VInt deltaTime) override;
  void Update(float deltaTime) override;

 private:
  VInt3 m_center, m_sForward;
  /// Turns in a second, and the degrees so far.
  VInt m_radius, m_angleSpeed, m_curAngle;
  bool m_active = false;
};

}  // namespace brelm
