#pragma once
#include "resources/preload/PreloadProvider.h"

namespace brelm {

/// Keeps tasks of every class ready, so that a tree which no map has announced is not made from nothing in a fight.
/// It names no asset: the tasks wait in the tree runtime.
class BehaviorTaskPreloadProvider : public PreloadProvider {
 public:
  /// Idle tasks of each class.
  static constexpr int PreNum = 120;

  void Collect(PreloadResourceCollector& collector, const PreloadContext& ctx, bool isGameStart) override;
  bool IsEnable(const PreloadContext&) const override { return true; }
  bool CheckNeedLoadWhenGameStart() const override { return true; }
};

}  // namespace brelm
