#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// How something that is only seen comes off a surface. The balls of the logic bounce by their RandomReflectCurve.
class IReflectBehavior {
 public:
  virtual ~IReflectBehavior() = default;
  /// Answers the new direction.
  virtual Vector3 DoReflect(const Vector3& dir, float speed, float& resSpeed) = 0;
};

/// Keeps the speed, and chooses no direction.
class TaveshRandomBallReflect final : public IReflectBehavior {
 public:
  Vector3 DoReflect(const Vector3& /*dir*/, float speed, float& resSpeed) override {
    resSpeed = speed;
    return {};
  }
};

}  // namespace brelm
