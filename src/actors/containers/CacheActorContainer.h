#pragma once
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

class SceneActor;

enum class CacheActorType { HeadName, SyncPeerless };

struct CacheActor {
  CacheActorType cacheType;
  int64_t m_SerialID;
  LifePtr<SceneActor> m_actor;
};

/// Actors that somebody has hidden and will show again, also those who have lost their models meanwhile.
class CacheActorContainer final : public BaseActorContainer {
 public:
  void AddCacheActor(const CacheActor& record) { m_cacheActorList.add(record); }
  void RemoveCacheActorBySerialID(int64_t serialID) {
    m_cacheActorList.removeIf([&](const CacheActor& one) { return one.m_SerialID == serialID; });
  }
  void RemoveCacheActorByCacheType(CacheActorType cacheType) {
    m_cacheActorList.removeIf([&](const CacheActor& one) { return one.cacheType == cacheType; });
  }
  List<CacheActor> GetCacheActorListByCacheType(CacheActorType cacheType) const {
    List<CacheActor> records = m_cacheActorList;
    records.removeIf([&](const CacheActor& one) { return one.cacheType != cacheType; });
    return records;
  }

  void Clear() override { m_cacheActorList.clear(); }

 private:
  List<CacheActor> m_cacheActorList;
};

}  // namespace brelm
