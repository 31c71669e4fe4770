#pragma once

#include "core/systems/TSingleton.h"
#include "engine/data/Json.h"

namespace brelm {

struct ProxyDirRoles;
struct SCProxySelectServerRsp;

/// A way into the game: a release server for one way of logging in, or a developers' server.
class CServerConfigNode : public Object {
 public:
  CServerConfigNode(bool releaseSvr, std::string name, std::string addr, std::string ip, int port)
      : name(std::move(name)), addr(std::move(addr)), ip(std::move(ip)), port(port), m_releaseSvr(releaseSvr) {}

  void SetType(int value) { type = value; }
  void SetLogin(const std::string& address) { loginAddr = address; }
  void SetIsHvDir(bool value) { isChannelHvDir = value; }
  void SetZid(int zid) { m_engineZid = zid; }

  /// `ip` stands in for a domain, `addr`, that does not resolve.
  std::string name, addr, ip;
  int port;
  bool m_releaseSvr;
  int type = 1;
  std::string loginAddr;
  /// Its zones come from the publisher's directory; in the editor there is only `m_engineZid` then.
  bool isChannelHvDir = false;
  int m_engineZid = 0;
};

enum class EServerNodeStatus : int32_t { Fine = 1, Crown, Heavy, Unavailable };
enum class EServerNodeTag : int32_t { Default, Hot, Recommend, New, Limited, Experience };

/// A zone as the directory tells of it.
struct ServerItem {
  /// Throws for anything but a list of zones.
  static List<ServerItem> ListFrom(const Json& zones);

  int zid = 0;
  std::string name;
  int status = 0, open_date = 0;
  bool close_create = false;
  int corner = 0;
};

/// A zone, or the heading of a group of zones.
class ServerData : public Object {
 public:
  /// The name may be a JSON list, with one name for each language.
  ServerData(int zid, const std::string& name);

  /// Picks the name of the present language; tells whether there was a choice.
  bool ToParseServerName();
  /// "host:port", for a zone that is not reached through the node.
  void SetURL(const std::string& address);

  int zid;
  /// The zone's group and its place among all zones, both from 1.
  int parentId = -1, sortedIndex = 0;
  std::string name;
  EServerNodeStatus status = EServerNodeStatus::Fine;
  EServerNodeTag tag = EServerNodeTag::Default;
  std::string url, ip;
  int port = 0;

 private:
  std::string m_serverNameStr;
  List<std::string> m_serverNameArray;
};

/// The zones, and what the account has in them.
class ServerListData : public Object {
 public:
  static constexpr int GROUP_MAX_SERVER_COUNT = 10;

  ServerListData();
  ServerListData(const List<Ptr<ProxyDirRoles>>& roles, int last);
  /// The account's "roles" and its "last" zone.
  static Ptr<ServerListData> From(const Json& summary);

  void SetServersList(const List<ServerItem>& items);
  Ptr<ServerData> GetServerDataByZid(int zid) const;
  /// For an unknown zone, that of the first.
  MaybeText GetServerNameByZID(int zid) const;
  bool ToParseServerName();

  int last = 0;
  List<Ptr<ProxyDirRoles>> roles;
  /// In the order of their numbers.
  List<Ptr<ServerData>> servers, categoryServerList;
  std::string web_addr;
};

/// The game servers that the player can choose from, and the zones behind them. Which node is the current one stands in
/// the saved login, and so outlasts the run.
class ServersListMgr : public TSingleton<ServersListMgr> {
 public:
  static void Register();

  // ---- Nodes

  const List<Ptr<CServerConfigNode>>& Servers() const { return m_lstServers; }
  Ptr<CServerConfigNode> CreateServerNode(const std::string& name, const std::string& addr, const std::string& ip,
                                          int port);
  /// The saved one, or else the first; none when there are none.
  Ptr<CServerConfigNode> getCurServer() const;
  void setCurServer(const std::string& name);
  /// Release builds have a server for each way of logging in.
  void SetCurServerByLoginType(const std::string& loginType);

  // ---- Zones

  void SetServerAuthData(const Ptr<ServerListData>& data);
  /// A script that comes with the reply runs only if it is signed with the key of the package.
  void SetServerOtherData(const SCProxySelectServerRsp& reply);
  void SetProxyServerList(const List<ServerItem>& items) { ZoneData().SetServersList(items); }
  void SetServerListData(const Ptr<ServerListData>& data) { m_serverListData = data; }
  const Ptr<ServerListData>& GetServerListData() const { return m_serverListData; }
  Ptr<ServerData> GetServerDataByZid(int zid) const;
  MaybeText GetCurServerName() const;
  int GetCurServerZoneID() const { return CurZoneID; }
  MaybeText GetCurServerZoneIP() const;
  std::string GetServerDataWebAttr() const { return m_serverListData ? m_serverListData->web_addr : ""; }
  /// The language has changed.
  void ChangeServerName();

  // ---- What the platform grants the player

  int GetBigPlayerLevel() const;
  bool GetPlayerIsPrivilege() const;
  void SetPlayerIsPrivilege();

  void Release();

  /// The zone that the player has chosen.
  int CurZoneID = 0;

 private:
  ServerListData& ZoneData();

  List<Ptr<CServerConfigNode>> m_lstServers;
  Ptr<ServerListData> m_serverListData;
};

}  // namespace brelm
