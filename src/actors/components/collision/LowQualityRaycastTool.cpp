#include "actors/components/collision/LowQualityRaycastTool.h"

#include "actors/GameActorMgr.h"
#include "actors/components/collision/OneWayWall.h"
#include "core/time/LockStep.h"
#include "engine/physics/PhysicsQuery.h"

namespace brelm {
namespace {

constexpr int kSectors = 12, kSectorDegrees = 30;

RayCastDir sectorBeside(RayCastDir sector, int steps) {
  return static_cast<RayCastDir>(((static_cast<int>(sector) + steps) % kSectors + kSectors) % kSectors);
}

}  // namespace

void LowQualityRaycastTool::Init(VInt radius, const RefreshCallback& refreshCallback, const Ptr<Transform>& modelNode) {
  m_radius = radius;
  m_rayLength = VInt::Max(4, radius * 9);
  m_refreshPositionAndForwardCallBack = refreshCallback;
  m_selfTrans = modelNode;
  m_setPositionAndFrowardFrame = 0;
}

void LowQualityRaycastTool::Clear() {
  m_hits.clear();
  m_raycastResultCacheDic.clear();
}

void LowQualityRaycastTool::SetPositionAndForward(const VInt3& position, const VInt3& forward) {
  m_position = position;
  m_forward = forward;
  m_setPositionAndFrowardFrame = GameActorMgr::Instance()->m_gameFrame;
}

void LowQualityRaycastTool::RefreshPositionAndForward() {
  if (m_setPositionAndFrowardFrame != GameActorMgr::Instance()->m_gameFrame && m_refreshPositionAndForwardCallBack) {
    m_refreshPositionAndForwardCallBack(*this);
  }
}

RayCastDir LowQualityRaycastTool::GetDirType(const VInt3& dir) {
  // The raw cosines of the borders between the sectors: 15 degrees, 45, and so on.
  constexpr int64_t kBorders[] = {9659, 7071, 2588, -2588, -7071, -9659};
  RefreshPositionAndForward();
  const int64_t cosine = VInt3::Dot(m_forward, dir).i;
  const auto steps = static_cast<int>(std::ranges::count_if(kBorders, [&](int64_t border) { return cosine < border; }));
  const bool isRight = m_forward.z * dir.x - m_forward.x * dir.z >= VInt::zero;
  return sectorBeside(RayCastDir::Forward, isRight ? steps : -steps);
}

int64_t LowQualityRaycastTool::GetRaycastID(RayCastDir dirType, int layerMask) {
  return static_cast<int64_t>(dirType) << 32 | static_cast<uint32_t>(layerMask);
}

const LowQualityRaycastTool::Hits& LowQualityRaycastTool::RaycastDir(RayCastDir dirType, int layerMask, VInt dis,
                                                                     int dirOffset) {
  m_hits.clear();
  if (LockStep::IsOn()) return m_hits;

  VInt length = m_rayLength;
  if (dis > m_rayLength - m_radius * 2) {
    length = m_radius * 2 + dis * 1.5f;
    m_raycastResultCacheDic[GetRaycastID(dirType, layerMask)].m_checkFrame = 0;
  }
  RefreshPositionAndForward();
  const int frame = GameActorMgr::Instance()->m_gameFrame;
  for (const int steps : {0, -dirOffset, dirOffset}) {
    const RayCastDir sector = sectorBeside(dirType, steps);
    RaycastResultData& result = m_raycastResultCacheDic[GetRaycastID(sector, layerMask)];
    if (std::exchange(result.m_checkFrame, frame) != frame) Cast(sector, layerMask, length, result);
    if (Counts(result, dis)) m_hits.add(&result);
  }
  return m_hits;
}

void LowQualityRaycastTool::Cast(RayCastDir dirType, int layerMask, VInt length, RaycastResultData& result) const {
  result.m_dir = m_forward.RotateY(static_cast<int>(dirType) * kSectorDegrees);
  // From the actor's back, so that what touches its front is found too.
  const Ray ray((m_position - result.m_dir * m_radius).vec3(), result.m_dir.vec3());
  const PhysicsHit hit =
      PhysicsQuery::ray(ray, length.scalar(), {.layers = static_cast<uint32_t>(layerMask), .ignoreTriggers = true});
  result.m_isHit = hit.collider && !isBackOfOneWayWall(*hit.collider, hit.normal);
  result.m_hitTrans = result.m_isHit ? hit.collider->transform() : nullptr;
  if (!result.m_isHit) return;
  result.m_hitDis = VInt(hit.distance) - m_radius;
  result.m_normal = VInt3(hit.normal);
  result.m_hitPoint = VInt3(hit.point);
}

bool LowQualityRaycastTool::Counts(const RaycastResultData& result, VInt dis) const {
  if (!result.m_hitTrans || result.m_hitDis > dis) return false;
  return !m_selfTrans || (result.m_hitTrans != m_selfTrans && result.m_hitTrans->parent() != m_selfTrans);
}

}  // namespace brelm
