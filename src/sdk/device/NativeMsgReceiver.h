#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Hears from the device how it reaches the network, and tells the game.
class NativeMsgReceiver : public Component {
 public:
  static void Register();

  void NetConnectWifi(const std::string& state);
  void NetConnect4G(const std::string& state);
  void NetUnConnect(const std::string& state);
};

}  // namespace brelm
