#pragma once

#include "Ground.h"

namespace brelm {

enum class eResultInfo {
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

/// How a request to the account service has ended.
struct BrSDKResult {
  eResultInfo m_eErrorCode = eResultInfo::Result_Success;
  std::string m_strErrorInfo;
};

/// Of a login. Success without a token means that the answer was lost or could not be read.
struct BrelmTokenData : BrSDKResult {
  std::string m_strChannel, m_strOpenID, m_strBrelmOpenID, m_strBrelmToken, m_strTime, m_strKeyIndex, m_brbindNum;
  /// The account's roles by zone, as JSON.
  std::string m_strRoleInfo;
  std::string m_strEncryptAppName;
};

using BrSDKBindAccount = BrSDKResult;

struct BrelmPayData : BrSDKResult {
  std::string m_strOrderID;
};

enum class eLoginInfo { Login_Type };
using LoginData = OrderedMap<eLoginInfo, std::string>;

using OnLoginCallBackHandler = Delegate<void(const BrelmTokenData&)>;
using OnSwitchAccountCallBackHandler = Delegate<void(const std::string&)>;
using OnLoginBindAccount = Delegate<void(const BrSDKBindAccount&)>;
using OnPayCallBackHandler = Delegate<void(const BrelmPayData&)>;

/// The ways to log in.
struct BrSDKParam {
  static constexpr char m_strLoginAuto[] = "auto", m_strLoginZuvo[] = "zuvo", m_strLoginTalkora[] = "talkora";
  static constexpr char m_strLoginGuest[] = "guest", m_strLoginFaceBook[] = "facebook", m_strLoginGoogle[] = "google";
  static constexpr char m_strLoginGameCenter[] = "gamecenter", m_strLoginApple[] = "apple", m_strDebug[] = "debug";
  static constexpr char m_strDefault[] = "default", m_strPLIX[] = "plix", m_strQV[] = "qv";
};

}  // namespace brelm
