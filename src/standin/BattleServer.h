#pragma once
#include <optional>
#include <vector>

#include "standin/DatagramServer.h"
#include "standin/GameServer.h"

namespace standin {

/// One lockstep battle, without rules: it admits whoever asks for an area, gathers their actions into frames, sends
/// those to all, compares the clients' hashes, and gives a client what it has missed. Its owner says when a frame ends:
/// a test, or the Referee. Any thread may call it.
class BattleServer {
 public:
  /// An action is its type and its data, as on the link.
  using Frame = std::vector<std::string>;
  static constexpr int kPort = 10002;
  static constexpr int64_t kSeed = 20240229;

  struct Player {
    int64_t rid = 0;
    /// The same for each of his cards.
    int health = 20000, attack = 30;
    std::vector<int> cards{101, 102}, buffs;
  };
  enum class Presence {
    Away,
    /// He has asked for the area, and waits for a frame to begin with.
    Entering,
    /// He has got what he had missed.
    InStep
  };
  struct Hashes {
    int compared = 0, differing = 0;
  };

  /// It answers for the game server from now on, and must outlive it.
  BattleServer(GameServer& game, const std::string& address);

  /// Forgets the battle and its players; the next begins with frame 1.
  void Restart();
  /// With the open frame they come, each for a side of his own, and the battle's clock starts.
  void Admit(const std::vector<Player>& players, int seconds);
  /// With the open frame.
  void Terminate();

  Presence PresenceOf(int64_t rid) const;
  /// His link goes dead, until he asks for the area again.
  void CutLink(int64_t rid);
  /// Of all battles so far. Each hash is compared with the first that came for its frame.
  Hashes ComparedHashes() const;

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
  void CompareHash(const std::string& action);
  void Broadcast(const std::string& message);

  const std::string m_address;
  mutable std::recursive_mutex m_lock;
  std::vector<Frame> m_frames{1};
  struct Seat {
    /// The newest.
    int64_t token = 0;
    Presence presence = Presence::Away;
  };
  /// By role.
  std::map<int64_t, Seat> m_seats;
  /// By frame.
  std::map<uint64_t, uint64_t> m_firstHashes;
  Hashes m_hashes;
  int64_t m_lastToken = 0;
  std::optional<std::string> m_forgedState;

  /// The link's thread holds its own lock while it delivers, so it must never wait for the one above.
  mutable std::mutex m_inboxLock;
  Frame m_received;
  size_t m_taken = 0;

  DatagramServer m_link;
};

}  // namespace standin
