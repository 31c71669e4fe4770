/*
 * Answers a name from a table of aliases first, otherwise from the resolver of the system, whose
 * answers become numeric text. The table has its own lock, since look-ups run on any thread. The
 * form with a flag runs the plain one on a separate thread and watches the flag while it waits.
 */
#include "engine/device/HostNames.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <unistd.h>

#include <climits>
#include <future>
#include <map>
#include <memory>
#include <mutex>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct Aliases {
  std::mutex lock;
  std::map<std::string, std::string> addresses;
};

/// The stand-in for a server outlives many a state of the process.
Aliases& aliases() {
  static Aliases all;
  return all;
}

}  // namespace

std::string HostNames::aliasOf(const std::string& name) {
  const std::lock_guard lock(aliases().lock);
  const auto found = aliases().addresses.find(name);
  return found == aliases().addresses.end() ? "" : found->second;
}

void HostNames::alias(const std::string& name, const std::string& address) {
  const std::lock_guard lock(aliases().lock);
  // An empty address stays in the table, but addressesOf takes it for no alias.
  aliases().addresses[name] = address;
}

List<std::string> HostNames::addressesOf(const std::string& name, const std::atomic<bool>& isUnwanted) {
  constexpr std::chrono::milliseconds kLook{10};
  // The task owns a copy of the name, as its thread may outlive this call. Unlike that of
  // std::async, this future does not wait when it is destroyed, so the throw below leaves at once.
  std::packaged_task<List<std::string>()> lookUp([name] { return addressesOf(name); });
  std::future<List<std::string>> answer = lookUp.get_future();
  std::thread(std::move(lookUp)).detach();
  while (answer.wait_for(kLook) != std::future_status::ready) {
    if (isUnwanted) throw IoError(concat("nobody waits any more for the address of ", name));
  }
  // Also throws here what the look-up threw on its thread.
  return answer.get();
}

List<std::string> HostNames::addressesOf(const std::string& name) {
  List<std::string> addresses;
  if (name.empty()) return addresses;
  if (const std::string address = aliasOf(name); !address.empty()) return {address};
  addrinfo wanted{}, *first = nullptr;
  // Without a socket type the system would list an address once for each type.
  wanted.ai_socktype = SOCK_STREAM;
  if (const int code = getaddrinfo(name.c_str(), nullptr, &wanted, &first); code != 0) {
    throw IoError(concat("cannot look up ", name, ": ", gai_strerror(code)));
  }
  const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> found(first, &freeaddrinfo);
  for (const addrinfo* one = first; one; one = one->ai_next) {
    char text[NI_MAXHOST];
    if (getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0) {
      if (!addresses.contains(text)) addresses.add(text);
    }
  }
  return addresses;
}

bool HostNames::isIPv4(const std::string& text) {
  in_addr address;
  return inet_pton(AF_INET, text.c_str(), &address) == 1;
}

bool HostNames::isIPv6(const std::string& text) {
  in6_addr address;
  return inet_pton(AF_INET6, text.c_str(), &address) == 1;
}

std::string HostNames::own() {
  char name[HOST_NAME_MAX + 1] = "";
  // The last byte is kept back, so even a name cut short ends with a zero.
  gethostname(name, sizeof name - 1);
  return name;
}

}  // namespace engine
