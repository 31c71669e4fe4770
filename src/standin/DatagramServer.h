#pragma once
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <random>

#include "engine/base/Threads.h"
#include "engine/device/Socket.h"

namespace standin {

/// The other end of the battle link: reliable, ordered messages over datagrams, for any number of clients, in any
/// weather. What the messages mean is its owner's business. It runs on the machine's own clock.
class DatagramServer {
 public:
  /// A message is its action type and its data. Called on the server's thread, which may send meanwhile.
  using Receiver = engine::Delegate<void(int64_t token, const std::string& message)>;
  /// What share of the datagrams, on both ways, is lost, comes twice, or is overtaken by the next.
  struct Weather {
    double loss = 0, doubling = 0, reordering = 0;
  };

  DatagramServer(const engine::Endpoint& place, Receiver receiver);

  /// Only a token that has been admitted can register. A new registration begins to count anew.
  void Admit(int64_t token);
  /// Nothing goes to it anymore, and what it sends is not heard: for its client the link is dead.
  void Dismiss(int64_t token);
  bool IsRegistered(int64_t token) const;
  /// Dropped while the token is not registered.
  void Send(int64_t token, std::string_view message);
  void SetWeather(const Weather& weather);
  engine::Endpoint Place() const { return m_socket.local(); }

 private:
  using Time = std::chrono::steady_clock::time_point;
  struct Client {
    std::optional<engine::Endpoint> address;
    /// The payloads of slices that are not acknowledged yet, and how many of them have gone out.
    std::deque<std::string> outgoing;
    size_t sent = 0;
    int lastSent = 0, lastReceived = 0;
    std::map<int, std::string> early;
    std::string message;
    Time lastNudge;
  };
  struct Datagram {
    std::string bytes;
    engine::Endpoint address;
  };

  void Run(const engine::Worker& worker);
  std::vector<Datagram> ThroughWeather(Datagram datagram, std::optional<Datagram>& overtaken);
  void Transmit(const engine::Endpoint& address, std::string_view payload);
  void Receive(const Datagram& datagram);
  void Register(const engine::Endpoint& address, int64_t token);
  void ReceiveSlice(int64_t token, Client& client, const std::string& payload);
  void Flush(Client& client);
  void Nudge(Client& client);

  const Receiver m_receiver;
  mutable std::recursive_mutex m_lock;
  std::map<int64_t, Client> m_clients;
  Weather m_weather;
  std::minstd_rand m_chance;
  std::optional<Datagram> m_overtakenIn, m_overtakenOut;
  engine::Socket m_socket;
  std::unique_ptr<engine::Worker> m_thread;
};

}  // namespace standin
