/*
 * Turns the platform's network messages into a reachability for SDKSys and an event for the game.
 * Register binds the method names by which the messages arrive, and each handler adds its own
 * reachability and event.
 */
#include "sdk/device/NativeMsgReceiver.h"

#include "core/events/EventSys.h"
#include "core/logging/Debugger.h"
#include "engine/scene/ComponentClass.h"
#include "sdk/device/SDKSys.h"

namespace brelm {
namespace {

void onNetChange(const std::string& state, Reachability reachability, EEventType event) {
  Debugger::Log("On Net Change:" + state);
  // Comes before the event, so that its handlers find the new state.
  SDKSys::OnNativeNetStateUpdate(reachability);
  // Without an event bus the event is dropped, but SDKSys has the state already.
  if (EventSys::InstanceIfExists()) EventSys::AddEventNow(event);
}

}  // namespace

void NativeMsgReceiver::Register() {
  registerComponent<NativeMsgReceiver>("NativeMsgReceiver")
      .method("NetConnectWifi", &NativeMsgReceiver::NetConnectWifi)
      .method("NetConnect4G", &NativeMsgReceiver::NetConnect4G)
      .method("NetUnConnect", &NativeMsgReceiver::NetUnConnect);
}

void NativeMsgReceiver::NetConnectWifi(const std::string& state) {
  onNetChange(state, Reachability::LocalNetwork, EEventType::NET_ConnectWifi);
}
void NativeMsgReceiver::NetConnect4G(const std::string& state) {
  onNetChange(state, Reachability::Carrier, EEventType::NET_Connect4G);
}
void NativeMsgReceiver::NetUnConnect(const std::string& state) {
  onNetChange(state, Reachability::None, EEventType::NET_UnConnect);
}

}  // namespace brelm
