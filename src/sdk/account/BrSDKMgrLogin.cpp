/*
 * Turns the device's result text into a request to the account service, and the service's reply
 * into a result for the callbacks. Login and SetAccountBinding first note in m_eHttpCallBack what
 * the next device result is for, because that text does not say it, and then ask the device. Its
 * answer arrives in LoginCallBack, which ends the attempt in OnDeviceRefused or OnTooFewPieces, or
 * sends a request. The debug, guest and Game Center ways build the same kind of text and enter
 * there too. The reply goes to OnLoginReply or OnBindReply with the state as it was at sending.
 */
#include "core/files/JsonMgr.h"
#include "core/settings/Constants.h"
#include "engine/data/Json.h"
#include "engine/device/DeviceActions.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/account/CHttp.h"

namespace brelm {
namespace {

// Goes out as "ver" with logins and bindings; the order requests send m_strSDKVer instead.
constexpr char kLoginProtocol[] = "2.4.3";

// A count and not a flag: a reply compares the count at its sending with the present one, so a
// logout is noticed even when another login has begun since.
struct Logouts {
  int count = 0;
};

/// None, and a complaint, when the data name no way to log in.
const std::string* loginTypeIn(const LoginData& loginData, void (*complain)(std::string_view)) {
  const std::string* type = loginData.get(eLoginInfo::Login_Type);
  if (!type)
    complain(loginData.empty() ? "BrelmSDK:没有填入登录类型字段0.自动；1.Zuvo；2.Talkora；3.游客"
                               : "BrelmSDK:没有填入登录类型字段Login_Type");
  return type;
}

/// A reply as the log may show it. It need not be well-formed, so it is cut rather than edited.
std::string withoutToken(const std::string& reply) { return reply.substr(0, reply.find("br_token")); }

/// The service's "result", unless the reply is a time-out or cannot be read. `take` reads on after a "0".
BrSDKResult verdictOf(HttpType kind, const std::string& reply, const Delegate<void(const Json&)>& take) {
  // Everything from the first "br_token" on is cut: {"result":"0","br_token":"x"} is logged as
  // {"result":"0"," and a reply without that word is logged whole.
  const std::string shown = withoutToken(reply), request = concat(shown, "url:", BrelmSDKTools::GetPath(kind));
  const bool isLogin = kind == HttpType::m_nLogin;
  // Both markers for a lost reply are compared with the whole text before it is parsed, and both
  // end as Result_SDK_Timeout.
  if (reply == BrelmSDKTools::kNoAnswer) {
    Log::error("BrelmSDK:登录SDK成功--验证连接超时" + shown);
    return {eResultInfo::Result_SDK_Timeout, "验证连接超时"};
  }
  if (reply == CHttp::kTimedOut) {
    if (isLogin) Log::error("BrelmSDK:登录SDK成功--BrSDK登录请求超时" + request);
    return {eResultInfo::Result_SDK_Timeout, "客户端请求超时"};
  }
  std::string problem = "the reply has no result";
  try {
    const Json answer = Json::parse(reply);
    const bool hasResult = BrelmSDKTools::isJsonDataContainskey(answer, "result");
    const std::string result = JsonMgr::GetStrValue(answer, "result");
    // The comma runs `take` first and then returns the default result. `take` runs inside the try,
    // so an exception while it reads the fields becomes a verdict as well.
    if (result == "0") return take(answer), BrSDKResult();
    if (isLogin || !hasResult) Log::error("BrelmSDK:登录SDK成功，服务器验证返回失败" + request);
    // Only a binding or unbinding gets its own code for this answer; for a login the same text is
    // an ordinary Result_SDK_Server_Fail. A reply without "result" falls through to the last
    // return.
    if (!isLogin && result == "account has bind") return {eResultInfo::Result_Account_Has_Bind, result};
    if (hasResult) return {eResultInfo::Result_SDK_Server_Fail, result};
  } catch (const std::exception& error) {
    // The parser's message may quote the reply, so it is cut like the reply itself before it is
    // logged or handed on.
    problem = withoutToken(error.what());
    Log::error(concat("BrelmSDK:登录异常", shown, " 异常信息: ", problem));
  }
  // The network tells a login that was lost by its empty token.
  return isLogin ? BrSDKResult() : BrSDKResult{eResultInfo::Result_SDK_Server_Fail, problem};
}

}  // namespace

// ---- The first step: the device

void BrSDKMgr::SetLoginHandle(const OnLoginCallBackHandler& onLogin,
                              const OnSwitchAccountCallBackHandler& onSwitchAccount) {
  // Sets the purpose back to login, so a device result that comes after this counts as a login
  // even if a binding was begun before.
  m_onLogin = onLogin;
  m_onSwitchAccount = onSwitchAccount;
  m_eHttpCallBack = HttpType::m_nLogin;
}

// The handlers are stored before anything can fail, because each refusal below goes through
// OnDeviceRefused, which reads m_onLogin and the purpose that SetLoginHandle has set.
void BrSDKMgr::Login(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                     const LoginData& loginData, Text debugOpenID) {
  SetLoginHandle(onLogin, onSwitchAccount);
  const std::string* wanted = loginTypeIn(loginData, [](std::string_view complaint) { Log::error(complaint); });
  // Whoever has asked shows a sign of waiting until he is answered.
  const auto refuse = [&](Text reason) { OnDeviceRefused(reason, /*isCancelled=*/false); };
  if (!wanted) return refuse("no login type");
  // "Auto" is replaced by the saved way here, if there is one, so the steps below and the later
  // request work with the way really used.
  m_strPlayerLoginType = BrelmSDKTools::GetPlayerFinishChooseLogin(*wanted);
  ActivateChannelOf(m_strPlayerLoginType);
  if (m_strPlayerLoginType != BrSDKParam::m_strDebug) {
    if (Device().CanLogIn()) return LoginOnDevice(m_strPlayerLoginType);
    Log::error(concat("BrelmSDK: this device knows no login by \"", m_strPlayerLoginType, "\""));
    return refuse("no such login");
  }
  // Three pieces are the least that LoginCallBack accepts. The name stands third and the token
  // stays empty.
  if (!debugOpenID.empty()) return LoginCallBack("1;1;" + debugOpenID);
  Log::error("BrelmSDK:不要输入字符串为空的openid呗");
  refuse("no name");
}

// The purpose must be in m_eHttpCallBack before this call, since the device's result is judged by
// it.
void BrSDKMgr::LoginOnDevice(Text loginType) { Device().Login(Json::object({{"Login_Type", loginType}}).write()); }

// Only the first piece is trimmed and lowered: " True;x" binds with the type "x" exactly as
// written. The null callback keeps the one set earlier.
void BrSDKMgr::OnSetAccountBinding(Text wish) {
  const List<std::string> pieces(splitText(wish, ";"));
  const std::string isBind = lowerText(trimText(pieces[0]));
  if (isBind != "true" && isBind != "false") throw FormatError(concat("\"", pieces[0], "\" is neither true nor false"));
  SetAccountBinding(isBind == "true", {{eLoginInfo::Login_Type, pieces[1]}}, nullptr);
}

void BrSDKMgr::SetAccountBinding(bool isBind, const LoginData& loginData, const OnLoginBindAccount& onBindAccount) {
  m_eHttpCallBack = isBind ? HttpType::m_nBind : HttpType::m_unBind;
  if (onBindAccount) m_onSetAccountBind = onBindAccount;
  const std::string* type = loginTypeIn(loginData, &BrSDKEncrypte::DebugLog);
  if (!type) return;
  // These limits hold for binding only: automatic and guest logins, and the way saved as the
  // player's own, cannot be bound. Unbinding may name any of them.
  if (isBind && (*type == BrSDKParam::m_strLoginAuto || *type == BrSDKParam::m_strLoginGuest ||
                 *type == BrelmSDKTools::GetPlayerLoginType()))
    return BrSDKEncrypte::DebugLog("BrelmSDK:不能绑定传入类型或者已登录类型");
  LoginOnDevice(*type);
}

void BrSDKMgr::GuestLoginUUID() { Device().GetGuestUUIDByGuid(NewGuid()); }

void BrSDKMgr::GuestUUIDCallBack(Text result) {
  // A result without ";" gets an empty second piece, so reading pieces[1] below stays within the
  // list.
  auto pieces = splitText(result, ";");
  pieces.resize(2);
  if (pieces[0].empty()) BrSDKEncrypte::DebugLog("BrelmSDK:获取游客账号失败");
  // Must come before LoginCallBack, which copies m_onLogin into the request.
  if (pieces[1] == "1") m_onLogin = nullptr;
  BrelmSDKTools::SetGuestLoginIDByGuid(pieces[0]);
  // LoginCallBack keeps four pieces: "1;1;g7;;;3" becomes "1", "1", "g7" and an empty token, and
  // the last two are dropped.
  LoginCallBack(concat("1;1;", pieces[0], ";;;3"));
}

void BrSDKMgr::GameCenterLogin() { DeviceActions::signInPlayer(weakly(this, &BrSDKMgr::HandleAuthenticated)); }

void BrSDKMgr::HandleAuthenticated(Text playerId) {
  if (!playerId.empty()) return LoginCallBack(concat("1;1;", playerId, ";;;5"));
  if (m_onSetAccountBind)
    m_onSetAccountBind({eResultInfo::Result_GameCenter_Fail, "GameCenter登录失败，请在设置里面登录GameCenter账号"});
}

void BrSDKMgr::Logout() {
  // Counted in an editor too, since this is what makes the login replies still under way void.
  ++processState<Logouts>().count;
  if (!IsEditor()) Device().Logout();
}

// ---- The second step: the service

void BrSDKMgr::OnSwitchAccount(Text result) {
  if (IsEditor()) return;
  LoginCallBack(result);
  // Hears the device's own text, code "0" included, and not the service's verdict.
  if (m_onSwitchAccount) m_onSwitchAccount(result);
}

void BrSDKMgr::LoginCallBack(Text result) {
  auto pieces = splitText(result, ";");
  // Counted before the resize, which pads the list to four and would hide that pieces were
  // lacking.
  const bool hasEnough = pieces.size() >= 3;
  pieces.resize(4);
  const std::string &code = pieces[0], &openId = pieces[1], &appId = pieces[2], &token = pieces[3];
  // Comes before the check of the count, because a bare "0" is a complete refusal. Codes other
  // than "0" and "1" are ignored.
  if (code == "0") return OnDeviceRefused(result, appId == "LOGIN_CANCEL");
  if (code != "1") return;
  if (!hasEnough) return OnTooFewPieces(result);

  // Copies what the reply will need, since another Login may replace the members meanwhile. The
  // exchange stores the new app id and keeps the former one for OnBindReply to restore.
  const AccountRequest request{
      m_eHttpCallBack,   openId, m_strPlayerLoginType, std::exchange(m_strLoginType, appId), m_onLogin,
      m_onSetAccountBind};
  // Chosen at sending, because m_eHttpCallBack may have changed when the reply comes.
  const auto onReply = IsBinding() ? &BrSDKMgr::OnBindReply : &BrSDKMgr::OnLoginReply;
  Request(request.kind,
          {{"openid", openId},
           {"appid", appId},
           {"channel", Tools().GetGameDataConfigByType(GameDataConfig::eLoginChannel)},
           {"param", Json::object({{"os", appId}}).write()},
           {"token", token},
           {"ver", kLoginProtocol},
           {"isDebug", concat(!Constants::RELEASE())},
           {"channel_label", GetBrSDKChannelLabelKey()},
           {"br_token", IsBinding() ? m_strBrToken : ""}},
          weakly(this, [=, this, logouts = processState<Logouts>().count](Text reply) {
            // A login that the player has left meanwhile would let the next one in as him.
            const bool isLeft = request.kind == HttpType::m_nLogin && logouts != processState<Logouts>().count;
            // A login sent at count 2 and answered at count 3 is dropped without calling its
            // callback. Bindings are answered in any case.
            if (!isLeft) (this->*onReply)(request, reply);
          }));
}

void BrSDKMgr::OnDeviceRefused(Text result, bool isCancelled) {
  if (isCancelled) {
    if (m_onLogin) m_onLogin({{eResultInfo::Result_Cancel, "Cilent Login Cancel"}});
  } else if (m_onLogin && m_eHttpCallBack == HttpType::m_nLogin) {
    m_onLogin({{eResultInfo::Result_Login_SDK_Fail, "Cilent Login SDK Fail:" + result}});
  } else if (m_onSetAccountBind && IsBinding()) {
    Log::error("BrelmSDK:SDK登录失败" + result);
    m_onSetAccountBind({eResultInfo::Result_Login_SDK_Fail, "Cilent Login SDK Fail"});
  }
}

void BrSDKMgr::OnTooFewPieces(Text result) {
  // Reached by code "1" with fewer than three pieces, such as "1;abc". The purpose decides which
  // callback hears of it.
  const BrSDKResult failure{eResultInfo::Result_SDK_Param, "SDK登录成功，SDK返回参数数量错误"};
  if (m_eHttpCallBack == HttpType::m_nLogin) {
    Log::error("BrelmSDK:SDK登录成功，请至少返回3个参数" + result);
    if (m_onLogin) m_onLogin({failure});
  } else if (IsBinding()) {
    Log::error("BrelmSDK:SDK登录失败" + result);
    if (m_onSetAccountBind) m_onSetAccountBind(failure);
  }
}

void BrSDKMgr::OnLoginReply(const AccountRequest& request, Text reply) {
  if (request.kind != HttpType::m_nLogin) return;
  BrelmTokenData data;
  // The cast assigns only the base part, so the token fields that the lambda fills meanwhile are
  // kept.
  static_cast<BrSDKResult&>(data) = verdictOf(request.kind, reply, [&](const Json& answer) {
    data.m_strOpenID = request.openId;
    data.m_strBrelmToken = answer["br_token"].plainText();
    data.m_strRoleInfo = answer["role_info"].plainText();
    data.m_strEncryptAppName = answer["apps"].plainText();
    data.m_strTime = answer["ts"].plainText();
    data.m_brbindNum = JsonMgr::GetStrValue(answer, "brbind_num");
    // Kept for later bindings, which send it as "br_token".
    m_strBrToken = data.m_strBrelmToken;
    // Saved only once the service has agreed, so an automatic login does not pick up a way that
    // was refused.
    BrelmSDKTools::SetPlayerLoginType(request.playerLoginType);
  });
  if (request.onLogin) request.onLogin(data);
}

void BrSDKMgr::OnBindReply(const AccountRequest& request, Text reply) {
  const bool isBind = request.kind == HttpType::m_nBind;
  if (isBind) {
    // Done before the verdict is read, so the former app id comes back whether the binding
    // succeeds or fails.
    m_strLoginType = request.formerLoginType;
    ActivateChannelOf(m_strPlayerLoginType);
  }
  BrSDKBindAccount result = verdictOf(request.kind, reply, [&](const Json&) {
    // SetAccountBinding leaves m_strPlayerLoginType alone, so a binding saves the way the player
    // is logged in with, not the newly bound one. After an unbinding nothing is saved, and "auto"
    // stays "auto".
    BrelmSDKTools::SetPlayerLoginType(isBind ? request.playerLoginType : "");
  });
  if (result.m_eErrorCode == eResultInfo::Result_Success)
    result.m_strErrorInfo = BrelmSDKTools::GetName(request.kind) + "成功";
  if (request.onBind) request.onBind(result);
}

}  // namespace brelm
