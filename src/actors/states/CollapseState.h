#pragma once
#include "actors/states/machines/ActorState.h"
#include "math/VInt3.h"

namespace brelm {

/// A monster is routed: it runs to a collapse point of the map and vanishes there. This state only sends it off; the
/// run is the move state's, which tells how it has ended.
class CollapseState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Collapse; }
  void Destroy() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;

  /// A run that was broken off begins again a frame later.
  void HandleNavEnd(bool isSuccess, SceneActor* actor);

 private:
  bool HandleNav();
  void CollapseEnd();

  bool m_isCollapse = false;
  /// Zero until one is chosen.
  VInt3 m_collapsePos;
};

}  // namespace brelm
