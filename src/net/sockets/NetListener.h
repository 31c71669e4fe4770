#pragma once

#include <atomic>
#include <mutex>

#include "Ground.h"
#include "core/time/DateTime.h"
#include "engine/base/Threads.h"
#include "net/sockets/Transport.h"

namespace brelm {

/// A capture of what the client sends, for stress tests: one line for each packet, in a dated file of the writable
/// folder. The login is left out. It is the process's, since the sockets' threads reach it at any time.
class NetListener {
 public:
  struct NetData {
    /// "seconds,HEX" and a line feed.
    std::string ToHex() const;
    /// Length, seconds, 1 for TCP, and the packet.
    std::string ToData() const;
    /// Seconds since 1970.
    uint32_t ToTime() const;

    std::string m_data;
    bool m_isTcp = true;
    DateTime m_time = DateTime::Now();
  };

  static NetListener& Instance() { return processState<NetListener>(); }

  void OnSend(Transport transport, int cmd, std::string_view packet);
  void Start();
  /// The writer ends when it has nothing left to write. The next packet begins a new file.
  void Stop() { m_stop = true; }

  std::atomic<bool> Enable{false}, TcpEnable{true}, UdpEnable{false};

 private:
  void StartLocked();
  void Run(const Worker& worker);

  std::mutex m_lock;
  std::vector<NetData> m_datas;
  bool m_isWriting = false;
  std::atomic<bool> m_stop{false};
  std::unique_ptr<Worker> m_thread;
};

}  // namespace brelm
