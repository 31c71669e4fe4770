#pragma once
#include "Ground.h"

namespace brelm {

/// What the scripts last told about the current map, kept so that nobody asks them every frame.
struct CacheLuaVariable {
  static CacheLuaVariable& Current() { return processState<CacheLuaVariable>(); }

  /// The current battle runs frame by frame with the battle server.
  bool m_isLockStepServer = false;
};

}  // namespace brelm
