#pragma once
#include <optional>

#include "combat/buffs/BuffBaseData.h"
#include "combat/buffs/BuffKinds.h"
#include "math/VInt.h"
#include "records/Record.h"
#include "schema/enums/EEventType.h"

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

class BaseBuff;
class BuffConditionBase;
class SceneActor;
struct ActorBuffAddEvent;

/// One row of the buff table standing on one actor. It keeps time and stacks; its effect objects do the work, at once
/// or, in a trigger buff, whenever its condition holds.
///
/// Its life is one phase, which only this class changes: Waiting <-> Working -> Ended -> Removed. An interval is the
/// time from one turn of the effects to the next: a trigger buff tests nothing meanwhile, any other starts anew after
/// it. The effects run on in every tick.
///
/// Buffs are pooled by id with their effects and their condition: `AttachPlayerData` begins a life, `Release` ends it.
/// Times are seconds of the actor clock, and a negative duration is endless.
class Buff : public Object {
  enum class Phase {
    /// For its condition: no effect begins, but those that have begun run on.
    Waiting,
    Working,
    /// Effects that outlive it may run on: it lingers until they have ended.
    Ended,
    /// It leaves its container as soon as that has done its work, or lies in the pool.
    Removed,
  };
  /// Of a trigger buff in area mode, which fires once in its life.
  enum class AreaPhase { Watching, Reached, Confirmed, Fired };

 public:
  explicit Buff(int seq);
  ~Buff() override;

  // ---- For the pool
  /// Builds the effects. Without a row the buff stays empty.
  void Init(int seq, int buffId, const ActorBuffAddEvent& add, int nValue);
  /// Chance and duration are computed anew only with `forceSet` or another formula value.
  void AttachPlayerData(int seq, const ActorBuffAddEvent& add, int nValue, bool forceSet);
  void Release();

  // ---- For the container
  void Execute(bool ignoreStartTime, bool InitBuffUI, bool ignoreIntervalStartTime);
  void Restart(bool resetStartTime);
  /// Tells how many stacks it has fired for others: `TriggerBuff` hands them on.
  int Update();
  /// Its time is over: the next update is the last.
  void Expire() { SetBuffRealLastTime(Age()); }
  /// For its container: all effects end with it.
  void Remove() { Finish(Phase::Removed); }
  /// Shows everything again after the carrier was out of view.
  void ResumeEffect();
  /// Hands the buff, which has fired, on to its targets.
  void TriggerBuff(int buffStackCount);
  void showBuffTips() const;

  // ---- Stacks and time
  int m_buffStackCount() const { return m_stackCount; }
  /// Held to the limit. The effects do not hear of it.
  void SetBuffStackCount(int count);
  /// The effects start again and apply the difference.
  void AddBuffStackCount(int num);
  /// To triggers that count them.
  void TellStacks() const;
  VInt m_startTime() const { return m_start; }
  void SetStartTime(VInt time);
  VInt m_buffRealLastTime() const { return m_lastTime; }
  void SetBuffRealLastTime(VInt time);
  bool IsEndless() const { return m_lastTime < VInt::zero; }
  int m_buffSeq() const { return m_seq; }
  void SetBuffSeq(int seq) { m_seq = m_baseData->m_buffSeq = seq; }
  /// Takes over the number and the start times of the buff that it replaces.
  void CloneFrom(const Ptr<Buff>& old);
  void RefreshTime();
  /// Whether the repeat interval is running.
  bool CheckIsInterval() const;
  /// The server frame in which it began; -1 before.
  int StartFrameSeq() const;

  // ---- How it stands
  /// Whether it waits for its condition each time before its effects begin.
  bool m_isTriggerBuff() const { return m_waitsForCondition; }
  bool HasRunOut() const { return !IsEndless() && Age() >= m_lastTime; }
  /// No buff that comes meets it any more, but effects that outlive it may run on.
  bool IsOver() const { return m_phase >= Phase::Ended; }
  /// Nothing of it is left.
  bool m_isEnd() const { return IsRemoved() || (IsOver() && !IsExecuting()); }
  bool IsRemoved() const { return m_phase == Phase::Removed; }
  /// It counts as present: an effect executes, or it waits for its condition.
  bool IsEffectExecuted() const { return IsExecuting() || (m_waitsForCondition && !IsOver()); }
  /// Whenever its condition holds, others get a copy, and perhaps its carrier as well. It never works itself.
  bool OnlyHandsOn() const { return m_waitsForCondition && HasOtherTargets(Row()); }
  static bool HasOtherTargets(const ResBuff& row);
  VInt m_effectRate() const { return m_overwriteEffectRate > VInt::zero ? m_overwriteEffectRate : m_resEffectRate; }
  const List<Ptr<BaseBuff>>& m_buffEffectList() const { return buffEffectList; }

  // ---- Area mode: on lockstep maps the hero's client reports that the area condition holds, and the buff fires
  // everywhere when the server says so
  bool IsAreaReached() const { return m_areaPhase == AreaPhase::Reached; }
  /// Tells whether it has been waiting for that.
  bool ConfirmArea();

  // ---- From the row; all zero or empty without one
  const ResBuff& Row() const;
  bool m_isDeathRemoveBuff() const;
  /// That of the first condition. Below 2 the buff waits for nothing.
  static int ConditionTypeOf(const ResBuff& row);

  // ---- What it is to its carrier. One that only hands on is nothing: kind and types are those of its copies
  static constexpr int kNoKind = -1;
  int m_buffKind() const;
  const List<int>& m_buffTypeList() const;

  int m_id = 0;
  Ptr<ResBuff> m_resBuff;
  LifePtr<SceneActor> m_targetActor, m_sourceActor;
  /// Mirrors number, times and stacks for the interface.
  const Ptr<BuffBaseData> m_baseData = make<BuffBaseData>();
  Ptr<BuffConditionBase> m_buffCondition;
  BuffKangXingType m_kangXingType = BuffKangXingType::BEF_None;
  /// 0 is no limit.
  int m_maxBuffStackCount = 0;
  VInt m_cooldown;
  /// The connection on which the area was reported. News that went out before the last connect may be lost.
  int m_areaReportedOn = 0;

 private:
  void AttachCondition(bool isTriggerRun);
  Phase FirstPhase() const { return m_waitsForCondition ? Phase::Waiting : Phase::Working; }
  VInt Age() const;
  bool IsAreaMode() const;
  /// One has its turn, but not begun yet.
  bool HasDelayedEffect() const;
  bool IsExecuting() const;
  bool ShallFire();
  /// The stacks for others.
  int Fire();
  void StartCycle();
  void UpdateEffects();
  void Finish(Phase phase);
  void MarkResistanceClass() const;
  void TellInterface(EEventType event) const;

  List<Ptr<BaseBuff>> buffEffectList;
  int m_seq = 0, m_stackCount = 0;
  VInt m_start, m_lastTime, m_interval;
  /// None before the first.
  std::optional<VInt> m_cycleStart;
  VInt m_overwriteEffectRate;
  /// What the row's formulas gave for that value.
  std::optional<int> m_exValue;
  VInt m_resEffectRate, m_buffLastTime;
  Phase m_phase = Phase::Removed;
  AreaPhase m_areaPhase = AreaPhase::Watching;
  bool m_waitsForCondition = false, m_noticeUpdateBuff = false;
};

}  // namespace brelm
