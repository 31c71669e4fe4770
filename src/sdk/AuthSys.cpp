#include "sdk/AuthSys.h"

#include "battle/city/CRideNetSys.h"
#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "core/settings/Constants.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Clock.h"
#include "lua/CSCallLua.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {
namespace {

constexpr char kFailTimesKey[] = "LoginClickTimes", kRestartLogoutKey[] = "RestartLogout";
constexpr double kSecondsBetweenLogins = 3;
/// The loading window gets so long to appear.
constexpr float kSecondsToEnter = 0.3f;
constexpr int kNoZonesYetText = 10001921, kTooFastText = 11111202, kOtherFailureText = 10001904;
constexpr int kZoneClosedTitle = 10001915, kZoneClosedText = 1000116;

using FailureText = std::pair<LoginErrorType, int>;
constexpr FailureText kAccountFailures[] = {
    {LoginErrorType::BrSDK_TOKEN_NULL, 10001901}, {LoginErrorType::BrSDK_LOGIN_FAIL, 10001901},
    {LoginErrorType::GET_DIR_FAIL, 10001917},     {LoginErrorType::TIME_OUT, 10001900},
    {LoginErrorType::LOGIN_NET_ERROR, 10001900},  {LoginErrorType::LOGIN_CANCEL, 10001902},
    {LoginErrorType::IOS_PROFILE_ERROR, 10001920}};
constexpr FailureText kZoneFailures[] = {{LoginErrorType::CLOSE_REGISTER, 10001910},
                                         {LoginErrorType::WHITE_LIST_REJECT, 10001911},
                                         {LoginErrorType::BAN_USER, 10001912},
                                         {LoginErrorType::TIME_OUT, 10001906},
                                         {LoginErrorType::PROXY_URL_ERROR, kOtherFailureText}};

void hintText(int id) { CSCallLua::AddHintTips(TextData::GetText(id)); }

/// Tells whether the error has a text.
bool hintFailure(std::span<const FailureText> texts, LoginErrorType error) {
  const auto found = std::ranges::find(texts, error, &FailureText::first);
  if (found != texts.end()) hintText(found->second);
  return found != texts.end();
}

void endLoginWait(NetLoadingType kind) { NetUIMgr::ShowLoading(false, kind, 0, /*needLabel=*/true); }

}  // namespace

void AuthSys::Init() {
  using Param = const Ptr<Object>&;
  EventSys::AddHandler(EEventType::PlayerLoginSuc, weakly(this, [this](Param, Param) { LoginDirCB(); }));
  EventSys::AddHandler(EEventType::Login_MainCity, weakly(this, [](Param, Param) { OnLoginServerSuc(); }));
  EventSys::AddHandler(EEventType::PlayerLoginFail,
                       weakly(this, [this](Param error, Param) { LoginFailTips(unbox<LoginErrorType>(error)); }));
  EventSys::AddHandler(EEventType::PlayerLoginToSvrSuc, weakly(this, [this](Param, Param) { LoginToSvrSuc(); }));
  EventSys::AddHandler(EEventType::PlayerLoginToSvrFail,
                       weakly(this, [this](Param error, Param) { LoginSvrFailTips(unbox<LoginErrorType>(error)); }));
  m_LoginFailTimes = Preferences::integer(kFailTimesKey);
}

void AuthSys::Release() {
  EventSys::RemoveHander(this);
  // The object outlives a restart; the login does not.
  m_loginSuc = m_loginSvrSuc = false;
  m_lastLoginToSvrTime.reset();
}

void AuthSys::LoginDirCB() {
  Preferences::remove(kRestartLogoutKey);
  CSCallLua::AuthSys_LoginDirCB(IsLogin());
  endLoginWait(NetLoadingType::Login);
  m_loginSuc = true;
}

void AuthSys::LoginToServer() {
  if (!m_loginSuc) {
    hintText(kNoZonesYetText);
    return Log::error("need login dir first");
  }
  if (m_lastLoginToSvrTime && Clock::realTime() - *m_lastLoginToSvrTime <= kSecondsBetweenLogins)
    return hintText(kTooFastText);
  if (CNetSys::CheckIsConnecting()) {
    Log::error("AuthSys LoginToServer is error, CNetSys.Instance.CheckIsConnecting() = True");
    return hintText(kTooFastText);
  }
  NetUIMgr::ShowLoading(true, NetLoadingType::Svr, 0);
  m_lastLoginToSvrTime = Clock::realTime();
  EventSys::AddEvent(EEventType::PlayerLoginToSvr, box(ServersListMgr::Instance()->GetCurServerZoneID()));
}

void AuthSys::LoginToSvrSuc() {
  CSCallLua::AuthSys_LoginToSvrSuc();
  m_loginSvrSuc = true;
  Preferences::set(kFailTimesKey, m_LoginFailTimes = 0);
}

void AuthSys::OnLoginServerSuc() {
  BrelmWindowMgr::Instance()->SetWindowStatus("HandleLoadingWindow", /*open=*/true, 0, nullptr, nullptr,
                                              /*isSync=*/true);
  Debugger::Log("login server success");
  const auto enterGame = [](int) {
    Debugger::Log("After Get AccInfo Enter Game");
    CRideNetSys::Instance()->Init();
    if (!Constants::GameStart_Instance().IgnoreGuide()) CSCallLua::RequestGuideInfos();
    EventSys::AddEvent(EEventType::BagMessage);
  };
  TimerSys::Instance()->AddTimerEventByLeftTime(enterGame, kSecondsToEnter, /*ignoreTimeScale=*/true);
}

void AuthSys::SwitchGameAccount() {
  m_loginSuc = m_loginSvrSuc = false;
  for (const NetLoadingType wait : {NetLoadingType::Login, NetLoadingType::Svr}) endLoginWait(wait);
  CNetSys::Instance()->Logout();
  CRideNetSys::Instance()->Logout();
  BrSDKMgr::Instance()->Logout();
  EventSys::AddEventNow(EEventType::PlayerLogout);
  CSCallLua::AuthSys_LogoutCB();
}

// ---- Failures

void AuthSys::LoginLimit() {
  if (CNetSys::Instance()->m_loginZid == 0) ++m_LoginFailTimes;
  Preferences::set(kFailTimesKey, m_LoginFailTimes);
}

void AuthSys::LoginFailTips(LoginErrorType error) {
  LoginLimit();
  SDKManager::SetAGameCenterStatus(0);
  SDKManager::SetBGameCenterStatus(0);
  SDKManager::ClearGameCenterStatus();
  Preferences::remove(kRestartLogoutKey);
  endLoginWait(NetLoadingType::Login);
  EventSys::AddEventNow(EEventType::DT_LoginFail, box(error));
  // The network asks the player what to do about that one.
  if (error == LoginErrorType::CS_PROXY_AUTH_FAIL) return;
  if (!hintFailure(kAccountFailures, error)) hintText(kOtherFailureText);
  if (error == LoginErrorType::GET_DIR_FAIL) SDKManager::SDKLogout();
}

void AuthSys::LoginSvrFailTips(LoginErrorType error) {
  LoginLimit();
  endLoginWait(NetLoadingType::Svr);
  hintFailure(kZoneFailures, error);
  if (error == LoginErrorType::DIR_UNAVAILABLE)
    CSCallLua::ShowPopupsWindow(TextData::GetText(kZoneClosedTitle), TextData::GetText(kZoneClosedText), nullptr);
}

}  // namespace brelm
