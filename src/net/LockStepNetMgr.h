#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The link to the battle server.
class LockStepNetMgr : public TCoreSystem<LockStepNetMgr> {
 public:
  bool CheckConnected() const;
  void OnDisconnect();

  void Init() override;
};

}  // namespace brelm
