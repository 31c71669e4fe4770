#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class Transform;
}

namespace brelm {

/// A place from which the hero may leap to a landing spot. It has no asset: SceneJumpComponent builds its trigger.
class SceneJumpPoint : public SceneProp {
 public:
  struct State {
    /// The point whose button is offered, or -1.
    int m_showJumpButtonID = -1;
  };
  static State& Shared() { return processState<State>(); }

  using SceneProp::SceneProp;

  /// From here on it hears of jumps and of the dungeon's end; until `Drop`.
  void Observe();
  void Drop();
  void SetJumpSignParam(const Ptr<Transform>& parent, float x, float y, float z);

  std::string resPath() const override { return {}; }
  bool isUpdate() const override { return true; }
  void Update() override;
  void HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) override;
  void HandleTriggerStay(const Ptr<Collider>& other, const Ptr<SceneObject>& trigger) override {
    HandleInTrigger(other, trigger);
  }
  void HandleTriggerExit(const Ptr<Collider>&, const Ptr<SceneObject>&) override;

  /// Where the jump lands.
  Vector3 m_position;
  int m_jumpID = 0;
  Ptr<SceneObject> m_gb;
  /// Who is farther away has left, whatever the physics says.
  float m_maxRadius = 0;
  bool m_enter = false, m_start = false;

 private:
  void ShowJumpUIButton(bool show);
  void ShowJumpEffect(bool active);
  void OnJumpSignLoaded(const Ptr<InstanceObject>& sign);
  void OnDungeonEnd(const Ptr<Object>&, const Ptr<Object>&);
  void OnStartJump(const Ptr<Object>&, const Ptr<Object>&);

  LifePtr<SceneActor> m_actor;
  Ptr<InstanceObject> m_jumpSign;
  bool m_showUIButton = false, m_jumpSignIsActive = false, m_isLoadingSign = false;
};

}  // namespace brelm
