#pragma once
#include "map/props/SceneProp.h"

namespace brelm {

/// A place from which the hero may climb along the path of its point. It has no asset: SceneClimbComponent builds its
/// trigger.
class SceneClimbPoint : public SceneProp {
 public:
  struct State {
    /// The hero is in one of them; the others keep quiet meanwhile.
    bool m_isHasEnter = false;
  };
  static State& Shared() { return processState<State>(); }

  explicit SceneClimbPoint(Ptr<ReqMapItem> item);

  /// The actor is nearer to the upper end of the path.
  bool CheckIsClimbDown(SceneActor* actor) const;

  std::string resPath() const override { return {}; }
  bool isUpdate() const override { return false; }
  void HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) override;
  void HandleTriggerStay(const Ptr<Collider>& other, const Ptr<SceneObject>& trigger) override {
    HandleInTrigger(other, trigger);
  }
  /// Does nothing during a climb; the climber calls it afterwards.
  void HandleTriggerExit(const Ptr<Collider>&, const Ptr<SceneObject>&) override;

  int m_climbIndex = 0;
  Vector3 m_position;
  Ptr<SceneObject> m_gb;
  bool m_enter = false;
  /// A climb from here is under way.
  bool m_start = false;
};

}  // namespace brelm
