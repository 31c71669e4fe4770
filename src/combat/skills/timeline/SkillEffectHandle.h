#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"

namespace brelm {

class ActorFightLogicComponent;
class ActorMoveComponent;
class CAttackedInfo;

/// One actor's timeline: the entries of the running skill, and those of earlier ones that were allowed to stay.
///
/// An entry is queued, waits from the next tick on, is in use within its window, and is dropped. Handles may do
/// anything meanwhile, even stop the skill or begin another.
class SkillEffectHandle {
 public:
  explicit SkillEffectHandle(ActorFightLogicComponent& fightLogic) : m_fightLogic(fightLogic) {}
  SkillEffectHandle(const SkillEffectHandle&) = delete;
  ~SkillEffectHandle() { Forget(); }

  void QueueEffect(const Ptr<BaseEffectInfo>& info);
  /// Moves the time of all entries on; starts, repeats and ends those of the logic.
  void UpdateLogic(VInt deltaTime);
  /// Starts and ends those of the view.
  void Update();

  /// A play has stopped, or all have with a negative number. Its entries end unless they can stay; with `clearAll` and
  /// without `skillEnd` even then. What is only queued is not touched.
  void Clear(int clearSeq, bool clearAll, bool revertConsume, bool skillEnd);
  /// The entries of that kind, whichever play they belong to.
  void EndAll(EffectType type);
  /// Drops everything without a word to the handles: the owner goes back to its pool.
  void Forget();
  bool IsEmpty() const { return m_queueList.empty() && m_list.empty() && m_usingList.empty(); }

  /// The first attack of that play which hits through its effect, is open now and may still hit the mover.
  Ptr<CAttackedInfo> GetActiveFxHitAttInfo(ActorMoveComponent* mover, int skillSeq) const;

  /// The keys whose cooldown and costs are given back when their skill is cut short.
  static const List<std::string>& ConsumeComboKey();

 private:
  using Entries = List<Ptr<BaseEffectInfo>>;
  bool Is(const BaseEffectInfo& info, EffectExecuteType type) const;
  void AdmitQueued();
  bool CheckCanStart(const Ptr<BaseEffectInfo>& info);
  void CheckCanEnd(const Ptr<BaseEffectInfo>& info);
  void CheckRepeat(BaseEffectInfo& info);
  void End(Entries& list, const Ptr<BaseEffectInfo>& info, bool isForceStop);

  ActorFightLogicComponent& m_fightLogic;
  Entries m_queueList;
  /// Those that wait, the earliest start last.
  Entries m_list;
  /// In the order in which they started.
  Entries m_usingList;
};

}  // namespace brelm
