#pragma once
#include "battle/display/FXPlayCtrlModule.h"
#include "core/containers/SmallRecords.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class ActorFadeCtrlModule;
class SceneActor;
enum class QualityLevel;

/// What is counted so that not too much of it plays at once.
enum class CountLimit { HitFx = 0, HitVoice = 1, AttackedVoice = 2, DeadVoice = 3 };

/// The budget of a battle's display: how many hit effects and voices play, which effects an actor may show, which
/// boss has the health bar, and the two moments that take the screen for themselves, a boss's entrance and an elite's
/// death.
class SceneActorShowCtrlSys : public TCoreSystem<SceneActorShowCtrlSys>, public IUpdateable, public IResetable {
 public:
  void Init() override;
  void Release() override;
  void Update() override;
  void Reset() override { ModuleReset(); }
  void ModuleReset() { m_modulMgr.ModuleReset(); }
  void UpdateQualitySet(QualityLevel level);

  // ---- Counters. They begin anew every ten seconds; one that has no limit allows everything.

  void SetCountLimit(CountLimit counter, int limit) { m_countLimitDic[counter].m_limit = limit; }
  /// -1 when it has none.
  int GetCountLimit(CountLimit counter) const;
  /// Counts one more if that is allowed.
  bool CheckCountLimit(CountLimit counter);
  void RemoveCounter(CountLimit counter, const Vector3& position = {});
  void ClearCounter();
  /// These compare the caller's own count, and refuse any counter but theirs.
  bool CheckHitVoiceLimit(CountLimit counter, int count) const;
  bool CheckAttackedVoiceLimit(CountLimit counter, int count) const;
  bool CheckDeadVoiceLimit(CountLimit counter, int count) const;
  float m_hitFxDensity() const;

  // ---- Effects

  Ptr<FXPlayCtrlModule> FXPlayCtrlModuleInstance() const { return m_modulMgr.GetModule<FXPlayCtrlModule>(); }
  bool CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type);
  /// These two answer with the file to load, or with nothing when the effect is refused.
  std::string CheckEnableFXPlayType(BaseSceneActor* actor, FXPlayType type, const std::string& path);
  std::string CheckEnableAttackSkillEffect(BaseSceneActor* actor, const std::string& path);
  /// Switches the effects of something that the actor carries on or off.
  void CheckEnableCarryFXEffect(BaseSceneActor* actor, const Ptr<SceneObject>& carried);

  void StartActorFade(SceneActor* actor, bool fadeIn, float seconds);
  /// 1 gives the actor its materials back.
  void SetActorTransparent(SceneActor* actor, float alpha);
  void StartActorWeaponFade(SceneActor*, bool, float) {}
  void StopActorWeaponFade(SceneActor*) {}
  void RemovePlayerActor(int64_t) {}

  // ---- Bosses and elites

  /// A boss keeps the bar for a while against others.
  void ShowBossHPBar(bool show, SceneActor* boss);
  void SetBossComingState(bool isComing) { m_isBossComing = isComing; }
  bool GetIsBossComingState() const { return m_isBossComing; }
  /// A moment of slow motion without input, and without the actors between camera and hero.
  void HandleEliteMonsterDeadCameraEffect(SceneActor* hero, const std::string& cameraAnim, SceneActor* dead);

 private:
  bool IsBelowLimit(CountLimit counter, int count) const;
  void HideOthersActor(SceneActor& hero, SceneActor* dead);
  void EndEliteDeath(int);

  SystemModuleMgr m_modulMgr;
  OrderedMap<CountLimit, LimitCounter> m_countLimitDic;
  float m_timeCount = 0;

  bool m_isShowingBossHPBar = false;
  float m_bossHPBarShowTime = 0, m_timeTolerance = 0;
  LifePtr<SceneActor> m_showingHPBarActor;
  bool m_isBossComing = false;
  List<LifePtr<BaseSceneActor>> m_hideActors;
  int m_eliteDeathTimer = 0;
};

}  // namespace brelm
