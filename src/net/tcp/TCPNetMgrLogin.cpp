/*
 * Carries the player from the list of zones to a finished login. The list comes over the web,
 * signed with values from the cached token; once a link stands, GetProxySelectServer sends the
 * chosen zone with the token and a description of the device. The account is asked for next, and
 * its answer either completes a first login or, after a reconnect, ends the episode and sends the
 * waiting requests again. LoginStep records how far this has come, and m_isLoginReconnect tells
 * the two kinds of login apart.
 */
#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "core/states/GameStateMgr.h"
#include "core/tools/PublicTool.h"
#include "engine/data/Cipher.h"
#include "engine/data/Json.h"
#include "lua/CLuaSystemManager.h"
#include "lua/CSCallLua.h"
#include "net/CNetSys.h"
#include "net/NetToken.h"
#include "net/NetUIMgr.h"
#include "net/sockets/NetHelper.h"
#include "net/tcp/TCPNetMgr.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "sdk/AuthSys.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/account/BrelmSDKTools.h"
#include "sdk/account/CAccMgr.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/device/CustomiOSPlugin.h"
#include "sdk/device/NativeUtils.h"
#include "sdk/device/SDKSys.h"
#include "update/Version.h"

namespace brelm {
namespace {

/// For so many seconds the server keeps the place of a player who has lost the link.
constexpr int kSecondsToReturn = 180;
// CheckMainCityNetReady takes its target from the length of this list, so a command added here is
// waited for as well.
constexpr CS_CMD kNeededInTheCity[] = {CS_CMD::CS_LOGIC_CMD_CARD_INFO, CS_CMD::CS_LOGIC_CMD_OPEN_SYSTEM_INFO};

bool runsInEditor() { return BrApplication::platform() == Platform::WindowsEditor; }
std::string packageVersion() { return Version::Instance()->GetVersion(VersionType::PackageVersion); }

void describeDevice(ConnectInfo& info) {
  const Version& version = *Version::Instance();
  info.os_type = version.GetOSTypeNum();
  info.os_version = version.GetOsVersion();
  info.phone_version = version.GetPhoneVersion();
  info.idfa = info.raw_idfa = version.GetIDFA();
  // The same package version goes out twice, here as GetVerInit turns it out and in dll_ver as
  // plain text.
  info.ver = PublicTool::GetVerInit(packageVersion());
  info.dll_ver = packageVersion();
  info.reload_ver = version.GetVersion(VersionType::Resource);
  info.telecom_oper = NativeUtils::GetTeleCom();
  info.network = SDKSys::GetNetWorkType();
  info.package_name = BrelmSDKTools::Instance()->GetGameDataConfigByType(GameDataConfig::ePackageName);
  info.raw_idfv = CustomiOSPlugin::GetIDFV();
  info.raw_imei = SDKSys::GetIMEI();
  info.raw_imsi = SDKSys::GetIMSI();
  info.android_id = SDKSys::GetAndroidId();
  info.sdk_plix = make<SDKPLIX>();
  info.sdk_plix->device_id = BrSDKMgr::Instance()->GetDeviceID();
  info.sdk_plix->channel = SDKManager::GetChannelID();
}

/// Tells the server whether the scripts know the player as one who has come back.
std::string returningPlayerSuffix() {
  const Ptr<CLuaSystemManager> scripts = CLuaSystemManager::InstanceIfExists();
  // Without the script system there is nothing to tell, and the user agent stays without a suffix.
  if (!scripts || !CLuaSys::Instance()->GetGlobalTablePath("RebackSys")) return "";
  Ptr<ScriptTable> system;
  const auto& key = scripts->GetLuaSysFunction<int(const Ptr<ScriptTable>&)>("RebackSys", "GetHuiliuKey", &system);
  // The answer is cut down to a flag behind ten bars: a key of 3 gives ||||||||||1, a key of 0
  // gives ||||||||||0.
  return key ? concat("||||||||||", key(system) >= 1 ? 1 : 0) : "";
}

}  // namespace

// ---- The zones

const NetToken& TCPNetMgr::Token() {
  // Fetched on first use and then kept until ResetToken. The reference belongs to the cached
  // token, so it should not be held across a reset.
  if (!m_token) m_token = CNetSys::Instance()->m_token();
  return *m_token;
}

void TCPNetMgr::GetServerData() {
  // Called only to fill the cache before the list is asked for.
  Token();
  SDKManager::RequestServerList();
}

void TCPNetMgr::HttpRequestServerData(const Ptr<CServerConfigNode>& info) {
  const auto listed = [this] {
    GetRoleData();
    EventSys::AddEventNow(EEventType::Net_ReqServerListSuccess);
  };
  // In the editor such a node becomes the whole list by itself, and no web request is made.
  if (runsInEditor() && info && info->isChannelHvDir) {
    ServersListMgr::Instance()->SetProxyServerList({{.zid = info->m_engineZid, .name = info->name}});
    return listed();
  }
  HttpGetServerData(listed, [this] {
    Log::error("HttpGetServerData error");
    FileLog::Push("Get ServerList error");
    GetDirFailHandle();
  });
}

/// Has stored the zones when it succeeds.
void TCPNetMgr::HttpGetServerData(const Delegate<void()>& success, const Delegate<void()>& failure) {
  const NetToken& token = Token();
  // The signature covers the time stamp of the token, so the request has to carry that same stamp
  // and not a fresh one.
  const std::string sign = Cipher::hex(Cipher::md5(concat(token.m_TimeStamp, "_", ClientConfig::Shared().DIR_APPKEY)));
  // A reply that arrives but cannot be read counts as a failure too, so the caller hears of
  // exactly one outcome. Both callbacks are copied, because the answer comes after this method has
  // returned.
  const auto answered = [=](const std::string& zones) { guard([&] { SetServerList(zones); }) ? success() : failure(); };
  BrSDKMgr::Instance()->GetDir(token.m_EncryptAppName, token.m_TimeStamp, sign, weakly(this, answered),
                               weakly(this, failure));
}

void TCPNetMgr::SetServerList(const std::string& jsonDataStr) {
  // An unreadable list throws before the stored zones are touched; the guard in HttpGetServerData
  // turns that into a failure.
  ServersListMgr::Instance()->SetProxyServerList(ServerItem::ListFrom(Json::parse(jsonDataStr, "the list of zones")));
}

void TCPNetMgr::GetRoleData() {
  // An account without role data leaves the stored data as it is.
  if (Token().m_strRoleInfo.empty()) return;
  // Roles are an extra to the list: if they cannot be read, the zones are still announced.
  guard([&] {
    ServersListMgr::Instance()->SetServerAuthData(
        ServerListData::From(Json::parse(Token().m_strRoleInfo, "the account's roles")));
  });
}

void TCPNetMgr::GetDirFailHandle() {
  DisconnectServer(true);
  EventSys::AddEventNow(EEventType::PlayerLoginFail, box(LoginErrorType::GET_DIR_FAIL));
  ShowManualReConnect();
}

void TCPNetMgr::RequestRefreshServerList() {
  // The refresh can be asked for by an event at any moment, but it only makes sense where the list
  // is on view.
  if (GameStateMgr::Instance()->GetCurStateType() != EGameStateType::LoginState) return;
  // Both endings go through this, or the loading sign would stay after a failed refresh. A failure
  // raises no event.
  const auto stopWaiting = [] { NetUIMgr::ShowLoading(false, NetLoadingType::None, 0); };
  const auto refreshed = [=] {
    stopWaiting();
    EventSys::AddEventNow(EEventType::Net_RefreshServerList);
  };
  NetUIMgr::ShowLoading(true, NetLoadingType::None, 0);
  HttpGetServerData(refreshed, stopWaiting);
}

void TCPNetMgr::GetServerLisetSuccess() {
  m_isConnecting = false;
  // A new login lifts the kick-off, which would otherwise go on blocking automatic reconnects.
  CAccMgr::Instance()->m_isKickedOff = false;
  const Ptr<CNetSys> net = CNetSys::Instance();
  // With a retry in progress or a zone already logged in to, the player is not asked to choose
  // again but goes straight back to that zone.
  if (IsRetry() || net->m_loginZid != 0) return net->LoginLogicServer(net->m_loginZid, /*isReconnect=*/true);
  EventSys::AddEventNow(EEventType::PlayerLoginSuc, box(true), box(static_cast<int64_t>(Token().m_UID)));
  EventSys::AddEventNow(EEventType::DT_LoginSuc);
}

// ---- The zone

void TCPNetMgr::SetSelectServerCallBack(const NetMsgCallBack& success, const NetMsgCallBack& failure) {
  // Kept rather than used once, since GetProxySelectServer passes the pair along anew on every
  // link.
  m_OnSucSelectServer = success;
  m_OnFailSelectServer = failure;
}

bool TCPNetMgr::IsReconnect() const {
  if (runsInEditor() && Constants::GameStart_Instance().ReconnetDontReturnLogin()) return false;
  // The player must have been in a zone, and the first attempt may lie no more than 180 seconds
  // back: with a start of 1000 it holds at 1180 and no longer at 1181. Without a start time no
  // automatic attempt has been made, and the place counts as kept.
  return CNetSys::Instance()->m_loginZid != 0 &&
         (!m_retryTimer || Clock::realTime() <= *m_retryTimer + kSecondsToReturn);
}

// Needs connect_info to be there already. If the scripts throw, only the suffix is lost and the
// plain user agent goes out.
void TCPNetMgr::SetConnectInfo(CSProxySelectServerReq& req) {
  std::string userAgent = SDKManager::GetUserAgent();
  guard([&] { userAgent += returningPlayerSuffix(); });
  req.connect_info->android_oaid = SDKManager::GetOAID();
  req.connect_info->ios_caid = HQMMgr::GetCAID();
  req.connect_info->user_agent = userAgent;
}

void TCPNetMgr::GetProxySelectServer() {
  const std::string& token = Token().m_strToken;
  const auto req = make<CSProxySelectServerReq>();
  req->zid = CNetSys::Instance()->m_zid;
  req->token = token;
  req->queue_token = Json::object({{"ip", NetHelper::GetLocalIP()}}).write();
  req->connect_info = make<ConnectInfo>();
  req->connect_info->is_reconnect = IsReconnect();
  describeDevice(*req->connect_info);
  SetConnectInfo(*req);
  SDKManager::SetAGameCenterStatus(SDKManager::GetBGameCenterStatus());
  SDKManager::SetGameCenterOpenId("999");

  // Set before sending, so that the step is right by the time an answer can come.
  LoginStep = ENLoginStep::SelectServer;
  // The log tells only whether there is a token, never its text.
  FileLog::Push("CS_PROXY_SELECT_SERVER begin:", token.empty() ? "token empty" : "token present");
  if (token.empty()) Log::error("Exception: Send CS_PROXY_AUTH, m_strToken is null");
  const auto package = make<CSPackage>();
  package->body = make<CSPackageBody>();
  package->body->proxySelectServerReq = req;
  // It may not be abandoned: a timeout then counts as a dead link and leads to a reconnect,
  // instead of merely calling the failure callback.
  SendNetMsg(CS_CMD::CS_PROXY_SELECT_SERVER, package, m_OnSucSelectServer, m_OnFailSelectServer, /*canAbandon=*/false);
}

// ---- The account

void TCPNetMgr::SendMsgGetAccInfo() {
  LoginStep = ENLoginStep::GetAcc;
  SendNetMsg(CS_CMD::CS_LOGIC_CMD_GET_ACC, nullptr, bind(this, &TCPNetMgr::_OnSuccessGetAccInfo),
             bind(this, &TCPNetMgr::_OnFailGetAccInfo), /*canAbandon=*/false);
}

void TCPNetMgr::SendMsgReGetAccInfo() {
  // Only refreshes the user data. It leaves LoginStep alone and raises none of the login events,
  // so it can be used in the middle of a game.
  const auto reSetGetAccData = [](const Ptr<SCPackage>& msg) {
    if (msg->body && msg->body->accInfoRsp) TakeAccount(*msg, /*onlyUserInfo=*/true);
  };
  SendNetMsg(CS_CMD::CS_LOGIC_CMD_GET_ACC, nullptr, reSetGetAccData, nullptr, /*canAbandon=*/false);
}

void TCPNetMgr::TakeAccount(const SCPackage& msg, bool onlyUserInfo) {
  CAccMgr::Instance()->InitInfo(*msg.body->accInfoRsp, onlyUserInfo, /*isTrueUserInfo=*/true);
  // The account is already stored at this point; trouble in reading the additional script fields
  // must not undo the login.
  guard([&] { GetLoginVerWithAccInfo(msg); });
}

void TCPNetMgr::_OnSuccessGetAccInfo(const Ptr<SCPackage>& msg) {
  // An answer without the account is no success, whatever its head says.
  if (!msg->body || !msg->body->accInfoRsp) return _OnFailGetAccInfo(msg);
  Debugger::Log("Logic server SuccessGetAccInfo");
  FileLog::PushF("CS_LOGIC_CMD_GET_ACC ack success: is_retry({0})", IsRetry());
  // The old value tells whether a login was completed before, and from now on each further answer
  // counts as a reconnect until a restart clears the flag.
  const bool isReconnect = std::exchange(m_isLoginReconnect, true);
  // Either way the episode ends and its loading sign goes. Only the reconnect also closes the
  // popup and sends again what was waiting.
  isReconnect ? RetryLoginSuccess() : EndEpisode();
  TakeAccount(*msg, /*onlyUserInfo=*/isReconnect);
  if (!isReconnect) {
    CAccMgr::Instance()->m_isPlayerFirstLogin = !msg->body->accInfoRsp->is_created;
    EventSys::AddEvent(EEventType::PlayerLoginToSvrSuc, box(false));
    EventSys::AddEventNow(EEventType::DT_EnterGameSuc);
    // Done only on a first login, so that a reconnect does not register the handlers once more.
    for (const EEventType change : {EEventType::RoleDataClear, EEventType::UI_Msg_SVRPrivilegeChange})
      EventSys::AddHandler(change, bind(this, &TCPNetMgr::OnAccountChanged));
  }
  _OnLoginSuccess(isReconnect);
}

void TCPNetMgr::_OnFailGetAccInfo(const Ptr<SCPackage>& msg) {
  const int error = msg->head->errno_;
  Debugger::Log(concat("Logic server FailGetAccInfo", error));
  // The link is good; the player has yet to make a role.
  if (error == CS_ERRNO::ERRNO_NO_CREATE_USER) return EndEpisode();
  FileLog::PushF("CS_LOGIC_CMD_GET_ACC fail: {0} " + std::string(38, '-'), error);
  DisconnectServer(true);
  EventSys::AddEventNow(EEventType::DT_EnterGameFail);
  ShowManualReConnect();
}

// Making a role ends a first login, for which _OnFailGetAccInfo has left the link open.
void TCPNetMgr::OnCreateAccInfoSuccess() { _OnLoginSuccess(false); }

void TCPNetMgr::_OnLoginSuccess(bool isReconnect) {
  FileLog::Push("_OnLoginSuccess:", isReconnect);
  LoginStep = ENLoginStep::Finish;
  // After a reconnect the screens still show data from before the loss and are told to renew it.
  if (isReconnect) EventSys::AddEventNow(EEventType::ReconnectDataRefresh);
}

void TCPNetMgr::GetLoginVerWithAccInfo(const SCPackage& msg) {
  // The raw bytes are decoded a second time through the scripts, because the fields below are read
  // by name from a script table. Fields that are not there are taken as 0.
  const Ptr<ScriptTable> reply = CSCallLua::LuaDecodePackage(msg.data);
  if (!reply) return;
  CSCallLua::UpdatePackageSys_SetNewestVersion(PublicTool::GetVerInit(packageVersion()), reply);
  if (const Ptr<ScriptTable> account = reply->findTable("accInfoRsp")) {
    CAccMgr::Instance()->m_momentum = account->get<int>("qishi", 0);
    CAccMgr::Instance()->m_allCardFight = account->get<int64_t>("total_fight", 0);
  }
}

void TCPNetMgr::ResetToken() {
  m_token = nullptr;
  Shared().m_mainCityNetRequire.clear();
  // The forced reset also empties the table of requests that wait for an answer, so answers to the
  // old login find no callback there.
  m_blockState.InputData(BlockStateInputForceReset);
}

void TCPNetMgr::ReciveCMD(int cmd) {
  // Other commands are passed over, so the count can be compared directly with the length of the
  // list.
  if (std::ranges::count(kNeededInTheCity, CS_CMD{cmd})) Shared().m_mainCityNetRequire.add(cmd);
}

bool TCPNetMgr::CheckMainCityNetReady() {
  return Shared().m_mainCityNetRequire.count() == std::ssize(kNeededInTheCity);
}

}  // namespace brelm
