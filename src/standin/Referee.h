#pragma once
#include <condition_variable>
#include <optional>

#include "standin/BattleServer.h"
#include "standin/LineLink.h"

namespace standin {

/// Runs battles on the BattleServer: it admits the players and is the clock that ends the frames. Beside the game's own
/// links each client has a line to it, on which it tells what it has computed; the referee compares that frame by
/// frame.
///
///   from a client:  "is ROLE"   "saw FRAME STATE"   "at FRAME" (shown so far)   "say WORDS"
///   to all:         "open FRAME"   "say WORDS"
///
/// The pieces of a state end with ";". Any thread may call it.
class Referee {
 public:
  static constexpr int kPort = 10003, kFramesPerSecond = 30;

  struct Rules {
    std::vector<BattleServer::Player> players;
    /// Otherwise the battle begins with the first who is there, and the others replay what they have missed.
    bool waitsForAll = true;
    /// Otherwise the frames go as fast as all clients follow,
    bool isRealTime = false;
    /// and get so far ahead of a player who is away.
    int mostMissedFrames = 60;
  };
  struct Tally {
    int compared = 0, differing = 0;
    /// 0 while there is none; and the pieces of its states that differ.
    int firstDifference = 0;
    std::string differences;
  };

  Referee(BattleServer& battle, const std::string& address);
  ~Referee();

  /// All clients have left the last battle.
  void Begin(const Rules& rules);
  /// Of the battle that was begun last.
  Tally Compared() const;

 private:
  using Time = std::chrono::steady_clock::time_point;

  void Accept(const engine::Worker& worker);
  void Listen(LineLink& line, const engine::Worker& worker);
  void Compare(int frame, const std::string& state);
  void TellAll(const std::string& text);
  void RunClock(const engine::Worker& worker);
  bool IsFrameDue(Time now) const;
  int Count(BattleServer::Presence presence) const;

  BattleServer& m_battle;
  mutable std::mutex m_lock;
  std::condition_variable m_hasFollowed;
  Rules m_rules;
  bool m_hasBegun = false;
  Time m_lastFrame;
  /// By role.
  std::map<int64_t, int> m_shownFrames;
  /// By frame, until the second client has come so far.
  std::map<int, std::string> m_states;
  Tally m_tally;
  /// For those who come later.
  std::vector<std::string> m_said;

  engine::Socket m_door;
  std::list<LineLink> m_lines;
  std::list<engine::Worker> m_listeners;
  std::optional<engine::Worker> m_doorman, m_clock;
};

}  // namespace standin
