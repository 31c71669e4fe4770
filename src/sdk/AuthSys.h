#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

enum class LoginErrorType : int32_t {
  Suc,
  BrSDK_TOKEN_NULL,
  BrSDK_LOGIN_FAIL,
  CLOSE_REGISTER,
  CS_PROXY_AUTH_FAIL,
  TCP_CONNECT_FAIL,
  GET_DIR_FAIL,
  WHITE_LIST_REJECT,
  BAN_USER,
  TIME_OUT,
  PROXY_URL_ERROR,
  LOGIN_CANCEL,
  LOGIN_NET_ERROR,
  LOGIN_OTHER_ERROR,
  CREATE_ROLE_FULL,
  IOS_PROFILE_ERROR,
  DIR_UNAVAILABLE
};

/// Logs the player in to the game server.
class AuthSys : public TCoreSystem<AuthSys> {
 public:
  bool IsLogin() const;
  bool IsLoginToSvr() const;

  void Init() override;
};

}  // namespace brelm
