#pragma once
#include "Ground.h"
#include "combat/buffs/BuffMarks.h"
#include "combat/buffs/effects/BaseBuff.h"

namespace brelm {

class Buff;
struct BuffTriggerEvent;

// Effects that add, remove and change other buffs.

/// Type: the buff. Value: its stacks.
class BuffAddBuff : public BaseBuff {
 public:
  List<NestedBuff> NestedBuffs() const override { return {{m_effectTypeValue, 2}}; }

 protected:
  void Execute() override;
};

/// Takes stacks from other buffs. Types: up to 999 those of a type, else of an id; 1 for those of the own source only.
/// Value: how many stacks, 0 for all.
class BuffClear : public BaseBuff {
 protected:
  void Execute() override;
};

/// One of its buff's `buffPool`, which has ids and weights by turns.
class BuffRandom : public BaseBuff {
 protected:
  void Execute() override;
};

/// Type: another buff. Values: 1 adds it if it is missing, 2 raises it to two stacks, 3 gives it as many as the own
/// buff's condition has counted; 1 if its time begins anew.
class BuffStackCountChange : public BaseBuff {
 protected:
  void Execute() override;
};

/// Whom the carrier hits with a skill may get a buff. Types: the skill's priority, -1 for any; the buff; 1 for critical
/// hits only. Values: the chance, and extra stacks.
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

/// Types: which buffs last longer (1 to 9 those of a kind, up to 999 of a type, else of an id); 0 for those that stand,
/// else those that come while it lasts, whose types end at 99. Value: a share in millionths, or milliseconds.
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
