#pragma once
#include "Ground.h"
#include "math/VInt.h"

namespace brelm {

/// The flight of a staggered body: a rise that the blow's own deceleration ends, a fall by common gravity, and a way
/// along the ground that friction or its limit ends.
class HardPhysical {
 public:
  struct Curve {
    VInt verticalSpeed, horizonSpeed, verticalFix, horizonFix, maxHeight, startHeight, maxHorizon, horizonFixStep;
  };

  void InitHardCurveData(const Curve& curve);
  void Update(VInt deltaTime);
  void Reset() { *this = {}; }
  void AddSpeed(VInt up, VInt horizontal);
  /// A victim that blows do not move keeps its vertical speed.
  void UpdateSpeed(VInt vertical, VInt horizontal, bool ignoresHitMove = false);
  void AddGAndGroundF(VInt g, VInt hf, VInt fix);

  VInt m_verticalSpeed, m_yAddSpeed, m_height, m_fMaXHeight;
  VInt m_horizonSpeed, m_hAddSpeed, m_hAddSpeedFixStep, m_horizonDis, m_fMaxHorize;
  /// What the last update has changed.
  VInt m_deltaHeight, m_deltaHorizonDis;
  /// The curve's own time scale.
  VInt m_updateSpeed = VInt::One;
  bool m_ignoreFall = false;

 private:
  void UpdateHeight(VInt time);
  void UpdateDistance(VInt time, bool wasGrounded);
};

}  // namespace brelm
