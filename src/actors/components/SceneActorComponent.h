#pragma once
#include "actors/components/ActorComponent.h"

namespace brelm {

class SceneActor;

/// A component of an actor that fights.
class SceneActorComponent : public ActorComponent {
 public:
  void SetBaseOwner(BaseSceneActor* actor) override;
  void UnInitialize() override { m_isRegisterEvents = false; }
  void PreStore() override;

  /// Null without an owner, and for one that is no SceneActor.
  SceneActor* GetOwner() const { return _m_OwnerActor; }

 protected:
  /// For a subclass that registers on the global event bus once per use.
  bool m_isRegisterEvents = false;

 private:
  SceneActor* _m_OwnerActor = nullptr;
};

}  // namespace brelm
