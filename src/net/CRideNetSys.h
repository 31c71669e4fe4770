#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What the server knows of the player's mounts.
class CRideNetSys : public TCoreSystem<CRideNetSys> {
 public:
  /// The first that he may ride; 0 until the server has told.
  int m_curCanRideID();
  void SendRideEventToServer(int mountID, bool isRide);

  void Init() override;

  int m_curRideMountID = 0;
};

}  // namespace brelm
