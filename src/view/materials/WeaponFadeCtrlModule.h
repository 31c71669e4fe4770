#pragma once

#include "view/materials/ModelFadeModule.h"

namespace brelm {

/// Fades the weapons in an actor's hands, hidden parts included. No system registers it.
class WeaponFadeCtrlModule : public ModelFadeModule {
 public:
  /// A fade-in looks for the weapons anew: they may be others by now.
  void FadeWeapon(SceneActor* actor, bool fadeIn, float fadeTime);
  /// 1 ends it. Until then no fade moves.
  void TransparentWeapon(SceneActor* actor, float alphaVal);
  /// A fade that runs ends, and the weapons are whole.
  void StopFadeWeapon(SceneActor* actor);

 private:
  List<FadeableShader> FadeableShaders() const override;
  List<Ptr<Renderer>> RenderersOf(const SceneActor& actor) const override;
};

}  // namespace brelm
