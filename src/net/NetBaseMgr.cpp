/*
 * Pairs each handler with a count on its command, and hands arriving messages to the handlers by
 * the command in their head.
 */
#include "net/NetBaseMgr.h"

#include "schema/wire/envelope.h"

namespace brelm {

void NetBaseMgr::Count(Registrations& registrations, int cmd, int change) {
  const std::lock_guard lock(m_tableLock);
  // A command not yet listed starts at 0. Registered twice and removed once it stays at 1; the
  // next removal erases it, as does one without a registration, so no negative count remains.
  if ((registrations[cmd] += change) < 1) registrations.erase(cmd);
}

void NetBaseMgr::RegisterMsgHandler(Command cmd, const NetMsgCallBack& dCallBack, bool toLuaPB, bool toCSPB) {
  RegisterCSCMD(cmd);
  m_mapDealer.AddHandle(cmd, make<CNetDealerCB>(dCallBack, toLuaPB, toCSPB));
}

void NetBaseMgr::RemoveMsgHandle(Command cmd, const NetMsgCallBack& dCallBack) {
  UnregisterCSCMD(cmd);
  m_mapDealer.RemoveHandleById(cmd, make<CNetDealerCB>(dCallBack, false, false));
}

void NetBaseMgr::LogicRecvPack(const Ptr<SCPackage>& msg) {
  if (!msg || !msg->head) return;
  m_mapDealer.Dispatch(msg->head->cmd, [&](const Ptr<CNetDealerCB>& handler) { guard([&] { handler->cb(msg); }); });
}

void NetBaseMgr::CheckUnPackOptions(int, int, bool& toLuaPB, bool& toCSPB) {
  toLuaPB = false;
  toCSPB = true;
}

void NetBaseMgr::Release() { m_mapDealer.Clear(); }

}  // namespace brelm
