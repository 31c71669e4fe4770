#pragma once
#include "map/props/SceneProp.h"
#include "math/VInt.h"

namespace brelm {

/// A spot that shows a hint when the player's hero comes near, and a button while a hero stands in it. The custom ints
/// of its point are the hint's distance in thousandths and what the button is told.
class SceneMark : public SceneProp {
 public:
  struct State {
    /// Some mark shows its button.
    bool m_buttonShow = false;
  };
  static State& Shared() { return processState<State>(); }

  using SceneProp::SceneProp;

  int ID() const;
  /// No hint and no button any more.
  void End();

  std::string resPath() const override { return MapElement("SceneTriggerCollider"); }
  bool isUpdate() const override { return true; }
  void Update() override;
  void UpdateLogic() override;
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override;
  void HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) override { ShowButton(ActorOf(other)); }
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) override { ShowButton(actor); }
  void HandleTriggerExit(const Ptr<Collider>&, const Ptr<SceneObject>&) override { HideButton(); }
  void HandleTriggerExitLogic(SceneActor*, ScenePropTrigger&) override { HideButton(); }

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUnLoadRes() override;

  void AddMarkFx();
  void RemoveMarkFx();
  void CheckShowMarkFx();
  void ShowMarkFx(bool show);
  void ShowButton(SceneActor* actor);
  void HideButton();

  Ptr<InstanceObject> m_markFx;
  /// Who has brought the button up.
  LifePtr<SceneActor> m_visitor;
  bool m_wantsFx = false, m_fxActive = false, m_selfButtonShow = false, m_end = false;
  VInt m_disSq;
};

}  // namespace brelm
