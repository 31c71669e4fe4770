#pragma once
#include <atomic>

#include "engine/base/Ptr.h"

namespace brelm {

/// Switches of the network; any thread reads them.
struct NetHelper {
  static NetHelper& Shared() { return processState<NetHelper>(); }

  /// Every message of the battle link goes into the file log.
  std::atomic<bool> UDPLogEnable = true;
};

}  // namespace brelm
