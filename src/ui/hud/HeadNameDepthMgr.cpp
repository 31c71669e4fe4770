/*
 * Keeps a record for each registered actor of where he stands from the camera on the ground, and
 * numbers those who overlap by distance. Records are created by id and updated with new positions;
 * RefreshDepthSort then works only from what the last updates left in them. Its result is each
 * record's sort index, which stays at kUnsorted for whoever is far off or stands alone.
 */
#include "ui/hud/HeadNameDepthMgr.h"

#include <cmath>

namespace brelm {
namespace {

constexpr float kSortedWithinSq = 1600, kOverlapWithinSq = 10;

}  // namespace

Ptr<HeadNameDepthVo> HeadNameDepthMgr::CreateHeadNameDepthVo(int64_t id) {
  const auto record = m_dic[id] = make<HeadNameDepthVo>();
  record->Init(id);
  record->m_sortIndex = m_dic.count();
  return record;
}

void HeadNameDepthMgr::ReleaseHeadNameDepthVo(const Ptr<HeadNameDepthVo>& record) {
  if (!record) return;
  // A newer record may have taken the same id and must stay. This comes before Release, which sets
  // the id to 0.
  if (m_dic.valueOr(record->m_actorSerialID, nullptr) == record) m_dic.remove(record->m_actorSerialID);
  record->Release();
}

void HeadNameDepthMgr::UpdateHeadNameDepthVo(int64_t id, const Vector3& cameraPos, const Vector3& actorPos) {
  if (const Ptr<HeadNameDepthVo>* record = m_dic.get(id)) (*record)->Update(cameraPos, actorPos);
}

void HeadNameDepthMgr::RefreshDepthSort() {
  m_prepareList.clear();
  for (const auto& [id, record] : m_dic) {
    record->m_sortIndex = HeadNameDepthVo::kUnsorted;
    if (record->m_disSq < kSortedWithinSq) m_prepareList.add({record.get(), std::sqrt(record->m_disSq), false});
  }
  m_prepareList.sort([](const Candidate& a, const Candidate& b) { return a.distance < b.distance; });

  // Two who overlap are about equally far, so each looks only at his neighbours in this order, until he finds one.
  const float reach = std::sqrt(kOverlapWithinSq);
  const int count = m_prepareList.count();
  int nextIndex = 0;
  for (int i = 0; i < count; ++i) {
    Candidate& one = m_prepareList[i];
    for (const int step : {1, -1}) {
      for (int j = i + step; !one.overlaps && j >= 0 && j < count; j += step) {
        Candidate& other = m_prepareList[j];
        // Two actors are at least as far apart as their distances from the camera differ, so
        // nobody further on in this direction can overlap. With distances 5, 6 and 20 the third is
        // never compared; if the first two overlap they get 0 and 1.
        if (std::abs(other.distance - one.distance) > reach) break;
        if ((other.record->m_disVec - one.record->m_disVec).lengthSquared() < kOverlapWithinSq)
          one.overlaps = other.overlaps = true;
      }
    }
    if (one.overlaps) one.record->m_sortIndex = nextIndex++;
  }
}

}  // namespace brelm
