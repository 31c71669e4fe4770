#pragma once

#include "Ground.h"
#include "core/systems/TSingleton.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// Where an actor with a panel over his head stands from the camera, on the ground.
class HeadNameDepthVo : public Object {
 public:
  static constexpr int kUnsorted = -1;

  void Init(int64_t id) { m_actorSerialID = id; }
  void Release() {
    m_actorSerialID = 0;
    m_sortIndex = kUnsorted;
  }
  void Update(const Vector3& cameraPos, const Vector3& actorPos) {
    m_disVec = {actorPos.x - cameraPos.x, actorPos.z - cameraPos.z};
    m_disSq = m_disVec.lengthSquared();
  }

  int64_t m_actorSerialID = 0;
  Vector2 m_disVec;
  float m_disSq = 0;
  /// 0 is the nearest of all that overlap another.
  int m_sortIndex = kUnsorted;
};

/// Decides which name covers which where actors stand close together.
class HeadNameDepthMgr : public TSingleton<HeadNameDepthMgr> {
 public:
  /// Until the next sort its index is the number of records.
  Ptr<HeadNameDepthVo> CreateHeadNameDepthVo(int64_t id);
  /// None does nothing.
  void ReleaseHeadNameDepthVo(const Ptr<HeadNameDepthVo>& record);
  void UpdateHeadNameDepthVo(int64_t id, const Vector3& cameraPos, const Vector3& actorPos);
  /// Numbers those within 40 units that stand within about three of another, the nearest first.
  void RefreshDepthSort();

 private:
  struct Candidate {
    HeadNameDepthVo* record;
    float distance;
    bool overlaps;
  };

  OrderedMap<int64_t, Ptr<HeadNameDepthVo>> m_dic;
  /// Kept for its memory.
  List<Candidate> m_prepareList;
};

}  // namespace brelm
