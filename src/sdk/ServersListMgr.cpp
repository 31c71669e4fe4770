#include "sdk/ServersListMgr.h"

#include "core/events/EventSys.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/systems/ByName.h"
#include "core/text/LocationManager.h"
#include "core/text/TextData.h"
#include "lua/CLuaSys.h"
#include "net/CNetSys.h"
#include "schema/wire/account.h"
#include "sdk/ClientLoginData.h"
#include "sdk/ClientScriptVerifier.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

constexpr int kGroupOfZonesText = 1000110;

int numberIn(const Json& object, std::string_view key) {
  int value = 0;
  if (const Json* member = object.find(key)) parseNumber(member->plainText(), value);
  return value;
}
std::string textIn(const Json& object, std::string_view key) { return object.has(key) ? object[key].plainText() : ""; }

/// Empty for a name that merely has a bracket in it.
List<std::string> namesByLanguage(const std::string& name) {
  List<std::string> names;
  if (name.find('[') == std::string::npos) return names;
  try {
    const Json list = Json::parse(name);
    for (const Json& item : list.items()) names.add(item.text());
  } catch (const Error&) {
    names.clear();
  }
  return names;
}

}  // namespace

List<ServerItem> ServerItem::ListFrom(const Json& zones) {
  List<ServerItem> items;
  for (const Json& zone : zones.items()) {
    items.add({numberIn(zone, "zid"), textIn(zone, "name"), numberIn(zone, "status"), numberIn(zone, "open_date"),
               lowerText(textIn(zone, "close_create")) == "true", numberIn(zone, "corner")});
  }
  return items;
}

ServerData::ServerData(int zid, const std::string& name)
    : zid(zid), m_serverNameStr(name), m_serverNameArray(namesByLanguage(name)) {
  ToParseServerName();
}

bool ServerData::ToParseServerName() {
  name = m_serverNameStr;
  if (m_serverNameArray.empty()) return false;
  const int index = static_cast<int>(LocationManager::GetCurrentLanguage()) - 1;
  name = m_serverNameArray[index >= 0 && index < m_serverNameArray.count() ? index : 0];
  return true;
}

void ServerData::SetURL(const std::string& address) {
  const auto parts = splitText(address, ":");
  if (parts.size() != 2) return;
  port = 0;
  if (!parseNumber(parts[1], port)) return;
  url = address;
  ip = parts[0];
}

ServerListData::ServerListData() = default;
ServerListData::ServerListData(const List<Ptr<ProxyDirRoles>>& roles, int last) : last(last), roles(roles) {}

Ptr<ServerListData> ServerListData::From(const Json& summary) {
  const auto data = make<ServerListData>();
  data->last = numberIn(summary, "last");
  const Json* roles = summary.find("roles");
  for (int i = 0; roles && roles->isList() && i < roles->count(); ++i) {
    const Json& told = (*roles)[i];
    const auto role = make<ProxyDirRoles>();
    role->zid = numberIn(told, "zid");
    role->name = textIn(told, "name");
    role->maincard = numberIn(told, "maincard");
    role->level = numberIn(told, "level");
    data->roles.add(role);
  }
  return data;
}

void ServerListData::SetServersList(const List<ServerItem>& items) {
  servers.clear();
  for (const ServerItem& item : items) {
    const auto zone = make<ServerData>(item.zid, item.name);
    zone->tag = EServerNodeTag{item.corner};
    zone->status = EServerNodeStatus{item.status};
    servers.add(zone);
  }
  std::ranges::stable_sort(servers, std::less(), [](const Ptr<ServerData>& zone) { return zone->zid; });

  categoryServerList.clear();
  for (int i = 0; i < servers.count(); ++i) {
    servers[i]->sortedIndex = i + 1;
    servers[i]->parentId = i / GROUP_MAX_SERVER_COUNT + 1;
    if (i % GROUP_MAX_SERVER_COUNT != 0) continue;
    categoryServerList.add(
        make<ServerData>(servers[i]->parentId,
                         TextData::GetText(kGroupOfZonesText, {concat(i + 1), concat(i + GROUP_MAX_SERVER_COUNT)})));
  }
}

