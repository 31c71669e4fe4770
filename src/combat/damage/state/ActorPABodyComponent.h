#pragma once
#include <optional>
#include <string>

#include "actors/components/SceneActorComponent.h"
#include "combat/damage/state/PABodyStateInfo.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResPAbodyeffect;
struct ResPAbodypool;
}  // namespace brelm_resource

namespace brelm {

class HurtInfo;
class SceneActor;
struct ActorEnterComboEvent;
struct CreateActorParam;
struct HitEvent;

/// Super armour: a gauge that blows wear down, in stages. When it is empty the creature collapses; after a break the
/// gauge fills again and the next stage begins, for as many cycles as the creature has.
///
/// A stage may open a weakness point, by the gauge's progress or at a moment of the creature's own skill. While it is
/// open, blows with one of the stage's labels cannot be guarded, and such a blow of the chosen card breaks the point.
class ActorPABodyComponent : public SceneActorComponent {
 public:
  // ---- The gauge
  /// `checkDamageLabel`: the blow has one of the stage's labels.
  void UpdateHurtPABodyValue(VInt changedValue, bool canStartCollapse, bool checkDamageLabel, SceneActor* source);
  void StartCollapse(SceneActor* source);
  void EndCollapse();
  void HandleDeath();
  /// With `inherit` the cooldown of the weakness point runs on. A reset begins a new cycle, if one is left.
  void MoveToNextPABody(bool inherit);
  void InitPABodyInfo(bool reset, bool inherit);
  /// The row of that pool for the level: the one with the lowest end that is not below it.
  static Ptr<ResPAbodypool> GetPaBodyPoolData(int poolID, int level);
  /// Labels are compared modulo 32; a stage without any matches every blow.
  static bool CheckDamageLabel(const List<int>& stageLabels, const List<int>& damageLabels);

  // ---- The weakness point
  bool CheckCanBlock(const HurtInfo& hurt) const;
  /// An open point stands still, with its effects and its owner.
  void PauseWeaknessPoint(bool pause);
  /// The carrier's model has come.
  void ShowWeakness();
  WeaknessState m_weaknessState() const { return m_weakness.state; }
  VInt m_weaknessTime() const { return m_weakness.leftTime; }
  /// Who may break it.
  SceneActor* SelectActor() const;

  // ---- For the interface
  /// Always the same object; none without monster data.
  Ptr<PABodyStateInfo> GetCurStateInfo();
  /// The ids of the stages' rows.
  List<int> GetStarIDs() const;
  bool NeedShowStar() const;
  int m_curPABodyEffectIndex() const { return m_gauge.stageIndex; }
  /// None where the table lacks a stage's row.
  const List<Ptr<ResPAbodyeffect>>& PABodyEffectList() const { return m_gauge.stages; }

  void Initialize() override;
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorDestory() override;
  void OnChangeCamp(int oldCamp) override;

  bool isInCollapse = false;

 private:
  enum class CrashType { None = 0, DamageLabel = 1, Weakness = 2 };
  enum class CrashEffectTrigger { start = 0, DamageAgain = 1, WeaknessOpen = 2, WeaknessBroken = 3, WeaknessEnd = 4 };
  enum class WeaknessPointType { OpenByProgress = 0, OpenBySkillPRI = 1 };
  enum class WeaknessChangeType { ChangeWhenCollapse = 0, ChangeWhenWeaknessPointEnd = 1 };
  enum class WeaknessChange { Opened = 1, Broken = 2, Ended = 3 };

  struct Gauge {
    bool isActive = true;
    List<Ptr<ResPAbodyeffect>> stages;
    int stageIndex = 0;
    WeaknessChangeType changeType = WeaknessChangeType::ChangeWhenCollapse;
    /// Cycles that may still begin; below 0 there is no limit.
    int restoreTimes = -1;
    VInt collapseStartTime, lastHurtTime;
    /// A matching blow has landed in this collapse.
    bool collapseAttacked = false;
  };
  struct Weakness {
    WeaknessState state = WeaknessState::None;
    WeaknessPointType type = WeaknessPointType::OpenByProgress;
    VInt leftTime, cooldown, lastOpenTime;
    /// Until a skill opens it.
    std::optional<VInt> skillDelay;
    bool isPaused = false;
    LifePtr<SceneActor> owner;
  };

  /// An empty row where there is none.
  const ResPAbodyeffect& Stage() const;
  /// The player's own side has no gauge, except in a lockstep battle.
  bool TakesPart() const;
  /// One that can be emptied.
  bool HasGauge() const;
  bool IsStrongNpc() const;
  void SetPABodyEffectByPool(const ResPAbodypool& pool, bool reset);
  void SetCurPaBodyInfo(bool inherit);
  void HandleAttacked(const HitEvent& hit);
  void UpdateCollapse();
  void AddFx(const std::string& name, const std::string& bone);
  void PlaySound(const std::string& name);

  // False when the boss has gone: whoever hears of these may put another in its place, who gets the same component.
  bool FireCrashEffects(CrashEffectTrigger trigger, SceneActor* source);
  bool SetWeaknessState(WeaknessState state);
  bool CheckOpenByProgress(SceneActor* source);
  bool OpenWeaknessPoint(SceneActor* opener);
  bool BreakWeakness(SceneActor* source);

  // WeaknessPoint.cpp
  void HandleEnterCombo(const ActorEnterComboEvent& event);
  void UpdateWeakness(VInt deltaTime);
  SceneActor* SelectWeaknessOwner();
  void AddWeaknessOpenFX();
  void RemoveWeaknessOpenFX();
  void ReleaseWeaknessOwner();
  std::string WeaknessFxKey(int index);
  bool CheckNeedSetGray() const;
  bool BreaksWeakness(SceneActor* source) const;
  void StopOpenWeakness();
  void AnnounceWeakness(WeaknessChange change);
  void HandlePlayerQuit(const Ptr<Object>& playerID, const Ptr<Object>&);
  void HandleSwitchCard(const Ptr<Object>& leaving, const Ptr<Object>& incoming);

  Gauge m_gauge;
  Weakness m_weakness;
  const Ptr<PABodyStateInfo> m_curStateInfo = make<PABodyStateInfo>();
};

}  // namespace brelm
