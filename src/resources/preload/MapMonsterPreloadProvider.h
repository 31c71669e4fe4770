#pragma once
#include "resources/preload/PreloadProvider.h"

namespace brelm {

struct ReqMap;

/// Everything that the file of a map brings with it: monsters, NPCs, triggers, drops and guides.
class MapMonsterPreloadProvider : public PreloadProvider {
 public:
  void SetReqMap(const Ptr<ReqMap>& reqMap) { m_reqMap = reqMap; }
  void Collect(PreloadResourceCollector& collector, const PreloadContext& ctx, bool isGameStart) override;

 private:
  /// One collection.
  class Survey;

  Ptr<ReqMap> m_reqMap;
};

}  // namespace brelm
