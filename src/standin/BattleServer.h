#pragma once

#include <vector>

#include "standin/DatagramServer.h"
#include "standin/GameServer.h"

namespace standin {

/// One lockstep battle, without rules: it admits whoever asks for an area, gathers their actions into frames, sends
/// those to all, and gives a client what it has missed. Its owner says when a frame ends. Any thread may call it.
class BattleServer {
 public:
  /// An action is its type and its data, as on the link.
  using Frame = std::vector<std::string>;
  static constexpr int kPort = 10002;
  static constexpr int64_t kSeed = 20240229;

  /// It answers for the game server from now on, and must outlive it.
  BattleServer(GameServer& game, const std::string& address);

  /// For the open frame.
  void Add(const std::string& action);
  /// With what the clients have sent since the last one.
  void CloseFrame();
  /// Frames count from 1.
  int OpenFrame() const;
  /// Up to the open one.
  std::vector<Frame> Frames() const;
  /// All that clients have sent, relayed or not.
  Frame Received() const;
  DatagramServer& Link() { return m_link; }

  /// Without these, the tokens that it hands out do not register, and what clients send goes no further.
  std::atomic<bool> admits{true}, relays{true};
  /// The next client that asks for missed frames gets these bytes.
  void ForgeFrameState(const std::string& bytes);

 private:
  void Enter(const GameServer::Request& request);
  void SendFrameState(const GameServer::Request& request);
  void Broadcast(const std::string& message);

  const std::string m_address;
  mutable std::recursive_mutex m_lock;
  std::vector<Frame> m_frames{1};
  /// The newest of each role.
  std::map<int64_t, int64_t> m_tokens;
  int64_t m_lastToken = 0;
  std::optional<std::string> m_forgedState;

  /// The link's thread holds its own lock while it delivers, so it must never wait for the one above.
  mutable std::mutex m_inboxLock;
  Frame m_received;
  size_t m_taken = 0;

  DatagramServer m_link;
};

}  // namespace standin
