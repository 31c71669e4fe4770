#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"

namespace brelm {

class ActorFightLogicComponent;
class CSkill;

/// Does what the entries of one kind stand for. One handle serves all actors: it keeps nothing about any of them.
class BaseEffectHandle : public Object {
 public:
  /// A play begins: queues the skill's entries of this kind.
  virtual void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) = 0;
  /// The entry's window has begun, or begins again.
  virtual void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) = 0;
  /// Before every test for the end of an entry that has asked for it.
  virtual void Update(ActorFightLogicComponent&, BaseEffectInfo&) {}
  /// The entry has ended, by force when its skill stopped first. Also comes, not forced, for an entry that was dropped
  /// before its `Execute`.
  virtual void EndExecute(ActorFightLogicComponent&, BaseEffectInfo&, bool /*isForceStop*/) {}
  virtual EffectExecuteType GetEffectExecuteType() const = 0;

 protected:
  /// Gives the entry its kind, its play and the present time as the play's start, and queues it.
  static void Queue(BaseEffectInfo& entry, EffectType type, int skillSeq, ActorFightLogicComponent& fightLogic);

  /// The same with a copy of each prototype.
  template <class Entry>
  static void QueueCopies(const List<Ptr<Entry>>& prototypes, EffectType type, int skillSeq,
                          ActorFightLogicComponent& fightLogic) {
    for (const Ptr<Entry>& prototype : prototypes) Queue(*prototype->Clone(), type, skillSeq, fightLogic);
  }

  /// For kinds that queue the skill's own entries. An entry may outlive its play, and the skill be lent out again
  /// meanwhile: the skill then goes on with a copy, and the old one runs to its end untouched.
  template <class Entry>
  static Entry& TakeIdle(Ptr<Entry>& prototype) {
    if (prototype->IsLive()) prototype = prototype->Clone();
    return *prototype;
  }
};

}  // namespace brelm
