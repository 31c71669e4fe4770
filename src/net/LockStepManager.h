#pragma once
#include "core/systems/TSingleton.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

/// How far a lockstep battle has come.
enum class ENLockStepStage { None = 0, Enter = 1, LoadScene = 2, ReqState = 3, StateSync = 4, Run = 5 };

/// The battle that all its players' clients compute together.
class LockStepManager : public TSingleton<LockStepManager> {
 public:
  ENLockStepStage Stage = ENLockStepStage::None;

  /// The current map is a lockstep map.
  static bool isLockStepServer() { return CacheLuaVariable::Shared().m_isLockStepServer; }
};

}  // namespace brelm
