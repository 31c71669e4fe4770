#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Loads object templates and lends out instances of them.
class PrefabLoaderManager : public TSingleton<PrefabLoaderManager> {
 public:
  /// Lets go of the templates that nothing uses.
  void ClearNoUse();
};

}  // namespace brelm
