/*
 * Makes single changes to cameras, light maps, particles, renderers, animators and tweens. The
 * functions do not depend on one another and keep no state here. SetCameraDepth, PlayAnimate and
 * AddTweenPosition use their objects unchecked, so callers must bring ones that are there.
 */
#include "core/tools/BrelmTools/Rendering.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/tweens/TweenPosition.h"

namespace brelm::BrelmTools {

void SetCameraDepth(const Ptr<Camera>& cam, float depth) {
  cam->depth = depth;
  if (const Ptr<UiCamera> touches = cam->object()->component<UiCamera>()) {
    // The new depth counts for touches only once the component is enabled again, hence off and on.
    touches->setEnabled(false);
    touches->setEnabled(true);
  }
}

void SetMainCityLightingMap(const Ptr<Texture>& targetTexture) {
  Environment& environment = Environment::current();
  List<LightMap> maps = environment.lightMaps();
  // Each entry is replaced whole, so its other maps fall back to their defaults. The scene gets
  // the list through setLightMaps below.
  for (LightMap& map : maps) map = {.color = targetTexture};
  environment.setLightMaps(maps);
}

void HandleRendererState(const Ptr<SceneObject>& gb, bool state) {
  if (!gb) return;
  // Particle systems only stop or resume emitting, and renderers are switched; the objects
  // themselves stay as active as they were.
  for (const Ptr<ParticleSystem>& particles : gb->componentsInParents<ParticleSystem>()) particles->emits = state;
  for (const Ptr<Renderer>& renderer : gb->componentsInParents<Renderer>()) renderer->setEnabled(state);
}

void HidePlayerPartilce(const Ptr<SceneObject>& target) {
  if (!target) return;
  for (const Ptr<ParticleSystem>& particles : target->componentsInChildren<ParticleSystem>(true)) {
    particles->object()->setActive(false);
  }
}

void ReplaceAnimator(const Ptr<Animator>& animator, const Ptr<AnimatorController>& replace) {
  // Without a replacement the old controller stays in place with its base.
  if (!animator || !replace) return;
  const Ptr<AnimatorController> current = animator->controller();
  // One from a file belongs to all who play it.
  if (current && current->base() && current->path().empty()) current->setBase(nullptr);
  animator->setController(replace);
}

void PlayAnimate(const Ptr<SceneObject>& go, const std::string& checkName, const std::string& playName) {
  for (const Ptr<Animator>& animator : go->componentsInChildren<Animator>()) {
    if (!animator->controller()) continue;
    for (const Ptr<AnimationClip>& clip : animator->controller()->clips()) {
      // The return leaves both loops, so later animators are not touched. Part of a clip's name is
      // enough: "hit" also finds "hit_01".
      if (clip && clip->name().find(checkName) != std::string::npos) return animator->play(playName);
    }
  }
}

void AddTweenPosition(const Ptr<Transform>& trans, const Ptr<Transform>& toTrans, double du,
                      const Delegate<void()>& cb) {
  // The object must stand at its parent's origin before the target is measured, because
  // toLocalPoint counts from where the object is. For an unturned, unscaled object and a target 3
  // to the right, the tween runs from 0 to (3, 0, 0).
  trans->setLocalPosition({});
  const Ptr<TweenPosition> tween = Tween::begin<TweenPosition>(trans->object(), static_cast<float>(du));
  tween->from = {};
  tween->to = trans->toLocalPoint(toTrans->position());
  tween->onFinished->set(cb);
}

}  // namespace brelm::BrelmTools
