#pragma once

#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What the player sees before the game begins: the intro, once in a run, and the login window.
class LoginSys : public TCoreSystem<LoginSys> {
 public:
  /// The scene of the login is there. The parameters mean nothing.
  void InLogin(const Ptr<Object>& param1, const Ptr<Object>& param2);
  void OutLogin();

  void Init() override {}
  void Release() override { m_needPlayMovie = true; }

 private:
  bool m_needPlayMovie = true;
};

}  // namespace brelm
