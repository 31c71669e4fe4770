#include "engine/device/Ping.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Cipher.h"
#include "engine/device/HostNames.h"

namespace engine {
namespace {

/// What differs between the two worlds of addresses.
struct Family {
  int domain, protocol;
  char request, reply;
};
constexpr Family kIPv4{AF_INET, IPPROTO_ICMP, 8, 0}, kIPv6{AF_INET6, IPPROTO_ICMPV6, char(128), char(129)};

class Socket {
 public:
  /// Most systems let anybody ask for an echo; on others it takes a right that only some processes have.
  explicit Socket(const Family& family) : handle_(socket(family.domain, SOCK_DGRAM, family.protocol)) {
    if (handle_ >= 0) return;
    handle_ = socket(family.domain, SOCK_RAW, family.protocol);
    hasIpHeader_ = family.domain == AF_INET;
  }
  ~Socket() {
    if (handle_ >= 0) close(handle_);
  }
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  bool isOpen() const { return handle_ >= 0; }

  bool send(const std::string& address, std::string_view packet) const {
    sockaddr_in6 target{};
    auto& target4 = reinterpret_cast<sockaddr_in&>(target);
    const bool isOld = inet_pton(AF_INET, address.c_str(), &target4.sin_addr) == 1;
    if (!isOld) inet_pton(AF_INET6, address.c_str(), &target.sin6_addr);
    target.sin6_family = isOld ? AF_INET : AF_INET6;
    return sendto(handle_, packet.data(), packet.size(), 0, reinterpret_cast<const sockaddr*>(&target),
                  isOld ? sizeof target4 : sizeof target) >= 0;
  }

  /// The next packet, or nothing when none comes soon.
  std::string receive() const {
    pollfd wait{handle_, POLLIN, 0};
    if (poll(&wait, 1, 50) <= 0) return {};
    std::string packet(1500, '\0');
    packet.resize(static_cast<size_t>(std::max<ssize_t>(recv(handle_, packet.data(), packet.size(), 0), 0)));
    if (hasIpHeader_ && !packet.empty()) packet.erase(0, static_cast<size_t>(packet[0] & 15) * 4);
    return packet;
  }

 private:
  int handle_;
  bool hasIpHeader_ = false;
};

/// Type, code, checksum, four bytes of our own, and something by which the answer is known again.
std::string packetFor(const Family& family, const std::string& mark) {
  std::string packet = std::string(8, '\0') + mark;
  packet[0] = family.request;
  uint32_t sum = 0;
  for (size_t i = 0; i < packet.size(); i += 2) {
    sum += static_cast<uint32_t>(static_cast<uint8_t>(packet[i]) << 8 | static_cast<uint8_t>(packet[i + 1]));
  }
  while (sum >> 16) sum = (sum & 0xFFFF) + (sum >> 16);
  sum = ~sum;
  packet[2] = static_cast<char>(sum >> 8);
  packet[3] = static_cast<char>(sum);
  return packet;
}

}  // namespace

Ping::Ping(const std::string& address)
    : worker_("ping", [this, address](const Worker& worker) { ask(address, worker); }) {}

void Ping::ask(const std::string& address, const Worker& worker) {
  if (!HostNames::isIPv4(address) && !HostNames::isIPv6(address)) return;
  const Family& family = HostNames::isIPv4(address) ? kIPv4 : kIPv6;
  const Socket socket(family);
  if (!socket.isOpen()) {
    Log::warning("This system does not let the program ask for an echo.");
    return;
  }
  const std::string mark = Cipher::randomBytes(16);
  const auto start = std::chrono::steady_clock::now();
  if (!socket.send(address, packetFor(family, mark))) return;
  while (!worker.shouldStop()) {
    const std::string packet = socket.receive();
    if (packet.size() < 8 + mark.size() || packet[0] != family.reply || !packet.ends_with(mark)) continue;
    const auto time = std::chrono::steady_clock::now() - start;
    milliseconds_ = static_cast<int>(std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
    return;
  }
}

}  // namespace engine
