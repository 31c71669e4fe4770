/*
 * Applies the general model fade to actors. The public calls turn a null actor away and pass the
 * rest to Fade or HoldAlpha, while the two overrides supply the shader pair and the renderers.
 */
#include "view/materials/ActorFadeCtrlModule.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void ActorFadeCtrlModule::FadeActor(SceneActor* actor, bool fadeIn, float fadeTime) {
  if (actor) Fade(*actor, fadeIn, fadeTime);
}

void ActorFadeCtrlModule::TransparentActor(SceneActor* actor, float alphaVal) {
  if (actor) HoldAlpha(*actor, alphaVal);
}

List<ModelFadeModule::FadeableShader> ActorFadeCtrlModule::FadeableShaders() const {
  return {{"trvn/CharactorStandardRoughness", "trvn/CharactorStandardRoughnessAlpha"}};
}

List<Ptr<Renderer>> ActorFadeCtrlModule::RenderersOf(const SceneActor& actor) const {
  // Both the view component and its transform may be missing; the list is then empty.
  const Ptr<Transform> root = actor.viewComponent ? actor.viewComponent->ActorTransform() : nullptr;
  return root ? root->object()->componentsInChildren<Renderer>() : List<Ptr<Renderer>>();
}

}  // namespace brelm
