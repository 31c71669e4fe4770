#include "sdk/SDKManager.h"

#include "core/events/EventSys.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "engine/scene/Engine.h"
#include "net/CNetSys.h"
#include "net/DNSMgr.h"
#include "net/NetUIMgr.h"
#include "net/tcp/TCPNetMgr.h"
#include "sdk/AuthSys.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/channels/OverSeaSDKMgr.h"
#include "sdk/channels/QVSDKMgr.h"
#include "update/Version.h"

namespace brelm {

// ---- The channel

const Ptr<SDKBaseMgr>& SDKManager::GetSdkMgr() {
  Ptr<SDKBaseMgr>& channel = Shared().sdkmgr;
  if (!channel && Version::CheckIsQV()) channel = make<QVSDKMgr>();
  if (!channel) channel = make<FallbackSDKMgr>();
  return channel;
}

bool SDKManager::HasChannel() { return Version::CheckIsHalvern() || Version::CheckIsPLIX() || Version::CheckIsQV(); }

bool SDKManager::AskChannel(const Delegate<void(SDKBaseMgr&)>& request) {
  return GetSdkMgr()->IsReady() && guard([&] { request(*GetSdkMgr()); });
}

MaybeText SDKManager::GetChannelFromPlatform() {
  if (Version::CheckIsHalvern()) return HVSDKMgr::GetChannelFromPlatform();
  if (Version::CheckIsPLIX()) return BrSDKParam::m_strPLIX;
  return Version::CheckIsQV() ? MaybeText(BrSDKParam::m_strQV) : MaybeText();
}

std::string SDKManager::GetPkgChannel() {
  const std::string channel = Version::CheckIsHalvern() ? HVSDKMgr::GetPkgChannel() : "";
  return channel.empty() ? "0" : channel;
}

// ---- In and out

void SDKManager::SDKLogin(const OnLoginCallBackHandler& onLogin, const OnSwitchAccountCallBackHandler& onSwitchAccount,
                          const LoginData& loginData, Text debugOpenID) {
  const std::string loginType = loginData.valueOr(eLoginInfo::Login_Type, "");
  // The developers' own build is not entitled to that way.
  if (loginType == BrSDKParam::m_strLoginApple && ClientConfig::Shared().IsBrelmIos())
    return EventSys::AddEventNow(EEventType::PlayerLoginFail, box(LoginErrorType::IOS_PROFILE_ERROR));
  NetUIMgr::ShowLoading(true, NetLoadingType::Login, 0);
  if (!HasChannel()) return BrSDKMgr::Instance()->Login(onLogin, onSwitchAccount, loginData, debugOpenID);
  ServersListMgr::Instance()->SetCurServerByLoginType(loginType);
  BrSDKMgr::Instance()->SetLoginHandle(onLogin, onSwitchAccount);
  LoginAtChannel([&](SDKBaseMgr& channel) { channel.SDKLogin(loginData); });
}

void SDKManager::SDKAutoLogin(const OnLoginCallBackHandler& onLogin,
                              const OnSwitchAccountCallBackHandler& onSwitchAccount, const LoginData& loginData,
                              Text debugOpenID) {
  if (!HasChannel()) return BrSDKMgr::Instance()->Login(onLogin, onSwitchAccount, loginData, debugOpenID);
  NetUIMgr::ShowLoading(true, NetLoadingType::Login, 0);
  BrSDKMgr::Instance()->SetLoginHandle(onLogin, nullptr);
  LoginAtChannel([](SDKBaseMgr& channel) { channel.SDKAutoLogin(); });
}

void SDKManager::LoginAtChannel(const Delegate<void(SDKBaseMgr&)>& login) {
  if (AskChannel(login)) return;
  NetUIMgr::ShowLoading(false, NetLoadingType::Login, 0);
  EventSys::AddEventNow(EEventType::PlayerLoginFail, box(LoginErrorType::BrSDK_LOGIN_FAIL));
}

bool SDKManager::NeedAutoLogin(int checkRet) {
  return Version::CheckIsHalvern() ? !GetChannelFromPlatform().empty() || HVSDKMgr::NeedAutoLogin(checkRet)
                                   : HasChannel();
}

void SDKManager::SDKLogoutOnly() {
  if (HasChannel()) AskChannel([](SDKBaseMgr& channel) { channel.SDKLogout(); });
}

void SDKManager::SwitchGameAccount() { AuthSys::Instance()->SwitchGameAccount(); }

void SDKManager::SDKLogout() {
  SDKLogoutOnly();
  SwitchGameAccount();
}

void SDKManager::SwitchAccountOnly() {
  if (Version::CheckIsQV()) GetSdkMgr()->switchAcount();
}

void SDKManager::SwitchAccount() {
  SwitchAccountOnly();
  SwitchGameAccount();
}

void SDKManager::ExitGame() {
  if (Version::CheckIsQV()) GetSdkMgr()->ExitGame();
}

void SDKManager::QuitGame() { Engine::quit(); }

// ---- The publisher abroad

void SDKManager::SetPLIXUserid(Text userId) {
  OverSeaSDKMgr::SetUserid(userId);
  SetUserid(userId);
}

void SDKManager::SetPLIXTimestamp(int timestamp) { OverSeaSDKMgr::SetTimestamp(timestamp); }
void SDKManager::SetPLIXSign(Text sign) { OverSeaSDKMgr::SetSign(sign); }
void SDKManager::SetPLIXVipLevel(Text vipLevel) { OverSeaSDKMgr::SetPlixVIPLevel(vipLevel); }
void SDKManager::OnLanguageChange() { OverSeaSDKMgr::OnLanguageChange(); }

// ---- Zones

bool SDKManager::IsNeedHvDir() {
  if (Constants::RELEASE()) return ClientConfig::Shared().USE_HVDIR;
  const Ptr<CServerConfigNode> node = ServersListMgr::Instance()->getCurServer();
  return node && node->isChannelHvDir;
}

void SDKManager::RequestServerList() {
  if (!IsNeedHvDir() || !Version::CheckIsHalvern())
    return CNetSys::LogicNetMgr()->HttpRequestServerData(ServersListMgr::Instance()->getCurServer());
  HvDirMgr::InitHvDir();
  HvDirMgr::GetQueryTree(/*isRefresh=*/false);
}

void SDKManager::QueueJoin(Text zoneId, Text queFlag) {
  Version::CheckIsHalvern() ? QueueMgr::JoinQueue(zoneId, queFlag) : AuthSys::Instance()->LoginToServer();
}

std::string SDKManager::GetAddr(Text domain) {
  return Version::CheckIsHalvern() ? DNSMgr::GetAddrByName(domain) : domain;
}

void SDKManager::AsynGetAddrByName(Text domain, const Delegate<void(Text)>& callBack) {
  if (Version::CheckIsHalvern()) return DNSMgr::AsynGetAddrByName(domain, callBack);
  if (callBack) callBack(domain);
}

}  // namespace brelm
