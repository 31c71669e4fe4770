#pragma once

#include <set>
#include <string>

#include "Ground.h"
#include "standin/LineLink.h"

namespace brelm {

/// One client's side of the line to the stand-in's Referee. After each frame of a lockstep battle it tells all that the
/// client has computed, and it keeps the rendered frames in step with the server's, however fast those come.
class Witness : public Object {
 public:
  Witness(const std::string& address, int64_t rid);

  /// From before a battle is entered until it has ended.
  void Begin();
  void End();

  /// After a rendered frame: waits until the next is due, at most for its time. False outside a battle.
  bool Pace(int framesPerSecond);

  /// To all clients, this one included.
  void Say(const std::string& words) { m_line.Write("say " + words); }
  /// Waits a moment if need be. Throws when the referee has gone.
  bool HasHeard(const std::string& words, bool waits);

  /// In any battle so far: "move", "skill", "bullet", "ball", "buff", "wound", "guard", "grab", "throw".
  bool HasSeen(const std::string& what) const { return m_seen.contains(what); }

  /// From now on an actor loses a point of health whenever the clients are about to exchange their hashes.
  void Spoil() { m_spoils = true; }
  /// 0 until that has happened.
  int FirstSpoiledFrame() const { return m_firstSpoiledFrame; }

 private:
  void Look();
  void SpoilFrame(int frame);
  std::string DescribeActors();
  std::string DescribeSummons();
  void Listen(std::chrono::milliseconds patience);
  void Notice(const char* what, bool hasHappened);

  standin::LineLink m_line;
  bool m_isInBattle = false, m_spoils = false;
  int m_openFrame = 0, m_toldFrame = 0, m_firstSpoiledFrame = 0;
  /// The server's frames that the rendered ones have had time for.
  double m_shownFrames = 0;
  std::set<std::string> m_heard, m_seen;
  /// Who was in somebody's grip in the last frame, by unique id.
  std::set<int64_t> m_caught;
};

}  // namespace brelm
