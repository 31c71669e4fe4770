#pragma once
#include <optional>

#include "core/systems/TCoreSystem.h"
#include "sdk/LoginErrorType.h"

namespace brelm {

/// How far the player is logged in: first at the account service, which brings the zones, then in the chosen zone. It
/// hears of both from the network, tells the scripts, and tells the player what has gone wrong.
class AuthSys : public TCoreSystem<AuthSys> {
 public:
  /// A failure takes neither back.
  bool IsLogin() const { return m_loginSuc; }
  bool IsLoginToSvr() const { return m_loginSvrSuc; }

  /// Enters the chosen zone: once the zones are there, not while a link is being made, and once in three seconds.
  void LoginToServer();
  /// Out of the zone and out of the account.
  void SwitchGameAccount();

  void Init() override;
  void Release() override;

 private:
  void LoginDirCB();
  void LoginToSvrSuc();
  static void OnLoginServerSuc();
  void LoginFailTips(LoginErrorType error);
  void LoginSvrFailTips(LoginErrorType error);
  void LoginLimit();

  bool m_loginSuc = false, m_loginSvrSuc = false;
  /// Since the last time in a zone, over all runs.
  int m_LoginFailTimes = 0;
  /// None until the first, which is never too early.
  std::optional<double> m_lastLoginToSvrTime;
};

}  // namespace brelm
