#pragma once
#include "math/VInt3.h"
#include "math/geometry/VRect.h"

namespace brelm {

/// Shapes on the ground, by which battle logic decides hits. Heights do not count, and touching is enough.
///
/// A box lies around `posB`, `halfHeight` along its direction `up` and `halfWidth` across. A sector has its apex at
/// `posB`, the radius `rB`, the axis `forward` and an opening of `angle` degrees. Directions have length 1.
class Collision2DUtil {
 public:
  static bool CheckCircleCircle(const VInt3& posA, VInt rA, const VInt3& posB, VInt rB);
  static bool CheckCircleObb(const VInt3& posA, VInt rA, const VInt3& posB, const VInt3& up, VInt halfWidth,
                             VInt halfHeight);
  static bool CheckPointObb(const VInt3& posA, const VInt3& posB, const VInt3& up, VInt halfWidth, VInt halfHeight);
  static bool CheckCircleSector(const VInt3& posA, VInt rA, const VInt3& posB, VInt rB, const VInt3& forward,
                                VInt angle);
  /// Unlike the others: `angle` counts to either side of the axis, and the distance is that in space.
  static bool CheckPointSector(const VInt3& posA, const VInt3& posB, VInt rB, const VInt3& forward, VInt angle);

  // For battles that no other client follows
  static bool CheckCircleObb(const Vector3& posA, float rA, const Vector3& posB, const Vector3& up, float halfWidth,
                             float halfHeight);
  static bool CheckCircleSector(const Vector3& posA, float rA, const Vector3& posB, float rB, const Vector3& forward,
                                float angle);

  // ---- The rectangle around a shape, to ask the map who is near

  static VRect GetCircleRect(const VInt3& pos, VInt radius) { return {pos.xz(), VInt2(radius, radius)}; }
  static VRect GetObbRect(const VInt3& pos, const VInt3& up, VInt halfWidth, VInt halfHeight);
  static VRect GetSectorRect(const VInt3& pos, VInt radius, const VInt3& forward, VInt angle);

  /// The quadrant, 1 to 4 with the clock from (+, +). 0 counts as positive.
  static int GetCoordArea(VInt x, VInt z) { return x >= 0 ? (z >= 0 ? 1 : 2) : (z < 0 ? 3 : 4); }
};

}  // namespace brelm
