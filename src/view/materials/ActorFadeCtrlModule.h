#pragma once
#include "core/systems/SystemModuleMgr.h"

namespace brelm {

class SceneActor;

/// Fades an actor's model in and out, or holds it at a transparency.
class ActorFadeCtrlModule : public ISystemModule {
 public:
  void FadeActor(SceneActor* actor, bool fadeIn, float fadeTime);
  /// 1 ends it.
  void TransparentActor(SceneActor* actor, float alphaVal);

  void Init() override {}
  void SetParent(Object*) override {}
  void Reset() override {}
  void Release() override {}
  void Update() override {}
  void LateUpdate() override {}
};

}  // namespace brelm
