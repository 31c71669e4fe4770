/*
 * Lets an actor's weapons fade or turn see-through by means of the base class's machinery. The
 * public methods accept a null actor, which they ignore, and pass others on by reference. The two
 * overrides supply what is particular to weapons: the pairs of shaders to swap and the renderers
 * found under both wrists.
 */
#include "view/materials/WeaponFadeCtrlModule.h"

#include "actors/SceneActor.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void WeaponFadeCtrlModule::FadeWeapon(SceneActor* actor, bool fadeIn, float fadeTime) {
  if (!actor) return;
  // This has to precede Fade; afterwards it would throw away what Fade has just set up for the
  // same serial number.
  if (fadeIn) Drop(actor->m_SerialID);
  Fade(*actor, fadeIn, fadeTime);
}

void WeaponFadeCtrlModule::TransparentWeapon(SceneActor* actor, float alphaVal) {
  if (actor) HoldAlpha(*actor, alphaVal);
}

void WeaponFadeCtrlModule::StopFadeWeapon(SceneActor* actor) {
  if (actor) StopFade(*actor);
}

List<ModelFadeModule::FadeableShader> WeaponFadeCtrlModule::FadeableShaders() const {
  // In each pair the plain shader comes first and its alpha counterpart second.
  return {{"trvn/CharactorStandardRoughness", "trvn/CharactorStandardRoughnessAlpha"},
          {"Morva2/Character_Low_Quality", "Morva2/Character_Low_Quality_Alpha"}};
}

List<Ptr<Renderer>> WeaponFadeCtrlModule::RenderersOf(const SceneActor& actor) const {
  if (!actor.weaponControllerComponent) return {};
  const WeaponGameInstance& weapons = *actor.weaponControllerComponent->GetCurrentWeaponGameInstance();
  List<Ptr<Renderer>> renderers;
  // The left hand's renderers come first. An empty hand adds none, so one weapon or no weapon at
  // all is fine.
  for (const Ptr<Transform>& hand : {weapons.m_leftWrist(), weapons.m_rightWrist()}) {
    if (hand) renderers.addRange(hand->object()->componentsInChildren<Renderer>(/*inactiveToo=*/true));
  }
  return renderers;
}

}  // namespace brelm
