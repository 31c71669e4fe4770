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
/// Its life is one phase, which only this class changes: Waiting <-> Working -> Ended -> Removed.
///
/// Buffs are pooled by id with their effects and their condition: `AttachPlayerData` begins a life, `Release` ends it.
/// Times are seconds of the actor clock, and a negative duration is endless.
class Buff : public Object {
  enum class Phase {
    /// A trigger buff whose condition does not hold: its effects do not begin.
    Waiting,
    Working,
    /// Effects that outlive it may run on: it lingers until they have ended.
    Ended,
    /// It leaves its container as soon as that has done its work, or lies in the pool.
    Removed,
  };
  /// Of a buff in area mode.
  enum class AreaPhase { Watching, Reached, Reported, Confirmed };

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
  void Expire();
  /// Without force, effects that may outlive the buff run on.
  void End(bool isForce) { Finish(Phase::Ended, isForce); }
  /// Ends it by force, for its container.
  void Remove() { Finish(Phase::Removed, true); }
  /// Shows everything again after the carrier was out of view.
  void ResumeEffect();
  /// Hands the buff, which has fired, on to its targets.
  void TriggerBuff(int buffStackCount);
  void showBuffTips() const;

  // ---- Stacks and time
  int m_buffStackCount() const { return m_baseData->m_buffStackCount; }
  /// Held to the limit. The effects do not hear of it.
  void SetBuffStackCount(int count);
  /// The effects start again and apply the difference.
  void AddBuffStackCount(int num);
  VInt m_startTime() const { return m_start; }
  void SetStartTime(VInt time);
  VInt m_buffRealLastTime() const { return m_lastTime; }
  void SetBuffRealLastTime(VInt time);
  bool IsEndless() const { return m_lastTime < VInt::zero; }
  int m_buffSeq() const { return m_baseData->m_buffSeq; }
  void SetBuffSeq(int seq) { m_baseData->m_buffSeq = seq; }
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
  bool HasRunOut() const;
  /// Ended, and no effect executes any more.
  bool m_isEnd() const { return IsOver() && !IsExecuting(); }
  /// It is over for all others, and only effects that outlive it run on.
  bool IsLingering() const;
  bool IsRemoved() const { return m_phase == Phase::Removed; }
  /// It counts as present: an effect executes, or it waits for its condition.
  bool IsEffectExecuted() const { return m_waitsForCondition || IsExecuting(); }
  VInt m_effectRate() const { return m_overwriteEffectRate > VInt::zero ? m_overwriteEffectRate : m_resEffectRate; }
  const List<Ptr<BaseBuff>>& m_buffEffectList() const { return buffEffectList; }

  // ---- Area mode: on lockstep maps the hero's client reports that the area condition holds, and the buff fires
  // everywhere when the server says so
  /// It holds and has not been reported yet. It is then taken for reported.
  bool TakeAreaReport();
  void ConfirmArea() { m_areaPhase = AreaPhase::Confirmed; }

  // ---- From the row; all zero or empty without one
  const ResBuff& Row() const;
  int m_buffKind() const;
  const List<int>& m_buffTypeList() const;
  bool m_isDeathRemoveBuff() const;
  /// That of the first condition. Below 2 the buff waits for nothing.
  static int ConditionTypeOf(const ResBuff& row);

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

 private:
  void AttachCondition(bool isTriggerRun);
  Phase FirstPhase() const { return m_waitsForCondition ? Phase::Waiting : Phase::Working; }
  bool IsOver() const { return m_phase >= Phase::Ended; }
  bool IsAreaMode() const;
  /// Of an effect that has been given its turn.
  bool HasDelayedEffect() const;
  bool IsExecuting() const;
  bool ConditionHolds();
  void UpdateLogic(bool needRemove);
  /// All three tell whether the effects have their turn in this update.
  bool UpdateTrigger();
  bool UpdateArea();
  bool Fire();
  void UpdateEffects();
  void Finish(Phase phase, bool isForce);
  void MarkResistanceClass(bool isOver) const;
  void AddEventNowUI_Msg_UpdateBuff();
  void TellInterface(EEventType event) const;

  List<Ptr<BaseBuff>> buffEffectList;
  VInt m_start, m_lastTime, m_interval, m_intervalStartTime;
  VInt m_overwriteEffectRate;
  /// What the row's formulas gave for that value.
  std::optional<int> m_exValue;
  VInt m_resEffectRate, m_buffLastTime;
  /// The stacks that this update has fired for others.
  int m_addToOtherStackCount = 0;
  Phase m_phase = Phase::Removed;
  AreaPhase m_areaPhase = AreaPhase::Watching;
  bool m_waitsForCondition = false, m_noticeUpdateBuff = false;
};

}  // namespace brelm
