#pragma once

#include <atomic>
#include <mutex>

#include "Ground.h"
#include "net/sockets/Transport.h"

namespace brelm {

/// Counts the bytes that the sockets move, and tells the file log of every second and minute. From any thread.
class NetProfile {
 public:
  /// Whole frames and datagrams, or only those that carry messages.
  enum class Layer { Raw, Message };

  static std::atomic<bool>& Enable() { return Shared().enable; }
  static void OnSend(size_t length, Transport transport, Layer layer) { Count(length, transport, layer, Way::Out); }
  static void OnRecv(size_t length, Transport transport, Layer layer) { Count(length, transport, layer, Way::In); }

 private:
  enum class Way { Out, In };
  struct DataInfo {
    size_t m_length = 0;
    double m_time = 0;
  };
  struct Profile {
    DataInfo total, second, minute;
  };
  struct State {
    std::atomic<bool> enable{false};
    std::mutex lock;
    Profile m_profiles[2][2][2];
  };

  static State& Shared() { return processState<State>(); }
  static void Count(size_t length, Transport transport, Layer layer, Way way);
};

}  // namespace brelm
