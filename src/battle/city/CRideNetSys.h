#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// What the server knows of the player's mounts.
class CRideNetSys : public TSingleton<CRideNetSys> {
 public:
  /// The first that he may ride; 0 until the server has told.
  int m_curCanRideID();
  void SendRideEventToServer(int mountID, bool isRide);

  void Init();

  int m_curRideMountID = 0;
};

}  // namespace brelm
