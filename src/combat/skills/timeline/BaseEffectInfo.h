#pragma once
#include "Ground.h"
#include "combat/skills/SkillTiming.h"
#include "combat/skills/timeline/EffectType.h"

namespace brelm {

class BaseSceneActor;

/// An entry on a skill's timeline: something that happens within a window of the play that queued it. What it does is
/// the business of the handle of its kind.
class BaseEffectInfo : public Object {
 public:
  enum class Phase { Queueing = 0, Waiting = 1, Using = 2, Invalid = 3 };

  BaseEffectInfo() = default;
  /// A copy has the kind and what `Clone` copies. It has not run, and stands on no timeline.
  BaseEffectInfo(const BaseEffectInfo& other);
  BaseEffectInfo& operator=(const BaseEffectInfo&) = delete;
  /// Gives the other entry this one's play, start, window and update flag.
  void Clone(BaseEffectInfo& target) const;

  /// Earlier starts first, then by kind; -1 against none.
  virtual int CompareTo(const BaseEffectInfo* other) const;
  /// Whether it runs on when its skill stops.
  virtual bool CanStayWhenSkillInterrupt() const { return false; }
  /// Ready for another play. Window, kind and play number stay: a kind that moves its window puts it back.
  virtual void Reset();

  // ---- Time
  /// The window on the actor clock.
  VInt StartTime() const { return m_SkillStartPlayTime + m_time.x; }
  VInt EndTime() const { return m_SkillStartPlayTime + m_time.y; }
  VInt EfefctRunTime() const { return RunTime; }
  bool CheckTimeStart() const { return RunTime >= m_time.x; }
  bool CheckIsEnd() const { return RunTime >= m_time.y; }
  /// The entry is being queued: its time begins at 0.
  void Init();
  /// Moves the run time on, once in a frame (the server's on lockstep maps) however often it is called.
  void Update(VInt deltaTime);
  /// Remembers where the owner stood when the skill first stopped without this entry.
  void Interrupt(BaseSceneActor* actor);

  /// Some timeline holds it: it is queued, waiting or in use. Such an entry must not be reset or queued again.
  bool IsLive() const { return m_isLive; }

  /// The handle's `Update` is called before every test for the end.
  bool m_IsUpdate = false;
  Phase m_curPhase = Phase::Queueing;
  EffectType m_type = EffectType::AttackInfoEffect;
  /// The number of the play that queued it, and that play's start on the actor clock.
  int m_skillSeq = 0;
  VInt m_SkillStartPlayTime;
  /// Start and end, in seconds of the run time.
  VInt2 m_time;
  /// Zero until `Interrupt`.
  VInt3 m_interruptPos, m_interruptForward;
  /// Seconds since it was queued, at the speed of its skill.
  VInt RunTime;

 private:
  friend class SkillEffectHandle;
  int m_updatedFrame = -1;
  bool m_isLive = false;
};

/// The window of a table row. The records of all kinds begin with it.
struct EffectWindow {
  EffectWindow() = default;
  EffectWindow(int startMs, int endMs) : timeX(Milliseconds(startMs)), timeY(Milliseconds(endMs)) {}
  VInt timeX, timeY;
};

/// An entry that is a record with a life on a timeline: `class Warning : public EffectEntry<Warning, WarningData>`.
template <class Entry, class Data>
class EffectEntry : public BaseEffectInfo, public Data {
 public:
  EffectEntry() = default;
  explicit EffectEntry(const Data& data) : Data(data) { m_time = {data.timeX, data.timeY}; }
  Ptr<Entry> Clone() const { return make<Entry>(static_cast<const Entry&>(*this)); }
};

}  // namespace brelm
