#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Where the player has logged in last.
class ClientLoginData : public TSingleton<ClientLoginData> {
 public:
  struct ClientData {
    /// The zone.
    int zid = 0;
  };

  ClientData m_stClientData;
};

}  // namespace brelm
