/*
 * Takes a player from login to a chosen zone and passes messages between the game, the scripts and
 * `TCPNetMgr`, which holds the link. A login first needs a valid account token and then asks for
 * the server data. A zone login remembers the zone in `m_zid`, sets both callbacks of the
 * selection, and connects or asks at once; `m_loginZid` follows only when the server agrees.
 * Success starts the heartbeat and takes over area and bans, while a refusal ends in a restart or
 * in a cut link and events. Sending and registering do nothing while there is no manager.
 */
#include "net/CNetSys.h"

#include "core/events/EventSys.h"
#include "core/files/JsonMgr.h"
#include "core/logging/Debugger.h"
#include "core/logging/FileLog.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/IGameStart.h"
#include "core/time/TimerSys.h"
#include "engine/data/Json.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "net/NetToken.h"
#include "net/sockets/NetListener.h"
#include "net/tcp/TCPNetMgr.h"
#include "schema/enums/AreaType.h"
#include "schema/wire/account.h"
#include "schema/wire/envelope.h"
#include "sdk/AuthSys.h"
#include "sdk/ClientLoginData.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrelmTokenData.h"
#include "sdk/account/CAccMgr.h"
#include "update/Version.h"

namespace brelm {
namespace {

constexpr int kBlockTimeConstant = 30019;
/// Kinds of bans, as the scripts number them.
constexpr int kPictureBan = 1, kRankingBan = 2;

/// Why the server turns a player away, and what the player is told.
constexpr std::pair<CS_ERRNO, LoginErrorType> kRefusals[] = {
    {CS_ERRNO::COMMON_SERVER_REGIST_CLOSE, LoginErrorType::CLOSE_REGISTER},
    {CS_ERRNO::COMMON_SERVER_WHITE_LIST_REJECT, LoginErrorType::WHITE_LIST_REJECT},
    {CS_ERRNO::COMMON_CLIENT_TIMEOUT_FAILCALLBACK, LoginErrorType::TIME_OUT},
    {CS_ERRNO::ERRNO_BAN, LoginErrorType::BAN_USER},
    {CS_ERRNO::ERRNO_SERVER_CREATE_ROLE_FULL, LoginErrorType::CREATE_ROLE_FULL}};

void failLogin(LoginErrorType error) { EventSys::AddEventNow(EEventType::PlayerLoginFail, box(error)); }

/// Numbers may be written as texts.
void addTestServer(const Json& entry) {
  const auto text = [&](const char* key) { return entry.has(key) ? entry[key].plainText() : ""; };
  const auto number = [&](const char* key, int value) {
    // `value` comes in as the default and stays when the key is absent. A key that is there but
    // holds no number throws.
    if (entry.has(key) && !parseNumber(text(key), value))
      throw FormatError(concat("svrlist.json: \"", key, "\" is no number"));
    return value;
  };
  // Only the text false, in any case, hides an entry, so one without the key is visible. The
  // Windows editor shows the hidden ones too.
  if (lowerText(text("visible")) == "false" && BrApplication::platform() != Platform::WindowsEditor) return;
  const std::string name = entry["name"].plainText(), ip = entry["ip"].plainText();
  const int port = number("port", 10000), type = number("type", 1), zid = number("clientZid", 0);
  // The test list has one address per server, which serves both as address and as IP; release
  // servers have one of each.
  const Ptr<CServerConfigNode> node = ServersListMgr::Instance()->CreateServerNode(name, ip, ip, port);
  node->SetType(type);
  node->SetLogin(text("testloginAddr"));
  node->SetIsHvDir(lowerText(text("isHvDir")) == "true");
  node->SetZid(zid);
}

void createServerNodes() {
  if (Constants::RELEASE()) {
    const ClientConfig& config = ClientConfig::Shared();
    // Every name here must also be in the maps of IPs and ports, because `at` throws for a missing
    // key and the servers after it would not be created.
    for (const auto& [name, address] : config.RELEASE_ADDR)
      ServersListMgr::Instance()->CreateServerNode(name, address, config.RELEASE_IP.at(name),
                                                   config.RELEASE_PORT.at(name));
    return;
  }
  const Json servers = JsonMgr::GetJsonObByFileName("svrlist.json");
  // Each entry has a guard of its own, so that a faulty one does not cost the others.
  for (const Json& entry : servers["list"].items()) guard([&] { addTestServer(entry); });
}

void sendHeartbeat(const TimerSys::HeartAnswer& answered, const TimerSys::HeartAnswer& failed) {
  const auto options = make<CNetSendOption>();
  // The player is to notice nothing of a heartbeat: no error tips and, with -1 below, no sign of
  // waiting. It may also be abandoned, as the next one replaces it.
  options->m_needErrorTips = false;
  options->m_startBlock = -1;
  CNetSys::SendNetMsg(static_cast<int32_t>(CS_CMD::CS_PROXY_HEARTBEAT), make<CSPackageBody>(), answered, failed, true,
                      options);
}

void takeArea(const SCProxySelectServerRsp& reply) {
  ServersListMgr::Instance()->SetServerOtherData(reply);
  CAccMgr& account = *CAccMgr::Instance();
  account.AreaType = static_cast<int>(reply.area_type);
  account.AreaId = reply.area_id;
  // Reads the area type just stored, so it has to come after it.
  account.IsForceReEnterPvp = CNetSys::needForceReEnterPvp(account.AreaType);
  // The bans only inform the scripts, so a failure there must not stop the rest of the login. A
  // reply without a ban passes null.
  guard([&] {
    CSCallLua::SystemSetSys_SetBanData(CNetSys::HandleBanData(reply.pic_ban_push), kPictureBan);
    CSCallLua::SystemSetSys_SetBanData(CNetSys::HandleBanData(reply.rank_ban_push), kRankingBan);
  });
  FileLog::Push("CS_PROXY_CMD_AREA_INFO ack[type,aid]:", account.AreaType, account.AreaId);
}

}  // namespace

// ---- Life

int CNetSys::GetExecuteOrder(SystemModuleType type) const {
  // What has come is dispatched before anybody else's frame begins.
  return type == SystemModuleType::Initializeable || type == SystemModuleType::Updateable ? -10 : 0;
}

void CNetSys::Init() {
  // The manager doubles as the sign that `Init` has run; `Release` clears it, after which `Init`
  // can run again.
  if (m_logicNetMgr) return;
  // The table holds seconds and send options count milliseconds, so 2 becomes 2000.
  m_blockTime = static_cast<int32_t>(ConstantsData::GetValue(kBlockTimeConstant) * 1000);
  const std::string lastServer = ClientLoginData::Instance()->LoadLoginData()->loginServer;
  guard(&createServerNodes);
  ServersListMgr::Instance()->setCurServer(lastServer);
  NetListener::Instance().Enable = Constants::GameStart_Instance().IsNetListenerLog();

  m_logicNetMgr = make<TCPNetMgr>();
  m_logicNetMgr->Init();
  // Comes last because the handlers use the manager without asking whether it is there.
  ObserveLoginEvents();
}

void CNetSys::ObserveLoginEvents() {
  using Param = const Ptr<Object>&;
  // A missing parameter counts as empty text. For the name this means that `LoginDir` keeps the
  // former one, for the type that `RefreshLoginToken` falls back to its default.
  const auto text = [](Param param) { return param ? toText(param) : ""; };
  EventSys::AddHandler(EEventType::PlayerLogin,
                       weakly(this, [=, this](Param name, Param type) { LoginDir(text(name), text(type)); }));
  EventSys::AddHandler(EEventType::PlayerLoginToSvr,
                       weakly(this, [this](Param zid, Param) { LoginLogicServer(zid ? unbox<int>(zid) : 0, false); }));
  EventSys::AddHandler(EEventType::GameExit, weakly(this, [this](Param, Param) { OnGameExit(); }));
  EventSys::AddHandler(EEventType::Net_ReqServerListSuccess,
                       weakly(this, [this](Param, Param) { m_logicNetMgr->GetServerLisetSuccess(); }));
}

void CNetSys::Update() {
  // Handlers run from in here and may release this module; the local pointer keeps the manager
  // alive until its own update returns.
  if (const Ptr<TCPNetMgr> manager = m_logicNetMgr) manager->Update();
}

void CNetSys::Release() {
  m_loginZid = 0;
  // The bus of events may be gone already.
  if (m_logicNetMgr) m_logicNetMgr->ForgetLogin();
  // Has to run while the member is still set, since `DisconnectServer` finds the manager through
  // it.
  guard(&DisconnectServer);
  // The member is emptied first, so whatever the manager's release calls back into already sees no
  // manager.
  if (const Ptr<TCPNetMgr> manager = std::exchange(m_logicNetMgr, nullptr)) manager->Release();
  _m_token = nullptr;
  EventSys::RemoveHander(this);
  m_luaHandleMsgFunc = nullptr;
}

void CNetSys::OnGameExit() { m_logicNetMgr->OnApplicationQuit(); }

// ---- Messages and the link

Ptr<TCPNetMgr> CNetSys::LogicNetMgr() { return InstanceIfExists() ? Instance()->m_logicNetMgr : nullptr; }
bool CNetSys::CheckConnected() { return LogicNetMgr() && LogicNetMgr()->CheckConnected(); }
bool CNetSys::CheckIsConnecting() { return LogicNetMgr() && LogicNetMgr()->m_isConnecting; }
int32_t CNetSys::BlockTime() { return InstanceIfExists() ? Instance()->m_blockTime : 0; }

void CNetSys::DisconnectServer() {
  if (const auto manager = LogicNetMgr()) manager->DisconnectServer(true);
}

void CNetSys::SendNetMsg(Command cmd, const Ptr<CSPackageBody>& body, const NetMsgCallBack& dCallBack,
                         const NetMsgCallBack& failCallBack, bool canAbandon, const Ptr<CNetSendOption>& op,
                         int32_t seq) {
  const auto package = make<CSPackage>();
  package->body = body;
  // Without a manager the message is dropped, and neither callback is called from here.
  if (const auto manager = LogicNetMgr())
    manager->SendNetMsg(cmd, package, dCallBack, failCallBack, canAbandon, op, seq);
}

void CNetSys::SendLuaNetMsg(Command cmd, int32_t seq, bool canAbandon, const LuaStringBuffer& bytes) {
  const auto package = make<CSPackage>();
  package->data = bytes.buffer;
  // The reply is to stay as bytes for the scripts, without a C++ record. Success and failure share
  // one callback below, because the scripts tell them apart by the error number and the flag they
  // are given.
  const auto op = make<CNetSendOption>();
  op->m_toLuaPB = true;
  op->m_toCSPB = false;
  if (const auto manager = LogicNetMgr())
    manager->SendNetMsg(cmd, package, &NetCallBackToLua, &NetCallBackToLua, canAbandon, op, seq);
}

void CNetSys::RegisterMsgHandler(Command cmd, const NetMsgCallBack& handler, bool toLuaPB, bool toCSPB) {
  if (const auto manager = LogicNetMgr()) manager->RegisterMsgHandler(cmd, handler, toLuaPB, toCSPB);
}

void CNetSys::UnRegisterMsgHandler(Command cmd, const NetMsgCallBack& handler) {
  if (const auto manager = LogicNetMgr()) manager->RemoveMsgHandle(cmd, handler);
}

void CNetSys::NetCallBackToLua(const Ptr<SCPackage>& msg) {
  auto& handle = Instance()->m_luaHandleMsgFunc;
  // Looked up with the first message and kept until `Release`, through the reference to the
  // member. If the scripts do not have the function, this message is not delivered and the next
  // one looks again.
  if (!handle)
    handle =
        CLuaSys::GetLuaFunctionGlobalPath<void(int, int, int, bool, const LuaStringBuffer&)>("LuaNetWork.HandleMsg");
  LuaStringBuffer body;
  body.buffer = msg->data;
  const SCPackageHead& head = *msg->head;
  if (handle) handle(head.cmd, head.seq, head.errno_, head.errno_ == CS_ERRNO::COMMON_SUCCESS, body);
}

// ---- The account service

const Ptr<NetToken>& CNetSys::m_token() {
  // Made on first use, and anew after `ResetToken` or `Release`. The caller gets a reference to
  // the member, so a later reset empties what it refers to.
  if (!_m_token) _m_token = make<NetToken>();
  return _m_token;
}

void CNetSys::ResetToken() {
  _m_token = nullptr;
  if (m_logicNetMgr) m_logicNetMgr->ResetToken();
}

void CNetSys::LoginDir(const std::string& name, const std::string& loginType) {
  if (!name.empty()) m_userName = name;
  RefreshServerList(loginType);
}

void CNetSys::RefreshServerList(const std::string& loginType) {
  const auto refreshed = [](bool success) {
    Debugger::Log(concat("refresh Token suc in refreshServerList ", success));
    // A failed login needs nothing more here, since `BrSDKLoginCallBack` raises the event with the
    // reason.
    if (success && LogicNetMgr()) LogicNetMgr()->GetServerData();
  };
  RefreshLoginToken(refreshed, loginType);
}

void CNetSys::RefreshLoginToken(const NetLoginedCallBack& callBack, const std::string& loginType) {
  // With a token that is still valid the callback runs before this function returns, and neither
  // the SDK nor the login event is touched.
  if (!m_token()->isExpired()) return callBack(true);
  const std::string type = loginType.empty() ? BrSDKParam::m_strQV : loginType;
  EventSys::AddEventNow(EEventType::DT_Login, box(type));
  Debugger::Log("BrSDK Begin Login");
  const auto login = type == BrSDKParam::m_strLoginAuto ? &SDKManager::SDKAutoLogin : &SDKManager::SDKLogin;
  // The callback is captured by copy because the answer may come after this call has ended, and
  // the instance is asked for again at that time.
  login([callBack](const BrelmTokenData& data) { Instance()->BrSDKLoginCallBack(data, callBack); },
        [](const std::string& text) { Debugger::Log("SwitchAccountCallBack: " + text); },
        {{eLoginInfo::Login_Type, type}}, m_userName);
}

void CNetSys::BrSDKLoginCallBack(const BrelmTokenData& data, const NetLoginedCallBack& callBack) {
  if (data.m_eErrorCode != eResultInfo::Result_Success) {
    // The waiting caller hears of the failure before the event goes out. A timeout and a cancelled
    // login have reasons of their own and are not logged; other codes share one.
    callBack(false);
    if (data.m_eErrorCode == eResultInfo::Result_SDK_Timeout) return failLogin(LoginErrorType::TIME_OUT);
    if (data.m_eErrorCode == eResultInfo::Result_Cancel) return failLogin(LoginErrorType::LOGIN_CANCEL);
    PrivateLog(concat("BrSDK Login Failed:", data.m_eErrorCode, " ", data.m_strErrorInfo));
    return failLogin(LoginErrorType::BrSDK_LOGIN_FAIL);
  }
  if (data.m_strBrelmToken.empty()) {
    PrivateLog("BrSDK Login failed m_strBrelmOpenID is empty!");
    return failLogin(LoginErrorType::BrSDK_TOKEN_NULL);
  }
  // The name is saved only now, so a failed login leaves the stored one as it was.
  ClientLoginData::Instance()->m_stClientData->name = m_userName;
  ClientLoginData::Instance()->SaveLoginData();
  // The UID is an extra: role data that cannot be read leaves the old one in place, and the login
  // goes on.
  guard([&] {
    const Json roles = data.m_strRoleInfo.empty() ? Json() : Json::parse(data.m_strRoleInfo, "the account's roles");
    if (const Json* uid = roles.find("uid")) CAccMgr::Instance()->UID = uid->plainText();
  });
  // The token must be up to date before the callback runs, as that may go straight on to ask for
  // the server data.
  m_token()->UpdateToken(data);
  callBack(true);
}

void CNetSys::PrivateLog(const std::string& text) {
  if (!Constants::RELEASE()) Log::error(text);
}

// ---- The zone

void CNetSys::LoginLogicServer(int zid, bool isReconnect) {
  FileLog::Push("LoginLogicServer[zid,isReconnect]:", zid, isReconnect);
  m_zid = zid;
  // Set before either way of asking, so that the answer finds them. A live link can ask for the
  // zone at once; otherwise the connection has to be made first.
  m_logicNetMgr->SetSelectServerCallBack(bind(this, &CNetSys::SelectServerSucCallBack),
                                         bind(this, &CNetSys::SelectServerFailCallBack));
  CheckConnected() ? m_logicNetMgr->GetProxySelectServer() : m_logicNetMgr->ConnectServer();
}

void CNetSys::SelectServerSucCallBack(const Ptr<SCPackage>& msg) {
  FileLog::Push("CS_PROXY_SELECT_SERVER success");
  // From here on the zone counts as entered; until now it was only the one asked for.
  m_loginZid = m_zid;
  TimerSys::Instance()->BeginSendHeart(&sendHeartbeat);
  // The reply may come without a body, and then area and bans stay as they were.
  if (msg->body && msg->body->proxySelectServerRsp) takeArea(*msg->body->proxySelectServerRsp);
  CSCallLua::InitClientDataToSer();
  m_logicNetMgr->SendMsgGetAccInfo();

  const Ptr<ClientLoginData> saved = ClientLoginData::Instance();
  // Stores the new zone and compares the former one in a single step. Going from zone 3 to 5 saves
  // the login data and tells `Version`; entering 5 again ends here without writing.
  if (std::exchange(saved->m_stClientData->zid, m_zid) == m_zid) return;
  saved->SaveLoginData();
  Version::Instance()->SetZID(m_zid);
}

void CNetSys::SelectServerFailCallBack(const Ptr<SCPackage>& msg) {
  const CS_ERRNO error{msg->head->errno_};
  FileLog::Push("CS_PROXY_SELECT_SERVER fail error:", nameOf(error));
  // This error leaves by a restart that keeps the login, without cutting the link here or raising
  // a failure event.
  if (error == CS_ERRNO::COMMON_USER_CAN_NOT_RECONNECT) return CSCallLua::RestartMgr_Restart(/*needLogout=*/false);
  SelectServerFail();
  // Known refusals are told as a failure to enter the server and end here. Any other error counts
  // as a failed login and also offers to reconnect by hand.
  for (const auto& [known, told] : kRefusals) {
    if (error == known) return EventSys::AddEventNow(EEventType::PlayerLoginToSvrFail, box(told));
  }
  failLogin(LoginErrorType::CS_PROXY_AUTH_FAIL);
  m_logicNetMgr->ShowManualReConnect();
}

void CNetSys::SelectServerFail() {
  DisconnectServer();
  FileLog::Push("CS_PROXY_SELECT_SERVER fail --------------------------------------");
  EventSys::AddEventNow(EEventType::DT_EnterGameFail);
}

void CNetSys::Logout() {
  m_loginZid = 0;
  // Cleared so that a later login without a name does not go out under the old one.
  m_userName.clear();
  DisconnectServer();
  if (m_logicNetMgr) m_logicNetMgr->Logout();
}

bool CNetSys::needForceReEnterPvp(int areaType) {
  using enum AreaType;
  constexpr AreaType kFreeToLeave[] = {at_none, at_guild_boss, at_wheel, at_wheel_update, at_wheel_final, at_boss_room};
  // Any area outside the list forces the player back, including a number the enumeration does not
  // know.
  return std::ranges::count(kFreeToLeave, AreaType{areaType}) == 0;
}

Ptr<ScriptTable> CNetSys::HandleBanData(const Ptr<SCBanRsp>& ban) {
  // Null when there is no ban or when the scripts are not running.
  const Ptr<ScriptTable> table = ban ? CLuaSys::NewTableIfRunning() : nullptr;
  if (!table) return nullptr;
  const Ptr<ScriptTable> texts = CLuaSys::NewTableIfRunning();
  // Lists in Lua begin at 1, so the first text goes to key 1.
  for (int i = 0; i < ban->str_list.count(); ++i) texts->set(i + 1, ban->str_list[i]);
  table->set("ban_source", ban->ban_source);
  table->set("ban_type", ban->ban_type);
  table->set("ban_time", ban->ban_time);
  table->set("ban_why", ban->ban_why);
  table->set("str_list", texts);
  return table;
}

}  // namespace brelm
