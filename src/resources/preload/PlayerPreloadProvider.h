#pragma once
#include "resources/preload/PreloadProvider.h"

namespace brelm {

/// The models and skills of the player's team or, in a lockstep battle, of everybody's cards.
class PlayerPreloadProvider : public PreloadProvider {
 public:
  void Collect(PreloadResourceCollector& collector, const PreloadContext& ctx, bool isGameStart) override;
};

}  // namespace brelm