Ptr<ServerData> ServerListData::GetServerDataByZid(int zid) const {
  const auto found = std::ranges::find(servers, zid, [](const Ptr<ServerData>& zone) { return zone->zid; });
  return found == servers.end() ? nullptr : *found;
}

MaybeText ServerListData::GetServerNameByZID(int zid) const {
  if (servers.empty()) return nullptr;
  const Ptr<ServerData> zone = GetServerDataByZid(zid);
  return (zone ? zone : servers[0])->name;
}

bool ServerListData::ToParseServerName() {
  bool hadChoice = false;
  for (const Ptr<ServerData>& zone : servers) hadChoice |= zone->ToParseServerName();
  return hadChoice;
}

Ptr<CServerConfigNode> ServersListMgr::CreateServerNode(const std::string& name, const std::string& addr,
                                                        const std::string& ip, int port) {
  const auto node = make<CServerConfigNode>(/*releaseSvr=*/false, name, addr, ip, port);
  m_lstServers.add(node);
  return node;
}

Ptr<CServerConfigNode> ServersListMgr::getCurServer() const {
  const std::string saved = ClientLoginData::Instance()->m_stClientData->loginServer;
  for (const Ptr<CServerConfigNode>& node : m_lstServers) {
    if (node->name == saved) return node;
  }
  return m_lstServers.empty() ? nullptr : m_lstServers[0];
}

void ServersListMgr::setCurServer(const std::string& name) {
  CDLoginData& saved = *ClientLoginData::Instance()->m_stClientData;
  if (std::string(saved.loginServer) == name) return;
  saved.loginServer = name;
  saved.zid = -1;
  ClientLoginData::Instance()->SaveLoginData();
}

void ServersListMgr::SetCurServerByLoginType(const std::string& loginType) {
  if (!Constants::RELEASE()) return;
  for (const std::string& name : {loginType, std::string("default")}) {
    if (ClientConfig::Shared().RELEASE_ADDR.contains(name)) return setCurServer(name);
  }
}

ServerListData& ServersListMgr::ZoneData() {
  if (!m_serverListData) m_serverListData = make<ServerListData>();
  return *m_serverListData;
}

void ServersListMgr::SetServerAuthData(const Ptr<ServerListData>& data) {
  if (!data) return;
  ZoneData().roles = data->roles;
  ZoneData().last = data->last;
}

void ServersListMgr::SetServerOtherData(const SCProxySelectServerRsp& reply) {
  ZoneData().web_addr = reply.web_addr;
  const std::string& script = reply.client_script;
  if (script.empty()) return;
  if (!ClientScriptVerifier::IsSigned(script, ClientConfig::Shared().CLIENT_SCRIPT_KEY))
    return Log::error("The server's script is not signed with the key of the package, and is dropped");
  guard([&] { CLuaSys::Instance()->DoString(script); });
}

Ptr<ServerData> ServersListMgr::GetServerDataByZid(int zid) const {
  return m_serverListData ? m_serverListData->GetServerDataByZid(zid) : nullptr;
}

MaybeText ServersListMgr::GetCurServerName() const {
  return m_serverListData ? m_serverListData->GetServerNameByZID(CurZoneID) : "";
}

MaybeText ServersListMgr::GetCurServerZoneIP() const {
  if (const Ptr<CServerConfigNode> node = getCurServer()) return node->ip;
  const int zid = CNetSys::Instance()->m_zid;
  if (const Ptr<ServerData> zone = GetServerDataByZid(zid); zid > 0 && zone && !zone->url.empty()) return zone->url;
  Log::error("Not Found ServerZoneIP");
  return nullptr;
}

void ServersListMgr::ChangeServerName() {
  if (m_serverListData && m_serverListData->ToParseServerName())
    EventSys::AddEventNow(EEventType::Net_RefreshServerList);
}

int ServersListMgr::GetBigPlayerLevel() const {
  return CAccMgr::Instance()->PlatformPower ? CAccMgr::Instance()->platform_user_level() : 0;
}
bool ServersListMgr::GetPlayerIsPrivilege() const {
  return CAccMgr::Instance()->PlatformPower && CAccMgr::Instance()->platform_Is_power();
}

