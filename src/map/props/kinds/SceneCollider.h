#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class BoxCollider;
}

namespace brelm {

/// A box that sets off the triggers of a dungeon's script, or its next stage. The point's `m_trapType` says for whom.
class SceneCollider : public SceneProp {
 public:
  using SceneProp::SceneProp;

  Ptr<BoxCollider> Collider() const;

  std::string resPath() const override;
  bool isUpdate() const override { return false; }
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override;
  void HandleInTrigger(const Ptr<engine::Collider>& other, const Ptr<SceneObject>&) override;
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) override;

 private:
  void OnEnable() override;
  void OnWaitBattle(const Ptr<Object>& isWaiting, const Ptr<Object>&);
  void Fire(SceneActor& actor);

  /// It has moved the battle on.
  bool m_fired = false;
};

}  // namespace brelm
