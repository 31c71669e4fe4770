#pragma once
#include "resources/preload/PreloadProvider.h"

namespace brelm {

/// The interface, effects and sounds that every battle or city needs.
class CommonResourcePreloadProvider : public PreloadProvider {
 public:
  void Collect(PreloadResourceCollector& collector, const PreloadContext& ctx, bool isGameStart) override;
  bool IsEnable(const PreloadContext&) const override { return true; }
  bool CheckNeedLoadWhenGameStart() const override { return true; }

 private:
  static void CollectFight(PreloadResourceCollector& collector);
  static void CollectBattleMode(PreloadResourceCollector& collector);
  /// Steps and hooves on the map's ground.
  static void CollectVoicePacks(PreloadResourceCollector& collector);
};

}  // namespace brelm
