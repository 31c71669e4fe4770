#pragma once
#include <unordered_map>

#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace brelm {

/// The paths of curved bullets, each measured once: 1001 places along the curve with the length up to them.
class BulletBezierMgr : public TCoreSystem<BulletBezierMgr> {
 public:
  struct LengthToPosInfo {
    int m_index = 0;
    VInt3 m_pos;
    VInt m_length;
    /// The part of the whole path; `MaxValue` on a path without length.
    VInt m_ratio;
  };

  void Init() override {}
  void Release() override { m_lengthToPosDic.clear(); }

  /// From control points "x,y,z" in thousandths; one with fewer numbers is left out. A known path stays as it is.
  void InitBulletPathByID(int bulletID, const List<std::string>& paths);
  /// The first place from the index on that lies at least so far along, or else the last. Zero for an unknown path.
  LengthToPosInfo GetCurPosInfo(int bulletID, VInt length, int startIndex) const;

 private:
  std::unordered_map<int, List<LengthToPosInfo>> m_lengthToPosDic;
};

}  // namespace brelm
