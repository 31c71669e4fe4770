#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Logs the player in to the game server.
class AuthSys : public TCoreSystem<AuthSys> {
 public:
  bool IsLoginToSvr() const;

  void Init() override;
};

}  // namespace brelm
