#pragma once
#include "map/MapPoint.h"

namespace brelm {

class SceneActor;

/// Actors are made from points, so a trigger that brings some lets its own point pass for theirs. Its kind, id and
/// level come back when this goes.
class BorrowedPoint {
 public:
  explicit BorrowedPoint(const Ptr<ReqMapItem>& point, PointType as = PointType::PT_Monster);
  ~BorrowedPoint();
  BorrowedPoint(const BorrowedPoint&) = delete;

  SceneActor* Create() const;
  /// For good. Each is "x,y,z"; anything else leaves it as it is.
  static void Move(ReqMapItem& point, std::string_view position, std::string_view rotation);

 private:
  const Ptr<ReqMapItem> m_point;
  const int m_type, m_id, m_level;
};

}  // namespace brelm
