#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Loads assets from bundles, the urgent ones first.
class ResLoaderManager : public TSingleton<ResLoaderManager> {
 public:
  /// Drops all that is waiting or loaded, for a restart.
  void RestartClear();
};

}  // namespace brelm
