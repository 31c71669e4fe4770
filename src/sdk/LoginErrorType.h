#pragma once

#include "Ground.h"

namespace brelm {

/// Why a login has failed; what the events `PlayerLoginFail` and `PlayerLoginToSvrFail` carry.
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

}  // namespace brelm
