#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

struct SCMountClientInfoRsp;
struct SCPackage;

/// What the server knows of the player's mounts. It hears when the hero gets on and off in the main city, so that
/// others see him ride, and he is in the saddle again when he comes back. While the link is down, requests are dropped.
class CRideNetSys : public TSingleton<CRideNetSys> {
 public:
  /// The player has logged in.
  void Init() { SendGetRideInfoReq(); }
  void SendGetRideInfoReq();
  void SendRideEventToServer(int mountID, bool isRide);
  /// The next player has mounts of his own.
  void Logout();

  /// The first that he owns, or 0. Until the server has told, each call asks it.
  int m_curCanRideID();

  /// The one that he rides, as far as the server has confirmed; or 0.
  int m_curRideMountID = 0;
  Ptr<SCMountClientInfoRsp> m_netData;

 private:
  void OnRideInfo(const Ptr<SCPackage>& reply);

  /// The server has been told that he got off, and may not have answered yet.
  bool m_hasGotOff = false;
};

}  // namespace brelm