void ServersListMgr::SetPlayerIsPrivilege() {
  if (CAccMgr::Instance()->PlatformPower) CAccMgr::Instance()->Setplatform_Is_power(true);
}

void ServersListMgr::Release() {
  m_lstServers.clear();
  CurZoneID = 0;
  m_serverListData = nullptr;
}

namespace {

template <class Record, class... A>
Ptr<Record> newZoneRecord(const A&... arguments) {
  return make<Record>(arguments...);
}

void registerZoneRecords() {
  using Text = std::string;
  using Node = CServerConfigNode;
  TypeBuilder<Node>("CServerConfigNode")
      .function("new", &newZoneRecord<Node, bool, Text, Text, Text, int>)
      .field("name", &Node::name)
      .field("addr", &Node::addr)
      .field("ip", &Node::ip)
      .field("port", &Node::port)
      .field("m_releaseSvr", &Node::m_releaseSvr)
      .field("type", &Node::type)
      .field("loginAddr", &Node::loginAddr)
      .field("isChannelHvDir", &Node::isChannelHvDir)
      .field("m_engineZid", &Node::m_engineZid)
      .method("SetType", &Node::SetType)
      .method("SetLogin", &Node::SetLogin)
      .method("SetIsHvDir", &Node::SetIsHvDir)
      .method("SetZid", &Node::SetZid);
  TypeBuilder<ServerItem>("ServerItem")
      .field("zid", &ServerItem::zid)
      .field("name", &ServerItem::name)
      .field("status", &ServerItem::status)
      .field("open_date", &ServerItem::open_date)
      .field("close_create", &ServerItem::close_create)
      .field("corner", &ServerItem::corner);
  registerEnum<EServerNodeStatus>("EServerNodeStatus", {"Fine", "Crown", "Heavy", "Unavailable"}, 1);
  registerEnum<EServerNodeTag>("EServerNodeTag", {"Default", "Hot", "Recommend", "New", "Limited", "Experience"});
  using Zone = ServerData;
  TypeBuilder<Zone>("ServerData")
      .function("new", &newZoneRecord<Zone, int, Text>)
      .field("zid", &Zone::zid)
      .field("parentId", &Zone::parentId)
      .field("name", &Zone::name)
      .field("sortedIndex", &Zone::sortedIndex)
      .field("status", &Zone::status)
      .field("tag", &Zone::tag)
      .field("url", &Zone::url)
      .field("ip", &Zone::ip)
      .field("port", &Zone::port)
      .method("ToParseServerName", &Zone::ToParseServerName)
      .method("SetURL", &Zone::SetURL);
  using Zones = ServerListData;
  TypeBuilder<Zones>("ServerListData")
      .function("new", &newZoneRecord<Zones>)
      .function("new", &newZoneRecord<Zones, List<Ptr<ProxyDirRoles>>, int>)
      .field("last", &Zones::last)
      .field("roles", &Zones::roles)
      .field("servers", &Zones::servers)
      .field("categoryServerList", &Zones::categoryServerList)
      .field("web_addr", &Zones::web_addr)
      .method("SetServersList", &Zones::SetServersList)
      .method("GetServerDataByZid", &Zones::GetServerDataByZid)
      .method("GetServerNameByZID", &Zones::GetServerNameByZID)
      .method("ToParseServerName", &Zones::ToParseServerName);
}

}  // namespace

void ServersListMgr::Register() {
  registerZoneRecords();
  using Mgr = ServersListMgr;
  registerService<Mgr, TSingleton>("ServersListMgr")
      .field("CurZoneID", &Mgr::CurZoneID)
      .method("GetServerListData", &Mgr::GetServerListData)
      .method("GetServerDataByZid", &Mgr::GetServerDataByZid)
      .method("GetBigPlayerLevel", &Mgr::GetBigPlayerLevel)
      .method("SetPlayerIsPrivilege", &Mgr::SetPlayerIsPrivilege);
  registerService<ClientLoginData, TSingleton>("ClientLoginData")
      .field("m_stClientData", &ClientLoginData::m_stClientData)
      .method("LoadLoginData", &ClientLoginData::LoadLoginData)
      .method("SaveLoginData", &ClientLoginData::SaveLoginData);
}

}  // namespace brelm
