#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

class SceneActor;

/// Shows off a super weapon: every ten seconds the actor's weapon fades into it and back.
class LoopChangeWeaponController : public Component {
 public:
  /// Without an actor or a super weapon the cycle stops.
  void InitSuperWeaponData(SceneActor* actor, int superWeaponID);
  void onFrame() override;

 private:
  LifePtr<SceneActor> m_actor;
  /// The index of the step that comes next.
  int m_changeState = 0;
  /// The last second that was looked at.
  int m_passTime = 0;
};

}  // namespace brelm
