#include "view/lighting/props/SceneProps.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipAnimation.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/post/UICameraPostEffects.h"

namespace brelm {

void SceneGrabController::onEnable() {
  onFrame();
  Shader::globals().setTexture("_GrabSceneTexture", Texture::black());
}

void SceneGrabController::onFrame() {
  PostEffectsBehaviour::Shared().DoGrabSceneTexture = UICameraPostEffects::Shared().EnableGrabTexture = true;
  PostEffectsBehaviour::Shared().GrabSceneResRatio = 1;
}

void SceneGrabController::onDisable() {
  PostEffectsBehaviour::Shared().DoGrabSceneTexture = UICameraPostEffects::Shared().EnableGrabTexture = false;
}

void ScenePlayAnim::onStart() {
  if (isAnimation) {
    if (const auto clips = object()->component<ClipAnimation>();
        clips && clips->clip(animName) && clips->play(animName))
      clips->setNormalizedTime(startPlayTime);
  } else if (const auto animator = object()->component<Animator>()) {
    animator->play(animName, 0, startPlayTime);
  }
}

void Rotator::onFixedStep() {
  time += Clock::fixedStep();
  transform()->rotate(Axis, SpinSpeed, Transform::Space::World);
  if (rotateSky && Skybox) Skybox->setFloat("_Rotation", -transform()->eulerAngles().y);
}

void IgnoreScaleTime::onWake() {
  for (const Ptr<Animator>& animator : object()->componentsInChildren<Animator>())
    animator->updateMode = Animator::UpdateMode::Unscaled;
  m_particleSys = object()->componentsInChildren<ParticleSystem>();
}

void IgnoreScaleTime::onFrame() {
  if (Clock::timeScale() >= 0.000001f) return;
  for (const Ptr<ParticleSystem>& particles : m_particleSys) {
    if (!particles) continue;
    particles->simulate(Clock::unscaledDelta(), false, false);
    particles->play(false);
  }
}

}  // namespace brelm
