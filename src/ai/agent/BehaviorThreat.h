#pragma once
#include "ai/agent/BaseBehaviorFunction.h"
#include "ai/agent/TargetThreat.h"

namespace brelm {

/// Chooses the agent's target: the enemy in range with the highest threat, of equal ones the nearest. It stays with it
/// for five seconds, unless another one's threat clearly passes it.
///
/// Actors tell their enemies' lists of themselves when they appear, change camp and leave. Small monsters are listed
/// only once they have done something; outside lockstep battles one of them serves when the list yields nobody.
class BehaviorThreat final : public BaseBehaviorFunction {
 public:
  enum class EThreatState { None = 0, Default = 1, Target = 2 };

  /// For a card that no AI steers: its enemies in sight list it.
  static void SendThreatToOthers(SceneActor* actor);

  /// Whether the owner is anything to fight at all.
  bool CanEnterThreat() const { return m_canEnterThreat; }
  /// The target is within range.
  bool CheckTargetDisEnable() const;
  /// After the agent's activity distance has changed.
  void GenerateMaxActiveAddOffsetDis();

  /// Without force a target that is still good stays until its time is over.
  void ChooseThreatTarget(bool force = false, const List<SceneActor*>* excluded = nullptr);

  // ---- Threat

  void HandleDamageThreat(SceneActor* attacker, VInt threatCoef, VInt damageValue);
  /// With an `effectParam` other than 0 the source is first raised to the top of the list.
  void ChangeThreatByBuff(SceneActor* source, int changeValue, int effectParam);
  /// Leaves everybody's base.
  void ClearDamageThreat();
  void ClearAllThreat() { m_targetsThreatInfo.clear(); }
  /// The new actor inherits the threat of the other, and is the target if that was.
  void ReplaceThreatTarget(SceneActor* cur, SceneActor* next);
  void RemoveThreatInfo(SceneActor* actor);
  EThreatState GetThreatInfoIndexByActor(SceneActor* actor) const;
  /// None when the actor is not listed.
  const TargetThreat* ThreatOf(const SceneActor* actor) const;

  // ---- From the modules of other actors

  void HandleEnemyInst(SceneActor* actor) { AddInitThreatInfo(*actor); }
  void HandleEnemyInSight(SceneActor* actor) { CheckCanChangeTarget(*actor); }
  void HandleEnemyUnInst(SceneActor* actor) { RemoveThreatInfo(actor); }

  void Init(BrBehaviorTree& agent) override;
  void Update() override;
  void OnActorInst() override;
  void OnActorInSight() override;
  void OnActorUnInst() override;
  void UnInstallAI() override { ClearAllThreat(); }
  void OnChangeCamp(int oldCamp) override;
  void Release() override;

 private:
  TargetThreat* Find(const SceneActor* actor) { return const_cast<TargetThreat*>(ThreatOf(actor)); }
  void DropDestroyedSources();
  void SetCanEnterThreat();
  void LeaveListsOf(const List<SceneActor*>& enemies);
  bool IsInRange(int64_t distanceSq) const;
  void AddInitThreatInfo(SceneActor& actor);
  void AddThreatTarget(const TargetThreat& entry);
  const TargetThreat& GetMaxThreatValueTargetThreat() const;
  void CheckNeedChangeTargetByBuff(SceneActor& source, int changeValue);
  void CheckCanChangeTarget(SceneActor& source);
  bool KeepsTarget(const List<SceneActor*>* excluded) const;
  SceneActor* GetTargetFromThreatList(const List<SceneActor*>* excluded, std::string* log) const;
  SceneActor* GetTargetFromDefaultThreatList() const;

  /// In the order in which they came.
  List<TargetThreat> m_targetsThreatInfo;
  VInt m_nextRefreshTime;
  int64_t m_maxActiveAddOffsetDisSq = 0;
  bool m_canEnterThreat = true;
};

}  // namespace brelm
