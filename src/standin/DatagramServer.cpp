/*
 * Cuts messages into numbered slices, sends them as datagrams, and puts arriving slices back in
 * order before the owner hears a message. Send queues slices and Flush keeps a limited number
 * under way, until acknowledgements make room. One thread receives, sorts datagrams by the
 * sender's address and regularly nudges the clients about gaps. Both directions pass through
 * ThroughWeather, which loses, doubles or reorders datagrams. All this state is under one
 * recursive lock, so the receiver may call Send from within a delivery.
 */
#include "standin/DatagramServer.h"

#include "standin/Wire.h"

namespace standin {
namespace {

enum Code : char { kRegister = 2, kRegistered, kAcknowledge, kResend, kSlice };

constexpr size_t kSliceData = 512;
/// A client gives up when more than 200 slices wait behind a gap.
constexpr size_t kUnderWay = 128;
constexpr std::chrono::milliseconds kPatience{3};

// Numbers run from 1 to 65535 and then start at 1 again. 0 is never given to a slice, so a count
// of 0 means that none has passed yet.
int after(int index) { return index % 65535 + 1; }
int indexOf(std::string_view payload) { return static_cast<int>(numberAt(payload, 0, 2)); }
// Control payloads have 0 where a slice has its number, then the code and the value.
std::string control(Code code, uint64_t value, size_t width = 2) {
  return bytesOf(0, 2) + char{code} + bytesOf(value, width);
}

}  // namespace

DatagramServer::DatagramServer(const engine::Endpoint& place, Receiver receiver)
    : m_receiver(std::move(receiver)), m_socket(engine::Socket::Kind::Datagrams, place) {
  m_socket.setBuffers(1 << 22, 1 << 22);
  m_socket.bind(place);
  // The thread starts last, because Run uses the bound socket at once.
  m_thread =
      std::make_unique<engine::Worker>("stand-in datagrams", [this](const engine::Worker& worker) { Run(worker); });
}

void DatagramServer::Admit(int64_t token) {
  const std::lock_guard lock(m_lock);
  // This creates an entry without an address, which is what admitted but not registered means. An
  // existing client stays as it is.
  m_clients[token];
}

void DatagramServer::Dismiss(int64_t token) {
  const std::lock_guard lock(m_lock);
  m_clients.erase(token);
}

bool DatagramServer::IsRegistered(int64_t token) const {
  const std::lock_guard lock(m_lock);
  return m_clients.contains(token) && m_clients.at(token).address;
}

void DatagramServer::SetWeather(const Weather& weather) {
  const std::lock_guard lock(m_lock);
  m_weather = weather;
}

void DatagramServer::Send(int64_t token, std::string_view message) {
  const std::lock_guard lock(m_lock);
  if (!IsRegistered(token)) return;
  Client& client = m_clients[token];
  // The message must hold at least its type byte, since substr(1) throws for an empty one.
  const std::string_view data = message.substr(1);
  // Rounds up: 1025 bytes of data make three slices, marked 1, 2 and 255 for the last. Empty data
  // still makes one slice, to carry the type.
  const size_t slices = std::max<size_t>(1, (data.size() + kSliceData - 1) / kSliceData);
  for (size_t i = 0; i < slices; ++i) {
    client.lastSent = after(client.lastSent);
    client.outgoing.push_back(bytesOf(client.lastSent, 2) + char{kSlice} + bytesOf(i + 1 == slices ? 255 : i + 1, 1) +
                              message[0] + std::string(data.substr(i * kSliceData, kSliceData)));
  }
  Flush(client);
}

void DatagramServer::Flush(Client& client) {
  // The slices that have gone out are always the first ones in the queue, so sent is both their
  // count and the position of the next.
  while (client.sent < std::min(client.outgoing.size(), kUnderWay))
    Transmit(*client.address, client.outgoing[client.sent++]);
}

std::vector<DatagramServer::Datagram> DatagramServer::ThroughWeather(Datagram datagram,
                                                                     std::optional<Datagram>& overtaken) {
  const auto happens = [&](double share) { return std::bernoulli_distribution(share)(m_chance); };
  if (happens(m_weather.loss)) return {};
  // Each direction holds back one datagram at a time, and it waits until another gets through. If
  // A is held and B comes doubled, the result is B, B, A.
  if (!overtaken && happens(m_weather.reordering)) {
    overtaken = std::move(datagram);
    return {};
  }
  std::vector<Datagram> arriving(happens(m_weather.doubling) ? 2 : 1, datagram);
  if (overtaken) arriving.push_back(*std::exchange(overtaken, std::nullopt));
  return arriving;
}

void DatagramServer::Transmit(const engine::Endpoint& address, std::string_view payload) {
  for (const Datagram& one : ThroughWeather({datagramOf(payload), address}, m_overtakenOut))
    m_socket.sendTo(one.bytes, one.address);
}

void DatagramServer::Run(const engine::Worker& worker) {
  std::string buffer(65536, '\0');
  while (!worker.shouldStop()) {
    engine::Endpoint sender;
    const auto length = m_socket.receiveFrom(buffer.data(), buffer.size(), sender);
    // The wait happens before the lock is taken, so other threads can send meanwhile. It is short
    // because the nudges below depend on this loop.
    if (!length) m_socket.waitReadable(kPatience);
    const std::lock_guard lock(m_lock);
    if (length) {
      for (const Datagram& one : ThroughWeather({buffer.substr(0, *length), sender}, m_overtakenIn)) Receive(one);
    }
    for (auto& [token, client] : m_clients) Nudge(client);
  }
}

/// Asks for what is missed and offers what may be, without waiting for the client's slower clocks.
void DatagramServer::Nudge(Client& client) {
  const Time now = std::chrono::steady_clock::now();
  if (!client.address || now - client.lastNudge < kPatience) return;
  client.lastNudge = now;
  std::string missed = control(kResend, after(client.lastReceived));
  size_t passed = 0;
  // The list starts with the next slice due and ends once every early one is passed. With 5
  // received last and 7 and 9 early, it asks for 6 and 8.
  for (int index = after(after(client.lastReceived)); passed < client.early.size() && missed.size() < kSliceData;
       index = after(index)) {
    client.early.contains(index) ? void(++passed) : void(missed += bytesOf(index, 2));
  }
  // When the last slice sent is lost, no later one reveals a gap, so under simulated loss the
  // request goes out regardless.
  if (!client.early.empty() || m_weather.loss > 0) Transmit(*client.address, missed);
  for (size_t i = 0; i < std::min<size_t>(client.sent, m_weather.loss > 0 ? 16 : 0); ++i)
    Transmit(*client.address, client.outgoing[i]);
}

void DatagramServer::Register(const engine::Endpoint& address, int64_t token) {
  // A new socket may get the port of an earlier one, whose token must not claim its datagrams.
  for (auto& [other, client] : m_clients) {
    if (other != token && client.address == address) client = {};
  }
  const auto known = m_clients.find(token);
  // Only a new address resets the counts. A client that repeats its registration from the same
  // address keeps its slices and just gets the reply again.
  if (known != m_clients.end() && known->second.address != address) known->second = {.address = address};
  // The value is 0 for an admitted token and 1 for an unknown one.
  Transmit(address, control(kRegistered, known == m_clients.end(), 4));
}

void DatagramServer::Receive(const Datagram& datagram) {
  // A datagram that yields no payload becomes an empty one and falls to the length check.
  const std::string payload = payloadOf(datagram.bytes).value_or("");
  if (payload.size() < 5) return;
  if (payload[2] == kRegister && payload.size() == 11)
    return Register(datagram.address, static_cast<int64_t>(numberAt(payload, 3, 8)));
  const auto sender =
      std::ranges::find_if(m_clients, [&](const auto& entry) { return entry.second.address == datagram.address; });
  if (sender == m_clients.end()) return;
  auto& [token, client] = *sender;
  if (payload[2] == kSlice) return ReceiveSlice(token, client, payload);

  const auto underWay = client.outgoing.begin() + static_cast<ptrdiff_t>(client.sent);
  const auto meant = std::ranges::find(client.outgoing.begin(), underWay, indexOf(payload.substr(3)), &indexOf);
  // A number that is no longer under way, as in a repeated acknowledgement, is ignored.
  if (meant == underWay) return;
  if (payload[2] == kResend) return Transmit(datagram.address, *meant);
  // An acknowledgement covers all slices up to its own. With 10 to 14 under way, 12 leaves two.
  // The count is taken first because erase invalidates the iterators.
  client.sent = underWay - meant - 1;
  client.outgoing.erase(client.outgoing.begin(), meant + 1);
  Flush(client);
}

void DatagramServer::ReceiveSlice(int64_t token, Client& client, const std::string& payload) {
  // The distance is taken around the circle of numbers: after 65534, slice 1 is 2 ahead. An old
  // slice comes out near 65535 and fails the limit below.
  const int ahead = (indexOf(payload) - client.lastReceived + 65535) % 65535;
  if (ahead > 0 && ahead < 2000) client.early[indexOf(payload)] = payload;
  while (const auto next = client.early.extract(after(client.lastReceived))) {
    client.lastReceived = next.key();
    // Each slice repeats the action type at position 4; only the first one of a message
    // contributes it.
    client.message += next.mapped().substr(client.message.empty() ? 4 : 5);
    if (numberAt(next.mapped(), 3, 1) == 255) m_receiver(token, std::exchange(client.message, {}));
  }
  // A duplicate is acknowledged again when there is no gap, as the earlier reply may be lost.
  // Behind a gap only the slice that was due brings a reply.
  if (client.early.empty() || ahead == 1) Transmit(*client.address, control(kAcknowledge, client.lastReceived));
}

}  // namespace standin
