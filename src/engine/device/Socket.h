#pragma once

#include <sys/socket.h>
#include <atomic>
#include <chrono>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/Error.h"

namespace engine {

/// What the system has refused, with its error number.
class SocketError : public IoError {
 public:
  SocketError(std::string_view operation, int code);
  const char* typeName() const noexcept override { return "SocketError"; }

  const int code;
};

/// An address of either family with a port.
class Endpoint {
 public:
  Endpoint() = default;
  /// The address as a number. Anything else, and a port that there cannot be, throws FormatError.
  Endpoint(const std::string& address, int port);

  /// Any address of this device, in the same family.
  Endpoint wildcard(int port) const { return {storage_.ss_family == AF_INET6 ? "::" : "0.0.0.0", port}; }
  std::string address() const;
  int port() const;
  bool operator==(const Endpoint& other) const { return port() == other.port() && address() == other.address(); }

 private:
  friend class Socket;
  const sockaddr* raw() const { return reinterpret_cast<const sockaddr*>(&storage_); }
  sockaddr* raw() { return reinterpret_cast<sockaddr*>(&storage_); }

  sockaddr_storage storage_{};
  socklen_t length_ = sizeof storage_;
};

/// A socket of the system. Several threads may wait in it at once, and `shutDown` from any thread wakes them all; it is
/// destroyed when they have left. Failures throw SocketError.
class Socket {
 public:
  enum class Kind { Stream, Datagrams };
  using Patience = std::chrono::milliseconds;

  /// In the family of the endpoint.
  Socket(Kind kind, const Endpoint& like);
  ~Socket();
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  void setNoDelay();
  void setBuffers(int receiveBytes, int sendBytes);
  void setTimeOuts(Patience receive, Patience send);

  void bind(const Endpoint& local);
  Endpoint local() const;
  /// Waits for the other side, or for `shutDown`: then it throws.
  void connect(const Endpoint& remote);
  void listen();
  /// The connection that waits.
  std::unique_ptr<Socket> accept();

  /// Tells whether something has come, the end included.
  bool waitReadable(Patience patience) const;
  /// How many bytes have gone out, which need not be all.
  size_t send(std::string_view bytes);
  void sendTo(std::string_view datagram, const Endpoint& remote);
  /// 0 is the end of the stream.
  size_t receive(char* buffer, size_t room);
  /// Never waits: nothing when no datagram is there.
  std::optional<size_t> receiveFrom(char* buffer, size_t room, Endpoint& sender);

  void shutDown() noexcept;
  bool isShutDown() const noexcept { return isShutDown_; }

 private:
  explicit Socket(int descriptor);
  template <class T>
  void setOption(int level, int name, const T& value);

  int descriptor_;
  std::atomic<bool> isShutDown_{false};
};

}  // namespace engine
