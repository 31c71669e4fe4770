#pragma once
#include "math/VInt.h"

namespace brelm {

class SceneActor;

/// A buff that the guild has put on its boss from a certain time on. It is given once, for the time that it has left.
class GuildBossBuffItem {
 public:
  enum class BuffState { NoTrigger = 1, HasTrigger = 2 };

  /// One without a row never applies.
  GuildBossBuffItem(int buffId, int startSeconds);

  bool operator==(const GuildBossBuffItem& other) const {
    return m_buffId == other.m_buffId && startTime == other.startTime;
  }
  int buffId() const { return m_buffId; }
  /// Waits for the start time, and then for a boss.
  void UpdateBuff(VInt now);

  /// Seconds on the battle's clock; an end of -1 never comes.
  VInt startTime, endTime;
  BuffState CurState = BuffState::NoTrigger;
  List<LifePtr<SceneActor>> effectActorList;

 private:
  void AddBuff(VInt duration);

  int m_buffId;
};

}  // namespace brelm
