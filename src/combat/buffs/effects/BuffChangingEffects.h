#pragma once
#include "Ground.h"
#include "combat/buffs/BuffMarks.h"
#include "combat/buffs/effects/BaseBuff.h"

namespace brelm {

class Buff;
struct BuffTriggerEvent;

// Effects that add, remove and change other buffs.

class BuffAddBuff : public BaseBuff {
 public:
  List<NestedBuff> NestedBuffs() const override { return {{m_effectTypeValue, 2}}; }

 protected:
  void Execute() override;
};

/// Takes stacks from the buffs of a type or an id.
class BuffClear : public BaseBuff {
 protected:
  void Execute() override;
};

/// One of the pool of its buff's row, by weight.
class BuffRandom : public BaseBuff {
 protected:
  void Execute() override;
};

/// Adds a buff that is missing, raises it to two stacks, or gives it as many as its own condition has counted.
class BuffStackCountChange : public BaseBuff {
 protected:
  void Execute() override;
};

/// Whom the carrier hits with a skill may get a buff.
class BuffSkillCastAddBuff : public BaseBuff {
 public:
  void OnTriggerEvent(const BuffTriggerEvent& event) override;
  List<NestedBuff> NestedBuffs() const override;
  void Release() override;

 protected:
  void Execute() override;
  void EndExecute() override;

 private:
  bool m_registed = false;
};

/// Lengthens buffs that stand, or those that come while it lasts.
class BuffAddTime : public BaseBuff {
 protected:
  void Execute() override;
  void EndExecute() override;

 private:
  VInt ExtraTime() const;
  bool IsForLaterBuffs() const { return TypeParam(1) != 0; }
  BuffAddTimeValue Promise() const { return {m_effectTypeValue, IsRatio(), ExtraTime()}; }
  List<Ptr<Buff>> StandingBuffs() const;
};

}  // namespace brelm
