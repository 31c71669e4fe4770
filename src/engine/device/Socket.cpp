/*
 * Turns the system's socket calls into methods that throw SocketError when they fail. A call
 * passes through systemCall, which repeats it after a signal and otherwise reports errno; connect
 * and receiveFrom look at errno themselves. An Endpoint holds the address in the form those calls
 * take, with length_ telling how much of its storage counts. A Socket owns its descriptor until
 * destruction, and isShutDown_ lets shutDown in one thread end a connect in another.
 */
#include "engine/device/Socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>
#include <system_error>
#include <utility>

#include "engine/base/Text.h"

namespace engine {
namespace {

/// The call's result; a signal is no failure.
template <class Call>
auto systemCall(std::string_view operation, Call call) {
  // Zero and above is success: 0 is a valid descriptor as well as a valid count.
  for (;;) {
    const auto result = call();
    if (result >= 0) return result;
    if (errno != EINTR) throw SocketError(operation, errno);
  }
}

// Also true when poll reports an error or a hang-up, which it does unasked; connect relies on this
// to learn of a refusal. A negative patience waits without limit.
bool waitFor(int descriptor, short event, Socket::Patience patience) {
  pollfd watched{descriptor, event, 0};
  return systemCall("poll", [&] { return poll(&watched, 1, static_cast<int>(patience.count())); }) > 0;
}

}  // namespace

// The text joins both, as in "connect: Connection refused".
SocketError::SocketError(std::string_view operation, int code)
    : IoError(concat(operation, ": ", std::generic_category().message(code))), code(code) {}

Endpoint::Endpoint(const std::string& address, int port) {
  // 0 passes, and binding to it lets the system choose a port, which local() then tells; 65536
  // throws.
  if (!std::in_range<uint16_t>(port)) throw FormatError(concat(port, " is no port"));
  if (auto* four = reinterpret_cast<sockaddr_in*>(raw()); inet_pton(AF_INET, address.c_str(), &four->sin_addr) == 1) {
    four->sin_family = AF_INET;
    four->sin_port = htons(static_cast<uint16_t>(port));
    // The length shrinks from the whole storage to that of the family, as bind and connect expect.
    length_ = sizeof *four;
    return;
  }
  auto* six = reinterpret_cast<sockaddr_in6*>(raw());
  if (inet_pton(AF_INET6, address.c_str(), &six->sin6_addr) != 1)
    throw FormatError(concat("\"", address, "\" is no address"));
  six->sin6_family = AF_INET6;
  six->sin6_port = htons(static_cast<uint16_t>(port));
  length_ = sizeof *six;
}

std::string Endpoint::address() const {
  char text[INET6_ADDRSTRLEN] = "";
  if (storage_.ss_family == AF_INET6) {
    inet_ntop(AF_INET6, &reinterpret_cast<const sockaddr_in6*>(raw())->sin6_addr, text, sizeof text);
  } else {
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(raw())->sin_addr, text, sizeof text);
  }
  return text;
}

// Both families keep it in the same place.
int Endpoint::port() const { return ntohs(reinterpret_cast<const sockaddr_in*>(raw())->sin_port); }

Socket::Socket(int descriptor) : descriptor_(descriptor) {}
Socket::Socket(Kind kind, const Endpoint& like)
    : Socket(systemCall("socket", [&] {
        return socket(like.storage_.ss_family, SOCK_CLOEXEC | (kind == Kind::Stream ? SOCK_STREAM : SOCK_DGRAM), 0);
      })) {}
// The system may give the number to the next file opened, so no thread may still be using it here.
Socket::~Socket() { close(descriptor_); }

// The size comes from the type of the value, so it must be exactly the type the option expects,
// such as int or timeval.
template <class T>
void Socket::setOption(int level, int name, const T& value) {
  systemCall("setsockopt", [&] { return setsockopt(descriptor_, level, name, &value, sizeof value); });
}

void Socket::setNoDelay() { setOption(IPPROTO_TCP, TCP_NODELAY, 1); }

