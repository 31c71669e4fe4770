#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

class BaseSceneActor;

/// On an actor's model: the way that its clips would carry it goes nowhere. Logic moves actors.
class ActorAnimatorMoveController : public Component {
 public:
  virtual void AttachActor(BaseSceneActor* actor);
  void onAnimatorMove() override {}

 protected:
  LifePtr<BaseSceneActor> m_actor;
};

/// In its place for scripted scenes, in which the clips do carry the actor.
class MonoChiBiAnimMoveController : public Component {
 public:
  virtual void AttachActor(BaseSceneActor* actor);
  virtual void DetachActor() { m_actor = nullptr; }
  void onAnimatorMove() override;

 private:
  LifePtr<BaseSceneActor> m_actor;
};

}  // namespace brelm
