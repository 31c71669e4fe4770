#pragma once
#include "combat/summons/bullets/FlyBulletAI.h"

namespace brelm {

/// Flies the curve of its row's control points and ends with it. The row's `ratio` gives the speed for each stretch of
/// the way; a stretch without length is a pause, whose "speed" is milliseconds.
class BezierBulletAI : public FlyBulletAI {
 protected:
  void InitData() override;
  /// The start holds the launch offset already; the rows are tuned to its counting twice.
  VInt3 GetNormalOffsetEndPos(const VInt3& offset) const override {
    return m_startPos + (m_launchOffset + offset).RotateEuler(m_startEulerAngel);
  }
  void UpdateBulletPos(VInt deltaTime) override;

 private:
  struct Progress {
    VInt length;
    int posIndex = 0, ratioIndex = 0;
    VInt nextStartMoveTime = VInt::negativeOne;
  };

  void SetBezierFrameSplitPos(VInt deltaTime, const Progress& before);
  void UpdateSpeed(VInt ratio);

  Progress m_progress;
};

}  // namespace brelm
