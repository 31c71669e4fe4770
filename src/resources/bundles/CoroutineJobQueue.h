#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// The loads that wait for their turn.
class CoroutineJobQueue : public TSingleton<CoroutineJobQueue> {
 public:
  /// Nothing waits and nothing is under way.
  bool IsAllJobHandleComplete() const;
};

}  // namespace brelm
