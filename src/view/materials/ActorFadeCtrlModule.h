#pragma once

#include "view/materials/ModelFadeModule.h"

namespace brelm {

/// Fades all that is active of an actor's model.
class ActorFadeCtrlModule : public ModelFadeModule {
 public:
  /// In seconds of the actor clock.
  void FadeActor(SceneActor* actor, bool fadeIn, float fadeTime);
  /// 1 ends it. Until then no fade moves.
  void TransparentActor(SceneActor* actor, float alphaVal);

 private:
  List<FadeableShader> FadeableShaders() const override;
  List<Ptr<Renderer>> RenderersOf(const SceneActor& actor) const override;
};

}  // namespace brelm
