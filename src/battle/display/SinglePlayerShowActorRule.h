#pragma once
#include "battle/display/ShowActorBaseRule.h"

namespace brelm {

/// The hero is the viewer. What is near him or in front of the camera is shown; when the budget is full, an important
/// actor takes the place of a lesser one.
class SinglePlayerShowActorRule : public ShowActorBaseRule {
 public:
  void Update() override;
  void Clear() override;
  bool CheckCanEnterViewOnNotInView(BaseSceneActor* actor) override;
  /// With the test for normal monsters, these must be in front of the camera however near they are.
  virtual ActorViewType CheckCanEnterView(const BaseSceneActor& actor, bool useNormalMonsterTest, bool withAngle) const;
  /// That test is for crowds. It is suspended after a second without one, and a crowd must last to bring it back.
  bool GetUseNormalMonsterTestState(int inViewCount);
  int GetReadyViewActorsNum() const { return CountAll(*m_readyViewActors); }

 protected:
  bool CheckCanOutSightRemove(const BaseSceneActor& actor) const override {
    return actor.canRemoveFromView && !IsInAction(actor);
  }
  /// At the end of every step.
  virtual void CheckNeedPrefetchResource() {}

 private:
  static constexpr int USE_NORMAL_MONSTER_TEST_PARAM = 60, NORMAL_MONSTER_TEST_LOW_FRAME_MAX = 60;

  void HandleMoreViewActor(int inViewCount) override;
  void UpdateInViewActorsHandle(int inViewCount) override;

  float GetSightRadiusByActor(const BaseSceneActor& actor) const;
  ActorViewType CheckViewAngle(const BaseSceneActor& actor) const;
  bool CheckCanEnterViewAndUpdateActorViewType(BaseSceneActor& actor, bool useTest, bool withAngle) const;
  bool CheckCanRemoveActor(const BaseSceneActor& actor) const;

  /// These two tell whether an actor has become ready.
  bool UpdateReadyViewActor(bool withMonsters);
  bool RefreshReadyViewActor(const Actors& actors, EnumActorViewType type, const Vector3& viewer);
  void RefreshToHeroDistance();
  void RemoveInViewActors(bool useTest, const Vector3& viewer);
  void RemoveAll(const ActorViewLists& leaving);
  ActorViewLists UpdateReadyToAddList(bool useTest);
  void AddActorsToInViewActors(const ActorViewLists& candidates, const Vector3& viewer);
  /// These two take somebody out of view for a newcomer, if they can.
  bool MakeRoomForMonster(const BaseSceneActor& candidate);
  bool MakeRoomBelow(EnumActorViewType type);
  void RemoveFromViewOnPriorityExchange(EnumActorViewType type);
  bool RemoveMonsterFromViewByDistance(const BaseSceneActor& candidate);
  void SendBackToReady(EnumActorViewType type, BaseSceneActor* actor);

  bool m_normalMonsterTestLowProtect = false;
  int m_normalMonsterTestLowCount = 0;
};

/// For small maps: only a full budget takes anybody out of view.
class SinglePlayerAllInSightShowActorRule : public SinglePlayerShowActorRule {
 public:
  ActorViewType CheckCanEnterView(const BaseSceneActor&, bool, bool) const override { return ActorViewType::InSight; }

 private:
  bool CheckCanOutSightRemove(const BaseSceneActor&) const override { return false; }
};

/// Has a radius of its own, and loads ahead while there is room.
class MainCityShowActorRule : public SinglePlayerShowActorRule {
  static constexpr int kRadiusConstant = 2009006;

  void InitSectorViewRadius() override { m_sectorViewRadius = SquaredRadius(kRadiusConstant); }
  void CheckNeedPrefetchResource() override {
    if (!IsMaxShowActorNum()) PrefetchResource();
  }
};

}  // namespace brelm
