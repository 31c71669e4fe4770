#pragma once
#include "math/VInt3.h"

namespace engine {
class Transform;
}

namespace brelm {

/// Twelve sectors of 30 degrees around an actor, clockwise from its front.
enum class RayCastDir {
  Forward,
  ForwardRight,
  RightForward,
  Right,
  RightBack,
  BackRight,
  Back,
  BackLeft,
  LeftBack,
  Left,
  LeftForward,
  ForwardLeft,
};

/// What the ray of one sector has met.
struct RaycastResultData {
  bool m_isHit = false;
  Ptr<Transform> m_hitTrans;
  VInt3 m_dir, m_normal, m_hitPoint;
  /// From the actor's centre.
  VInt m_hitDis;
  /// The game frame of the cast; 0 asks for a new one.
  int m_checkFrame = 0;
};

/// Feels for the scene around one actor, cheaply: a direction counts as its sector, a query is a fan of three rays, and
/// each ray is cast at most once per game frame. In lockstep battles it finds nothing: physics differ between devices.
class LowQualityRaycastTool {
 public:
  /// Sets the tool's position and forward; called once per game frame, when they are needed.
  using RefreshCallback = Delegate<void(LowQualityRaycastTool&)>;
  /// Good until the tool's next query.
  using Hits = List<const RaycastResultData*>;

  /// The model and its direct children are not found.
  void Init(VInt radius, const RefreshCallback& refreshCallback, const Ptr<Transform>& modelNode);
  void Release() { m_refreshPositionAndForwardCallBack = nullptr; }
  void Clear();
  void SetPositionAndForward(const VInt3& position, const VInt3& forward);
  void RefreshPositionAndForward();

  RayCastDir GetDirType(const VInt3& dir);
  static int64_t GetRaycastID(RayCastDir dirType, int layerMask);
  /// Whether the ray of that sector, or of one of its two neighbours, hits within the distance.
  bool RaycastDir(RayCastDir dirType, int layerMask, VInt dis) {
    return !RaycastDir(dirType, layerMask, dis, 1).empty();
  }
  bool RaycastDir(const VInt3& dir, int layerMask, VInt dis) { return RaycastDir(GetDirType(dir), layerMask, dis); }
  /// The hits of the sector and of those `dirOffset` to its left and to its right, in this order.
  const Hits& RaycastDir(RayCastDir dirType, int layerMask, VInt dis, int dirOffset);

 private:
  void Cast(RayCastDir dirType, int layerMask, VInt length, RaycastResultData& result) const;
  bool Counts(const RaycastResultData& result, VInt dis) const;

  VInt3 m_position, m_forward = VInt3::forward;
  int m_setPositionAndFrowardFrame = 0;
  VInt m_radius = VInt::PointFive, m_rayLength = VInt::Raw(45000);
  RefreshCallback m_refreshPositionAndForwardCallBack;
  Ptr<Transform> m_selfTrans;
  OrderedMap<int64_t, RaycastResultData> m_raycastResultCacheDic;
  Hits m_hits;
};

}  // namespace brelm
