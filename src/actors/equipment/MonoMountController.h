#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Animator;
}

namespace brelm {

class SceneActor;

/// On a mount's model: the root motion of its animation moves the rider.
class MonoMountController : public Component {
 public:
  void AttachActor(SceneActor* rider);
  void DetachActor();
  void onAnimatorMove() override;

 private:
  Ptr<Animator> m_animator;
  LifePtr<SceneActor> m_actor;
};

}  // namespace brelm
