#pragma once
#include "core/events/EventArg.h"

namespace brelm {

class SceneActor;

/// The monsters that the hero may lock on to, and which of them comes next: the nearest, or the one closest to the
/// middle of the view. None comes twice before all have come. For this client's eyes only, never for logic.
class FightLockTargetHelper : public Object {
 public:
  void Init();
  void Release();
  void Clear() { m_lockTargetDic.clear(); }
  void ClearChooseTargetList() { m_chooseTargetList.clear(); }

  /// Takes hostile elites and bosses that can be staggered.
  void SetLockTarget(SceneActor* actor);
  void SetUnLockTarget(SceneActor* actor);
  /// After the last candidate comes none or, in release mode, the first again.
  SceneActor* GetNextTarget(bool lockTargetDistanceFirst, bool lockTargetReleaseMode);
  /// The actor is no target, or, if `bLock` says that it is locked, none any more.
  bool JudgeIsInOutOfFight(SceneActor* actor, bool bLock) const;

 private:
  bool QualityIsLock(SceneActor* actor) const;
  SceneActor* GetToHeroNearActor(bool distanceFirst, bool releaseMode);
  static float GetCameraToActorDotCameraForward(SceneActor& actor);
  void SetUnLockTargetHandle(EventArg actor, EventArg);

  int m_normalLockQuality = 3;
  float m_lockTargetPriorityDis = 0;
  /// The cosine of half the angle.
  float m_lockTargetPriorityRotate = 0;
  float m_lockTargetUnlockDis = 0, m_lockTargetUnlockDisHighAngleView = 0;
  List<LifePtr<SceneActor>> m_lockTargetDic;
  /// Serial ids of those that have come in this round.
  List<int64_t> m_chooseTargetList;
};

}  // namespace brelm
