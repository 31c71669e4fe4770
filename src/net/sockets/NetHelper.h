#pragma once

#include <atomic>

#include "Ground.h"
#include "engine/device/Socket.h"

namespace engine {
class Json;
}

namespace brelm {

class EasyNetPack;
class Record;
enum class LockStepActionType : int32_t;

/// Small services for the sockets: addresses, and the lines that their traffic leaves in the logs.
class NetHelper {
 public:
  /// Seconds that a peer waits to be connected or registered.
  static constexpr int TCPAuthOutTime = 15;
  static std::atomic<bool>& UDPLogEnable() { return processState<State>().udpLog; }

  /// `bakIp` stands in for a name that does not resolve. Throws FormatError when that is no address either. A look-up
  /// can take long: the sockets' threads make it, until the endpoint is unwanted.
  static Endpoint GetIPEndPoint(const std::string& host, const std::string& bakIp, int port,
                                const std::atomic<bool>& isUnwanted);
  /// Empty when the device has no IPv4 address.
  static std::string GetLocalIP();
  /// The first port from there on that nobody uses; 65535 at the latest.
  static int FindAvailablePort(int startPort);

  // From the sockets' threads. Messages that carry a token are named, but never shown.
  static void LogRecv(std::string_view type, const EasyNetPack* pack, int index, size_t length, int refIndex);
  static void LogSend(std::string_view type, const EasyNetPack* pack, int cmd, int seq, int index, size_t length);
  static void LogSendUDP(LockStepActionType action, int index, int length, int dataLength);
  /// Where a developer can trace datagrams. It writes nothing.
  static void LogBinaryData(std::string_view, int, std::string_view) {}
  /// A request of the login: the server selection, the account, a new user.
  static bool IsLoginCommand(int cmd);

  static std::string ToJsonWithoutNull(const Record* record);
  /// Members that are null go, and those that this leaves empty. Lists keep all their items.
  static void RemoveNullFields(Json& value);

 private:
  struct State {
    std::atomic<bool> udpLog{true};
  };
};

}  // namespace brelm
