#pragma once

#include "Ground.h"

namespace brelm {

enum class eResultInfo : int32_t {
  Result_Success,
  Result_Fail,
  Result_Cancel,
  Result_Login_SDK_Fail,
  Result_SDK_Param,
  Result_SDK_Timeout,
  Result_SDK_Server_Fail,
  Result_Create_Order_Fail,
  Result_Pay_Cancel,
  Result_Pay_Server_Fail,
  Result_GameCenter_Fail,
  Result_Account_Has_Bind
};

/// What a login at the account service has brought.
struct BrelmTokenData {
  eResultInfo m_eErrorCode = eResultInfo::Result_Success;
  std::string m_strErrorInfo, m_strChannel, m_strOpenID, m_strBrelmOpenID, m_strBrelmToken, m_strTime, m_strKeyIndex,
      m_brbindNum, m_strRoleInfo, m_strEncryptAppName;
};

enum class eLoginInfo : int32_t { Login_Type };
using LoginData = OrderedMap<eLoginInfo, std::string>;
using OnLoginCallBackHandler = Delegate<void(const BrelmTokenData&)>;
using OnSwitchAccountCallBackHandler = Delegate<void(const std::string&)>;

/// Ways of logging in.
struct BrSDKParam {
  static constexpr char m_strLoginAuto[] = "auto", m_strQV[] = "qv";
};

}  // namespace brelm
