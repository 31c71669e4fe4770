/*
 * Enters CNetSys among the core systems and binds the network classes that scripts use. Scripts
 * find members by the strings given here, so changing one breaks them although the C++ still
 * compiles. Static operations are bound with function, those of an object with method.
 */
#include "net/Net.h"

#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "net/NetworkInspectionSys.h"
#include "net/lockstep/LockStepManager.h"
#include "net/tcp/TCPNetMgr.h"

namespace brelm {

void registerNet() {
  RegisterSystem<CNetSys>();
  registerService<CNetSys, TCoreSystem>("CNetSys")
      .field("m_zid", &CNetSys::m_zid)
      .field("m_loginZid", &CNetSys::m_loginZid)
      .staticProperty("LogicNetMgr", &CNetSys::LogicNetMgr)
      .function("CheckConnected", &CNetSys::CheckConnected)
      .function("CheckIsConnecting", &CNetSys::CheckIsConnecting)
      .function(
          "SendLuaNetMsg", +[](int cmd, int seq, bool canAbandon, const LuaStringBuffer& bytes) {
            // The plain int turns into a Command by its converting constructor, so numbers that
            // CS_CMD does not name pass as well.
            CNetSys::SendLuaNetMsg(cmd, seq, canAbandon, bytes);
          });
  // Scripts reach this object through the LogicNetMgr property above, which is why its type is
  // bound too.
  TypeBuilder<TCPNetMgr>("TCPNetMgr")
      .field("LoginStep", &TCPNetMgr::LoginStep)
      .method("RegisterLuaCMD", &TCPNetMgr::RegisterLuaCMD)
      .method("UnregisterLuaCMD", &TCPNetMgr::UnregisterLuaCMD)
      .method("OnCreateAccInfoSuccess", &TCPNetMgr::OnCreateAccInfoSuccess)
      .function("CheckMainCityNetReady", &TCPNetMgr::CheckMainCityNetReady);
  registerService<LockStepManager, TSingleton>("LockStepManager")
      .method("AddNeedServerCaulDead", &LockStepManager::AddNeedServerCaulDead);
  TypeBuilder<NetUIMgr>("NetUIMgr")
      .function("ShowLoading", &NetUIMgr::ShowLoading)
      .function("ClearLoading", &NetUIMgr::ClearLoading);
  TypeBuilder<NetworkInspectionSys>("NetworkInspectionSys")
      .function("AddContent", &NetworkInspectionSys::AddContent)
      .function("GetContent", &NetworkInspectionSys::GetContent);
}

}  // namespace brelm
