#pragma once

#include "net/CNetDealerCB.h"
#include "net/frames/EasyNetPack.h"

namespace brelm {

/// Stands between a manager and the socket of its present connection, and turns what the socket's threads have found
/// into calls on the main thread.
class INetPeer {
 public:
  /// The manager hears of the end of a connection through exactly one: `connect` with false, or `disconnect`.
  struct Callbacks {
    CheckUnPackOptionsCallBack checkUnPackOptions;
    Delegate<void(bool connected)> connect;
    NetMsgCallBack receive;
    Delegate<void()> disconnect;
  };

  /// Tells nobody.
  virtual void Close() = 0;

 protected:
  ~INetPeer() = default;

  /// A new attempt begins: the peer is open, and its deadline runs.
  void Open();
  /// For the socket's receive thread, which therefore gets a copy of the callback.
  GetPackCallBack _MakePack() const;
  void _OnRecv(const Ptr<EasyNetPack>& pack) const;
  /// Gives the attempt up once its deadline has passed.
  void CheckAuth();

  Callbacks m_callbacks;
  bool m_closed = true;

 private:
  /// In seconds since the start, as all deadlines of the network: a player may set the device's clock at any time.
  double m_authOutTime = 0;
};

}  // namespace brelm
