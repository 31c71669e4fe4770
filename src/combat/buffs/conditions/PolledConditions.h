#pragma once
#include "Ground.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/records/Thousandths.h"
#include "math/VInt.h"

namespace brelm {

class Buff;

// Conditions that look at the carrier whenever they are asked.

class BuffDeathCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  bool Check() override;
};

/// Holds in the buff's last update.
class BuffEndCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  bool Check() override;
};

/// The carrier has that buff with at least so many stacks; perhaps only from the source of this one.
class BuffIDExistCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  bool Check() override;

 private:
  const int m_buffID = ParseInt(1), m_stackCount = ParseInt(2);
  const bool m_checkSource = Text(3) == "1";
};

/// The same for a buff of one of the types.
class BuffTypeExistCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  bool Check() override { return HasType(m_checkSource); }

 protected:
  bool HasType(bool fromOwnSource) const;

 private:
  const List<int> buffTypeArr = ParseIntList(1);
  const bool m_checkSource = ParseInt(2) == 1;
};

class BuffTypeNoneExistCondition : public BuffTypeExistCondition {
 public:
  using BuffTypeExistCondition::BuffTypeExistCondition;
  bool Check() override { return !HasType(false); }
};

/// Health at most or at least a share; or, despite the name of that type, unchanged since the last check.
class BuffHPCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  void Init() override;
  bool Check() override;

 private:
  const VInt m_hpConditionValue = FromThousandths(Required(1, false));
  int64_t m_prevHP = 0;
};

/// At once, and then once in a period.
class BuffTimeCondition : public BuffConditionBase {
 public:
  explicit BuffTimeCondition(const Buff& buff);
  void Init() override;
  bool Check() override;

 private:
  VInt m_loopTime, m_startTime;
};

/// So many stages of the Peerless gauge are full, or one more has filled.
class BuffPeerlessCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  void Init() override;
  bool Check() override;

 private:
  int FullStages() const;

  int peerlessNum = 0;
};

/// Once for each combo whose skill has one of the priorities.
class BuffSkillReleaseCondition : public BuffConditionBase {
 public:
  explicit BuffSkillReleaseCondition(const Buff& buff) : BuffConditionBase(buff) { Required(1); }
  void Init() override;
  bool Check() override;

 private:
  const List<int> m_skillKinds = AllInts();
  int m_comboSign = -1;
};

/// The player's chain of hits is so long, has ended (for a length below 1), or has grown by another step.
class BuffComboCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  void Init() override;
  bool Check() override;

 private:
  const int m_combo = Required(1);
  int m_maxCombo = 0;
  bool m_isReadyCheckCombo = false;
};

/// The carrier has one of the shapes.
class BuffActorShapeCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  void Init() override;
  bool Check() override { return m_canTrigger; }

 private:
  bool m_canTrigger = false;
};

class BuffCheckRideState : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;
  bool Check() override;

 private:
  const bool m_checkRideOn = ParseInt(1) != 0;
};

}  // namespace brelm
