#pragma once

#include "net/INetPeer.h"
#include "net/udp/UDPProtocol.h"

namespace brelm {

class NetToken;
class UDPSocketNew;

/// The peer of the battle link. Every connection has a socket of its own, so that both sides count anew.
class UDPPeerNew final : public INetPeer {
 public:
  UDPPeerNew();
  ~UDPPeerNew();

  void Connect(const std::string& addr, const std::string& bakIp, int port, const NetToken& token, Callbacks callbacks);
  /// Hands on all that the socket has found, also what lies behind the end of the link.
  void Tick();
  void Send(const Ptr<CSPackage>& msg);
  void Close() override;
  bool Authed() const;
  /// While a registered link is not usable, nothing is sent again and nothing times out.
  void SetUsable(bool isUsable);

 private:
  void Handle(const CQueueEnry& entry);

  std::unique_ptr<UDPSocketNew> m_socket;
};

}  // namespace brelm
