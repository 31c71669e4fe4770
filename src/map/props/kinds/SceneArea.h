#pragma once
#include "map/props/SceneProp.h"

namespace engine {
class BoxCollider;
}

namespace brelm {

/// A box on the map: a stronghold of PvP, a range where riders dismount or cannot enter, a safe area, or just a place
/// that the scripts ask for. It counts at every stage of the battle.
class SceneArea : public SceneProp {
 public:
  struct State {
    /// The ranges without riding that the hero is in.
    int m_enterCantRideRangeCount = 0;
  };
  static State& Shared() { return processState<State>(); }
  static void ResetCantRideRangeCount() { Shared().m_enterCantRideRangeCount = 0; }

  using SceneProp::SceneProp;

  Ptr<BoxCollider> m_Collider() const;
  /// Open, it can be walked into.
  void OpenTrigger(bool isOpen);

  std::string resPath() const override;
  bool isUpdate() const override { return false; }
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override { return true; }
  bool CanUpdateLogic(const ScenePropTrigger&) const override { return true; }
  void UpdateLogic() override;
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger& trigger) override;
  void HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger& trigger) override;

 private:
  void OnLoadRes() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUnLoadRes() override;
  void OnRideSwitch(const Ptr<Object>& isRiding, const Ptr<Object>&);
  void Uncount(SceneActor* actor);

  /// Those whom this range has added to the count.
  List<LifePtr<SceneActor>> m_counted;
  /// As the asset has them: other areas will get this instance.
  int m_assetLayer = 0;
  bool m_assetIsTrigger = true;
};

}  // namespace brelm
