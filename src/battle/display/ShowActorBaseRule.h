#pragma once
#include "actors/BaseSceneActor.h"
#include "battle/display/ShowActorRuleInterface.h"
#include "engine/math/Rotation.h"

namespace brelm {

/// What the rules with a budget share: the ready lists, the test against the camera's sector, and the frame of a step.
/// All distances are squared.
///
/// Showing or hiding an actor runs other code, which may add and destroy actors. So a rule works off copies of its
/// lists there, and trusts the actor's marks alone.
class ShowActorBaseRule : public ShowActorRuleInterface {
 public:
  /// At most so many come into view in one step, and so many leave it.
  static constexpr int ADD_OR_REMOVE_NUM_PER_FRAME = 10;

  void Init(ActorViewLists& inView, ActorViewLists& ready, ActorViewLists& viewTyped, const ActorPolicies& policies,
            ActorViewLists& temporary, const DestroyOnlyGameObjectDelegate& destroyDisplay) override;
  void Clear() override;
  void UpdateQualitySet() override { UpdateQualitySetHandle(); }
  void Update() override {}
  bool AddActorToInViewActorsAndRemoveFromReady(EnumActorViewType type, BaseSceneActor* actor) override;
  bool RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) override;
  bool IsMaxShowActorNum() const override { return GetInViewActorsNum() >= m_maxShowActorNum; }
  int GetInViewActorsNumByType(EnumActorViewType type) const { return InView(type).count(); }

  /// Within 4 m all around the viewer counts; the sector then narrows until 7 m.
  float AllowedViewAngle(float distanceSq) const;
  ActorViewType CheckViewAngleInSight(const BaseSceneActor& actor, const Vector3& viewer) const;
  /// What stands high above the viewer is seen within a narrower angle.
  ActorViewType CheckViewHeightAngle(float height, float angle) const;

 protected:
  static constexpr EnumActorViewType MONSTER_TYPE_VALUE = EnumActorViewType::Monster;
  /// Monsters are many: a step looks at so many of all, and of those that are ready.
  static constexpr int MAX_UPDATE_READY_VIEW_NUM = 20, MAX_UPDATE_READY_NUM_IN_VIEW = 50;
  static constexpr float m_sectorMinDis = 16, m_sectorMiddleDis = 36, m_sectorMaxDis = 49, m_sectorLargeViewAngle = 180;

  void InitParams() override;
  virtual void UpdateQualitySetHandle();
  /// The step when more are in view than the budget allows, and the normal one.
  virtual void HandleMoreViewActor(int inViewCount) = 0;
  virtual void UpdateInViewActorsHandle(int inViewCount) = 0;
  /// Its display may go when it leaves the view.
  virtual bool CheckCanOutSightRemove(const BaseSceneActor& actor) const = 0;
  virtual bool InViewActorsAdd(EnumActorViewType type, BaseSceneActor* actor) {
    return AddActorToInViewActors(type, actor);
  }
  virtual void UpdateActorShowStateHandle(BaseSceneActor& actor, const Vector3& viewer);

  Actors& InView(EnumActorViewType type) const { return (*m_InViewActors)[type]; }
  bool ReadyViewActorsAdd(EnumActorViewType type, BaseSceneActor* actor);
  bool ReadyViewActorsRemove(EnumActorViewType type, BaseSceneActor* actor);
  void ActorAddToViewAndInSight(EnumActorViewType type, BaseSceneActor* actor);
  /// False for one that was not in view.
  bool ActorRemoveFromViewAndDestory(EnumActorViewType type, BaseSceneActor* actor);
  /// Hides it, unless it must stay.
  void SetActorHide(BaseSceneActor& actor) const { actor.SetActorHide(!CheckCanOutSightRemove(actor)); }
  /// In a skill, hit or dying.
  static bool IsInAction(const BaseSceneActor& actor);
  /// The next stretch of the list; `start` moves on, and back to 0 at the end.
  static Actors NextWindow(const Actors& actors, int& start, int size);
  float AngleFromCamera(const Vector3& direction) const {
    return Rotation::angle(Rotation::look(direction), m_tempCameraQua);
  }

  void UpdateInViewActors();
  /// Has the next actor that has come near load its files. The walk goes on where it stopped last time.
  void PrefetchResource();

  ActorViewLists* m_readyViewActors = nullptr;
  const ActorPolicies* m_Policies = nullptr;
  Rotation m_tempCameraQua;
  Vector3 m_tempCameraVec;
  int m_monsterViewTypedStart = 0, m_monsterReadyStart = 0;
  int m_maxShowActorNum = 0;
  float m_sectorViewRadiusInCurrentScene = 0;
  float m_sectorViewAngle = 0, m_heightViewAngle = 0;

 private:
  void SetCameraQua();

  DestroyOnlyGameObjectDelegate m_DestroyOnlyDisplayObject;
  int m_LastTraversEnumIndex = 0, m_LastCurTypeActorIndex = -1;
};

}  // namespace brelm
