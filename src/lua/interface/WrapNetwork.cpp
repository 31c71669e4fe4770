#include "core/start/GameRoot.h"
#include "engine/device/Ping.h"
#include "lua/CLuaDelegates.h"
#include "lua/LuaStringBuffer.h"
#include "lua/interface/Families.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "net/tcp/TCPNetMgr.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {

/// The scripts' own way to the server; servers, the account, and the data tables that scripts decode themselves.
namespace {

void SendLuaNetMsg(CS_CMD cmd, int seq, bool canAban, const MaybeText& datas) {
  CNetSys::SendLuaNetMsg(cmd, seq, canAban, datas.isMissing() ? LuaStringBuffer() : LuaStringBuffer(datas.str()));
}

void ShowNetLoading(bool visible, NetLoadingType type, int seq, bool needLabel) {
  NetUIMgr::ShowLoading(visible, type, seq, needLabel);
}

/// Tells the milliseconds once, or -1 after about three seconds.
Routine measurePing(std::string ip, Delegate<CLuaDelegates::f_v> callBack) {
  constexpr int kLastCheck = 31;
  constexpr float kNoAnswer = -1;
  const Ping probe(ip);
  for (int check = 0; check <= kLastCheck; ++check) {
    if (probe.isDone()) {
      // What is there before any waiting has measured nothing.
      callBack(check > 0 ? static_cast<float>(probe.milliseconds()) : kNoAnswer);
      co_return;
    }
    co_yield seconds(0.1);
  }
  callBack(kNoAnswer);
}

void StartPing(const std::string& ip, const Delegate<CLuaDelegates::f_v>& callBack) {
  if (!callBack) throw InvalidArgument("StartPing wants a function to tell the time to");
  GameRoot::StartMonoCoroutine(measurePing(ip, callBack));
}

template <auto field>
auto ofAccount() {
  return (*CAccMgr::Instance()).*field;
}

}  // namespace

void registerWrapNetwork(WrapBuilder& wrapSys) {
  wrapSys.function("SendLuaNetMsg", &SendLuaNetMsg, MaybeText())
      .function(
          "RegisterLuaCMD", +[](int cmd) { CNetSys::LogicNetMgr()->RegisterLuaCMD(cmd); })
      .function(
          "UnRegisterCMD", +[](int cmd) { CNetSys::LogicNetMgr()->UnregisterLuaCMD(cmd); })
      .function("CheckMainCityNetReady", &TCPNetMgr::CheckMainCityNetReady)
      .function(
          "GetMsgCmdStr", +[](int cmd) { return Command(cmd).ToString(); })
      .function("ShowNetLoading", &ShowNetLoading, 0, true)
      .function(
          "ClearNetLoading", +[] { NetUIMgr::ClearLoading(NetLoadingType::None); })
      .function("StartPing", &StartPing);

  wrapSys.function(
             "ServersListMgr_Servers", +[] { return ServersListMgr::Instance()->Servers(); })
      .function("ServersListMgr_setCurServer", forwarded<&ServersListMgr::setCurServer>)
      .function("ServersListMgr_getCurServer", forwarded<&ServersListMgr::getCurServer>)
      .function("ServersListMgr_getCurZoneNodeName", forwarded<&ServersListMgr::GetCurServerName>);

  wrapSys.function("GetCAccMgrName", &ofAccount<&CAccMgr::Name>)
      .function("GetCAccMgrLevel", &ofAccount<&CAccMgr::Level>)
      .function("GetCAccMgrKey", &ofAccount<&CAccMgr::Private_Key>)
      .function("IsFirstLogin", &ofAccount<&CAccMgr::m_isPlayerFirstLogin>);

  using Text = const std::string&;
  wrapSys.function("LoadLuaTable", forwarded<&TableLoader::LoadLuaTable>)
      .function(
          "LoadFullLuaTable", +[](Text name) { TableLoader::Instance()->LoadFullConfigForLua(name); })
      .function(
          "GetConfigSubName",
          +[](Text tbName, int64_t id) {
            return TableLoader::Instance()->GetConfigNameByID(tbName, static_cast<double>(id));
          })
      .function("RecordLuaTableUse", +[](Text) {});
}

}  // namespace brelm
