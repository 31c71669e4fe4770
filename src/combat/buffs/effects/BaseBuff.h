#pragma once
#include <optional>

#include "math/VInt.h"
#include "records/Record.h"
#include "schema/enums/BuffEffectType.h"

namespace brelm_resource {
struct ResBuffEffect;
}  // namespace brelm_resource

namespace brelm {

class ActorAttributeComponent;
class ActorBuffComponent;
class Buff;
class BuffDisplay;
class CreatureData;
class SceneActor;
struct ActorShieldBrokenEvent;
struct BuffTriggerEvent;

/// A buff that an effect brings, and for how many at once.
struct NestedBuff {
  static constexpr int kForACrowd = 10;
  int id, count;
};

/// One effect of a buff, made from a row of the effect table. This class keeps its time and its stacks; each kind says
/// in `Execute` what the stacks not yet applied do, in `LoseStacks` what goes with some of them, and takes back in
/// `EndExecute` all that it has done.
///
/// `Execute` may come many times before the one `EndExecute`: stacks are added, intervals pass, triggers fire. An
/// object of this very class does nothing but show its buff.
///
/// Each kind tells what the numbers of its row mean: "types" are the places of `effectType`, "values" those of
/// `effectValue`. A value is for each stack, and in thousandths unless `effectChangeType` is 1, as it must be where
/// an id, a count or milliseconds are meant. What a row leaves out is 0.
class BaseBuff : public Object {
 public:
  BaseBuff();
  ~BaseBuff() override;

  // ---- For the buff, in the order of a life
  void InitBuffRes(Buff& ownBuff, const Ptr<ResBuffEffect>& effectRes);
  /// `nValue` feeds the row's formulas; the smallest number leaves the values as they are.
  virtual void InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue);
  void BaseStart();
  void UpdateDelayExecute();
  void UpdateExecute();
  void UpdateEndExecute();
  /// Runs again from now. With `clearExecutedCount` all stacks are applied once more.
  void ReStart(bool clearExecutedCount);
  /// With the end of its buff the visual effects go as well.
  void RequestEndExecute(bool ownerBuffEnd);
  virtual void Release();

  // ---- For its container, once the carrier's bus is done with the event: a buff that follows may listen to the same
  // actor, and nobody can join the bus in the middle of an event
  virtual void OnTriggerEvent(const BuffTriggerEvent&) {}
  virtual void OnShieldBroken(const ActorShieldBrokenEvent&) {}

  // ---- What it is
  const ResBuffEffect& Row() const;
  Buff& OwnBuff() const { return *m_ownBuff; }
  /// Of its buff.
  int m_id() const;
  int m_buffSeq() const;
  int m_BuffEffectId() const;
  BuffEffectType m_effectValueType() const;
  /// The buffs that it may bring, as its row says.
  virtual List<NestedBuff> NestedBuffs() const { return {}; }
  /// An element of the row's `effectType`, 0 when it has no such.
  int TypeParam(int index) const;
  /// A converted element of the row's `effectValue`, 0 when it has no such.
  VInt ValueAt(int index) const { return index < m_effectValueList.count() ? m_effectValueList[index] : VInt::zero; }
  bool IsForever() const { return m_duration == VInt::MaxValue; }
  bool OutlivesBuff() const;
  /// There is something to take back: for its buff, this effect executes.
  bool IsApplied() const { return m_isApplied; }
  /// None while the carrier has none.
  ActorBuffComponent* m_component() const;
  BuffDisplay& Display() const;

  LifePtr<SceneActor> m_targetCreature, m_sourceActor;
  /// The first of `effectType`: the main parameter of most kinds.
  int m_effectTypeValue = 0;
  /// The first value, twice; without one they are 0 and 1.
  VInt m_effectValue, m_effectRadio;
  int m_nValue = 0;
  VInt m_startTime, m_delayTime, m_duration;
  int m_buffStackCount = 0, m_executedStackCount = 0;
  bool IsEnd = false, m_isDelayEnd = true;
  /// The one effect of its buff that shows the visual effects and plays the sound.
  bool m_isShowFx = false;

 protected:
  virtual void Execute() {}
  /// What was done once, such as a blow, stays done.
  virtual void LoseStacks() {}
  virtual void EndExecute() {}

  /// Negative after stacks were lost.
  int m_needExecuteStackCount() const { return m_buffStackCount - m_executedStackCount; }
  /// The row's values are thousandths, not whole numbers.
  bool IsRatio() const;
  VInt GetEffectValueFromType(VInt value) const;
  /// The first value as the table has it, whatever the formulas make of it for a carrier.
  int RowNumber() const;
  /// The carrier's; none when it has gone.
  ActorAttributeComponent* Attributes() const;
  CreatureData* Creature() const;

  List<VInt> m_effectValueList;

 private:
  void ComputeValues(int nValue);
  int CardBonus(int formulaId) const;
  void BaseEffectExecute();
  void TakeBack();

  Buff* m_ownBuff = nullptr;
  Ptr<ResBuffEffect> m_resBuffEffect;
  Ptr<BuffDisplay> m_display;
  LifePtr<ActorBuffComponent> m_container;
  VInt m_intervalTime;
  /// Of the last execution in this run.
  std::optional<VInt> m_lastExecution;
  bool m_isApplied = false;
};

}  // namespace brelm
