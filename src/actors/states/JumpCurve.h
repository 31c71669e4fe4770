#pragma once
#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneActor;

/// An upright arc between two points of the same height, which are given on the ground.
class Parabola {
 public:
  void Init(float x1, float z1, float x2, float z2, float apex) { InitByHeight(x1, z1, x2, z2, apex, 0); }
  /// `apex` counts from the base.
  void InitByHeight(float x1, float z1, float x2, float z2, float apex, float baseHeight);

  /// So far from the first point; it goes on below the base.
  float GetYValueByDis(float distance) const { return height - (distance - halfLen) * (distance - halfLen) / pMul2; }
  float GetYValueNoCorrect(float x, float z) const { return GetYValueByDis(GetTwoPointDistance(m_x, m_z, x, z)); }
  float GetYValue(float x, float z) const { return std::max(0.f, GetYValueNoCorrect(x, z)); }

  static float GetTwoPointDistance(float x1, float z1, float x2, float z2) {
    return Vector2{x2 - x1, z2 - z1}.length();
  }
  /// How far out the apex of an arc lies that passes through the landing height at that distance: on its way down or,
  /// with `isFront`, on its way up to a higher landing.
  static float GetRadius(float distance, float landingHeight, float apexHeight, float baseHeight, bool isFront);

 private:
  float m_x = 0, m_z = 0;
  float pMul2 = 1, halfLen = 0, height = 0;
};

/// The flight of a jump, at an even speed over the ground.
class JumpCurve {
 public:
  /// From where the actor is, which it then carries. Speed 0 is some times the actor's own.
  void Init(SceneActor* actor, const Vector3& endPoint, float speed);
  void Init(const Vector3& startPoint, const Vector3& endPoint, float speed);
  void Update(float deltaTime);
  void Release() { m_actor = nullptr; }

  Vector3 m_pos;
  /// Nearly there, and there.
  bool m_isLanding = false, m_jumpEnd = false;

 private:
  void InitParabola();

  Vector3 m_startPoint, m_endPoint;
  Vector2 m_moveDir;
  float m_speed = 0, m_moveTime = 0, m_moveMaxDis = 0;
  Parabola m_parabola;
  SceneActor* m_actor = nullptr;
};

}  // namespace brelm
