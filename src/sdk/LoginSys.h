#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Everything that the player sees before the game begins.
class LoginSys : public TCoreSystem<LoginSys> {
 public:
  /// Begins with the intro or the login window. The parameters mean nothing.
  void InLogin(const Ptr<Object>& param1, const Ptr<Object>& param2);
  void OutLogin();

  void Init() override;
};

}  // namespace brelm
