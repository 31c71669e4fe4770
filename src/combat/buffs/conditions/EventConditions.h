#pragma once
#include <deque>
#include <span>

#include "Ground.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/records/Thousandths.h"
#include "math/VInt.h"

namespace brelm {

class Buff;
class SceneActor;
struct ActorGetBuffTriggerEvent;
struct BuffTriggerEvent;

/// The event of the condition's own type has come.
class BuffAttackedCondition : public TriggerCondition {
 public:
  using TriggerCondition::TriggerCondition;

 protected:
  bool Matches(const BuffTriggerEvent& event) const override { return event.Is(m_type); }
};
using BuffCritedCondition = BuffAttackedCondition;
using BuffDodgeCondition = BuffAttackedCondition;

/// The same, but it is lost unless the carrier is casting when asked.
class BuffAttackCondition : public BuffAttackedCondition {
 public:
  using BuffAttackedCondition::BuffAttackedCondition;
  bool Check() override;
};

/// Hit, while casting, by one of that shape, army or faction.
class BuffSpecialAttackedCondition : public BuffAttackCondition {
 public:
  using BuffAttackCondition::BuffAttackCondition;

 protected:
  bool Matches(const BuffTriggerEvent& event) const override {
    return event.Is(m_type, 1) && event.m_conditions[0] == m_conditionVal;
  }

 private:
  const int m_conditionVal = Required(1);
};

/// Counts blows, and proposes a stack for each. A blow that hits many counts once, unless a parameter says otherwise.
class BlowCountingCondition : public TriggerCondition {
 public:
  void Init() override;
  bool Check() override;

 protected:
  BlowCountingCondition(const Buff& buff, int everyEventParameter)
      : TriggerCondition(buff), m_isConditionTrigger(ParseInt(everyEventParameter) == 1) {}
  /// From its skill sequence, group and repeat index. It is remembered.
  bool IsNewBlow(std::span<const int> blow);

  int m_triggerNum = 0;

 private:
  const bool m_isConditionTrigger;
  int m_skillSeq = -1;
  /// One list of repeats serves all groups.
  List<int> m_skillGroupList, m_repeatIndexs;
};

class BuffHitCondition : public BlowCountingCondition {
 public:
  explicit BuffHitCondition(const Buff& buff) : BlowCountingCondition(buff, 1) {}
  bool Check() override;

 protected:
  void OnEvent(const BuffTriggerEvent& event) override;
};

class BuffCritCondition : public BlowCountingCondition {
 public:
  explicit BuffCritCondition(const Buff& buff) : BlowCountingCondition(buff, 1) {}

 protected:
  void OnEvent(const BuffTriggerEvent& event) override;
};

/// Blows on victims of a shape, of a faction, or with a buff; 0 stands for any.
class BuffHitSpecificCondition : public BlowCountingCondition {
 public:
  explicit BuffHitSpecificCondition(const Buff& buff) : BlowCountingCondition(buff, 4) {}

 protected:
  void OnEvent(const BuffTriggerEvent& event) override;

 private:
  bool CarriesBuff(const SceneActor* victim) const;

  const int m_shape = ParseInt(1, -1), m_faction = ParseInt(2, -1), m_buffID = ParseInt(3);
};

/// Holds while the carrier has not been hurt for a time.
class BuffNoneDamageCondition : public TriggerCondition {
 public:
  using TriggerCondition::TriggerCondition;
  void Init() override;
  bool Check() override;

 protected:
  void OnEvent(const BuffTriggerEvent& event) override;

 private:
  const VInt m_noneDamageTime = FromThousandths(Required(1));
  VInt m_startTime;
};

/// For cards: a kill of one of three shapes, so many kills of its player, or every so many.
class BuffKillCondition : public TriggerCondition {
 public:
  explicit BuffKillCondition(const Buff& buff);
  void Init() override;
  bool Check() override;

 protected:
  bool Matches(const BuffTriggerEvent& event) const override;

 private:
  int KillsOfPlayer() const;

  List<int> m_targetKillTypeList;
  int m_killCount = 0, m_curKillCount = 0;
};

/// The carrier has got a buff of that kind, type or id; perhaps only from the source of this one.
class BuffGetBuffCondition : public ListeningCondition<ActorGetBuffTriggerEvent> {
 public:
  using ListeningCondition::ListeningCondition;

 protected:
  bool Matches(const ActorGetBuffTriggerEvent& event) const override;

 private:
  const BuffSelector m_awaited = BuffSelector::OfArrival(ParseInt(1));
  const bool m_checkSource = ParseInt(2) == 1;
};

/// Holds while the damage of the last so many milliseconds is at least a share of the carrier's health.
class BuffCheckDamageCondition : public TriggerCondition {
 public:
  using TriggerCondition::TriggerCondition;
  void Init() override;
  bool Check() override;

 protected:
  void OnEvent(const BuffTriggerEvent& event) override;

 private:
  struct Taken {
    VInt m_initTime;
    int m_damageValue;
  };

  const VInt m_checkDuration = FromThousandths(Required(1, false)), m_checkRatio = FromThousandths(Required(2, false));
  std::deque<Taken> m_damageInfos;
};

}  // namespace brelm
