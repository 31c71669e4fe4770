#pragma once
#include "map/props/SceneProp.h"

namespace brelm {

/// A sphere of the point's radius that hears of contacts from the physics.
class SceneSphereRange : public SceneProp {
 public:
  using SceneProp::SceneProp;
  bool isUpdate() const override { return false; }

  /// The actor of a collider that is tagged "Player", or nullptr.
  static SceneActor* GetSceneActor(const Ptr<Collider>& collider);

 private:
  void OnEnable() override;
};

/// Has the windows show a stop sign while one of the player's heroes is in it.
class SceneStopRange : public SceneSphereRange {
 public:
  using SceneSphereRange::SceneSphereRange;

  static bool IsCanEnter(const Ptr<Collider>& collider);

  std::string resPath() const override { return MapElement("stoprange"); }
  void HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) override;
  void HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>&) override;
};

/// Heroes have the point's buff while they are in it. In a shared battle its logic decides who is.
class SceneRangeAreaBuff : public SceneSphereRange {
 public:
  using SceneSphereRange::SceneSphereRange;

  std::string resPath() const override;
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override;
  bool CanUpdateLogic(const ScenePropTrigger&) const override { return true; }
  void HandleTriggerEnter(const Ptr<Collider>& other, const Ptr<SceneObject>&) override { Enter(GetSceneActor(other)); }
  void HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>&) override { Exit(GetSceneActor(other)); }
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) override { Enter(HeroIn(actor)); }
  void HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger&) override { Exit(HeroIn(actor)); }

 private:
  /// Nobody, unless it is a hero.
  static SceneActor* HeroIn(SceneActor* actor);
  void Enter(SceneActor* hero);
  void Exit(SceneActor* hero);
  void Give(SceneActor& hero) const;

  List<LifePtr<SceneActor>> m_inside;
};

}  // namespace brelm
