/*
 * Runs the life of a piece of equipment on the ground. Init starts a clock that onFrame advances:
 * at weakenTime the piece pales, at maxTime it is destroyed, and the hero's touch ends it earlier.
 * Until Init has set the clock, frames have no effect.
 */
#include "actors/equipment/DropEquipCollider.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/settings/ConstantsData.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"

namespace brelm {

void DropEquipCollider::Init(int id) {
  equipId = id;
  time = 0;
  weakenTime = ConstantsData::GetValue(EnumConstants::Drop_WeakenTime);
  maxTime = ConstantsData::GetValue(EnumConstants::Drop_MaxTime);
  // After an earlier Init the piece may have paled. Without this it would keep the pale look, and
  // onFrame, which checks isWeaken, would not touch it again.
  if (isWeaken) RevertShader();
}

void DropEquipCollider::onFrame() {
  if (!time) return;
  *time += Clock::delta();
  if (!isWeaken && *time >= weakenTime) SetPale(true);
  if (*time >= maxTime) Vanish();
}

void DropEquipCollider::onTriggerEnter(const Ptr<Collider>& other) {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // The hero is recognised by the name of its object, not by identity.
  if (hero && hero->gameObject() && other->object()->name() == hero->gameObject()->name()) Vanish();
}

void DropEquipCollider::Vanish() {
  // With the clock unset, later frames return at once, so the timer can't ask for the destruction
  // a second time.
  time.reset();
  ResourceMgr::DestroyInstance(object());
}

void DropEquipCollider::SetPale(bool isPale) {
  struct Look {
    float sourceBlend, destinationBlend, writesDepth, alpha;
    int queue;
  };
  // Both looks set the same five values, so going back to solid leaves nothing of the pale look
  // behind. A new property needs a value in both.
  constexpr Look kSolid{1, 0, 1, 1, 2000}, kPale{5, 10, 0, 0.3f, 3000};
  const Look& look = isPale ? kPale : kSolid;
  isWeaken = isPale;
  // Only direct children are repainted, and those without a renderer or material are skipped. The
  // particle effects below are collected separately.
  for (const Ptr<Transform>& child : transform()->children()) {
    const Ptr<SkinnedRenderer> renderer = child->object()->component<SkinnedRenderer>();
    const Ptr<Material> material = renderer ? renderer->material() : nullptr;
    if (!material) continue;
    material->setFloat("_SrcBlend", look.sourceBlend);
    material->setFloat("_DstBlend", look.destinationBlend);
    material->setFloat("_ZWrite", look.writesDepth);
    material->setFloat("_AlphaScale", look.alpha);
    material->setQueue(look.queue);
  }
  for (const Ptr<ParticleSystem>& effect : object()->componentsInChildren<ParticleSystem>())
    isPale ? effect->stop() : effect->play();
}

Color DropEquipCollider::RandomColor() {
  const SharedLogic::ForTheView onlySeen;
  const float red = Random::value();
  const float green = Random::value();
  return {red, green, Random::value(), 0};
}

}  // namespace brelm