void Socket::setBuffers(int receiveBytes, int sendBytes) {
  setOption(SOL_SOCKET, SO_RCVBUF, receiveBytes);
  setOption(SOL_SOCKET, SO_SNDBUF, sendBytes);
}

void Socket::setTimeOuts(Patience receive, Patience send) {
  // Splits milliseconds into seconds and microseconds: 1500 becomes 1 and 500000. Zero means no
  // limit. A wait that runs out surfaces as a SocketError from send or receive.
  for (const auto& [name, time] : {std::pair(SO_RCVTIMEO, receive), std::pair(SO_SNDTIMEO, send)})
    setOption(SOL_SOCKET, name, timeval{time.count() / 1000, time.count() % 1000 * 1000});
}

void Socket::bind(const Endpoint& local) {
  systemCall("bind", [&] { return ::bind(descriptor_, local.raw(), local.length_); });
}

Endpoint Socket::local() const {
  Endpoint own;
  systemCall("getsockname", [&] { return getsockname(descriptor_, own.raw(), &own.length_); });
  return own;
}

void Socket::connect(const Endpoint& remote) {
  // A shut-down that comes before the attempt has begun wakes nobody, so the attempt keeps looking for one.
  constexpr Patience kLook{10};
  // Without blocking, connect returns at once with EINPROGRESS, and the loop below can look at
  // isShutDown_ between waits.
  const int flags = fcntl(descriptor_, F_GETFL);
  fcntl(descriptor_, F_SETFL, flags | O_NONBLOCK);
  if (::connect(descriptor_, remote.raw(), remote.length_) != 0 && errno != EINPROGRESS)
    throw SocketError("connect", errno);
  while (!isShutDown_ && !waitFor(descriptor_, POLLOUT, kLook)) continue;
  // A writable socket may still have failed to connect; SO_ERROR holds the outcome, 0 for success.
  // After a shut-down it is not asked, and ECANCELED stands.
  int failure = ECANCELED;
  socklen_t length = sizeof failure;
  if (!isShutDown_) getsockopt(descriptor_, SOL_SOCKET, SO_ERROR, &failure, &length);
  if (failure != 0) throw SocketError("connect", failure);
  fcntl(descriptor_, F_SETFL, flags);
}

void Socket::listen() {
  systemCall("listen", [&] { return ::listen(descriptor_, SOMAXCONN); });
}

std::unique_ptr<Socket> Socket::accept() {
  // The constructor that takes a descriptor is private, so make_unique could not call it.
  return std::unique_ptr<Socket>(
      new Socket(systemCall("accept", [&] { return accept4(descriptor_, nullptr, nullptr, SOCK_CLOEXEC); })));
}

bool Socket::waitReadable(Patience patience) const { return waitFor(descriptor_, POLLIN, patience); }

size_t Socket::send(std::string_view bytes) {
  // With MSG_NOSIGNAL a closed other side gives an error to throw instead of a signal that would
  // end the process.
  return systemCall("send", [&] { return ::send(descriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL); });
}

void Socket::sendTo(std::string_view datagram, const Endpoint& remote) {
  systemCall("sendto", [&] {
    return sendto(descriptor_, datagram.data(), datagram.size(), MSG_NOSIGNAL, remote.raw(), remote.length_);
  });
}

size_t Socket::receive(char* buffer, size_t room) {
  return systemCall("recv", [&] { return recv(descriptor_, buffer, room, 0); });
}

std::optional<size_t> Socket::receiveFrom(char* buffer, size_t room, Endpoint& sender) {
  // The call shortens length_ to the sender's, so a reused endpoint needs its full length back
  // first.
  sender = {};
  const ssize_t count = recvfrom(descriptor_, buffer, room, MSG_DONTWAIT, sender.raw(), &sender.length_);
  // A count of 0 is an empty datagram, which differs from the empty optional.
  if (count >= 0) return count;
  if (errno == EAGAIN || errno == EINTR) return {};
  throw SocketError("recvfrom", errno);
}

void Socket::shutDown() noexcept {
  // Set before the waiting threads wake, so that they find isShutDown() true.
  isShutDown_ = true;
  shutdown(descriptor_, SHUT_RDWR);
}

}  // namespace engine
