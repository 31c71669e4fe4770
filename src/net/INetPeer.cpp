/*
 * Runs the deadline of a connection attempt and passes received packs on, dropping those without
 * data.
 */
#include "net/INetPeer.h"

#include "core/logging/FileLog.h"
#include "engine/scene/Clock.h"
#include "net/sockets/NetHelper.h"

namespace brelm {

void INetPeer::Open() {
  m_closed = false;
  m_authOutTime = Clock::realTime() + NetHelper::TCPAuthOutTime;
}

GetPackCallBack INetPeer::_MakePack() const {
  return [options = m_callbacks.checkUnPackOptions] { return make<EasyNetPack>(options); };
}

void INetPeer::_OnRecv(const Ptr<EasyNetPack>& pack) const {
  if (pack && pack->HasData()) m_callbacks.receive(pack->m_sct);
}

void INetPeer::CheckAuth() {
  if (m_closed || m_authOutTime >= Clock::realTime()) return;
  FileLog::Push("Recv auth out time");
  // Closing comes first, since a new attempt begun inside the callback would otherwise be shut
  // again.
  Close();
  m_callbacks.connect(false);
}

}  // namespace brelm
