/*
 * Takes a drop from its landing to its end. AttrInit starts the clock, and Update compares Age
 * with the table's times to begin the flight, the fading and the end. Flight, touch and expiry all
 * finish in Collect, whose flag m_hasBeCollect stops everything after it. Restore takes back the
 * looks, the collider and the trigger task, both on collecting and on release.
 */
#include "combat/damage/specials/DropAttribute.h"

#include <algorithm>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/damage/records/Thousandths.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/math/Vector3.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "ui/hud/HeadObjectSys.h"

namespace brelm {
namespace {

struct DropTuning {
  float DelayTimeConst = ConstantsData::GetValue(EnumConstants::Drop_FlyDelay),
        FollowHeroVecConst = ConstantsData::GetValue(2183102);
  float FollowHeroAcclConst = ConstantsData::GetValue(2183103), HeroTopOffsetConst = ConstantsData::GetValue(2183104);
  float DefaultWeakenTime = ConstantsData::GetValue(EnumConstants::Drop_WeakenTime);
};

bool mayDropsFly() {
  return !GameState::CheckHasGameOver() && !HeadObjectSys::Instance()->SelfLateUpdate &&
         !SceneActorShowCtrlSys::Instance()->GetIsBossComingState();
}

}  // namespace

void DropAttribute::AttrInit() {
  // The object serves one actor after another, so the whole Life is replaced and no flag or speed
  // of the last drop stays.
  m_life = {};
  m_life.m_initTime = GameActorMgr::m_fActorTime();
  m_life.fx_followhero_vec = processState<DropTuning>().FollowHeroVecConst;
  // Makes the behaviour component report touches to this object. Restore withdraws it.
  if (m_actor->behaviorComponent) m_actor->behaviorComponent->SetDropTriggerTask(this);
}

void DropAttribute::OnInst() {
  const Ptr<SceneObject> model = m_actor->gameObject();
  if (!model) return;
  m_actor->viewComponent->InitDefaultLayer(LayerConstants::Item());
  m_actor->viewComponent->SetLayer(LayerConstants::Item());
  m_life.m_collider = BrelmTools::GetOrAddComponent<SphereCollider>(model);
  // The monster's initial attack distance serves as the radius in which the drop can be touched.
  m_life.m_collider->radius = m_md->m_initAttackDistance.scalar();
  m_life.m_collider->isTrigger = true;
  m_life.m_collider->setEnabled(true);
  m_life.effectList = model->componentsInChildren<ParticleSystem>();
  // Update may have set these flags before there was a model, when the two Show methods found
  // nothing to change. The looks are made up for here.
  if (m_life.isWeakened) ShowWeakened(true);
  if (m_life.isFxFlyTime) ShowFlyFx(true);
}

float DropAttribute::Age() const { return (GameActorMgr::m_fActorTime() - m_life.m_initTime).scalar(); }

void DropAttribute::Update(VInt deltaTime) {
  const DropTuning& tuning = processState<DropTuning>();
  if (m_life.m_hasBeCollect) return;
  // In a shared battle it would fly to another hero on every client: there it waits for a touch.
  if (!m_md->m_dropItem.empty() && !LockStep::IsOn() && Age() > tuning.DelayTimeConst) {
    // The conditions are asked only for the start. A flight once begun goes on even if a boss
    // arrives meanwhile.
    if (!m_life.isFxFlyTime && mayDropsFly()) {
      m_life.isFxFlyTime = true;
      ShowFlyFx(true);
    }
    if (m_life.isFxFlyTime) Fly(deltaTime.scalar());
    // Fly may just have collected the drop, and Restore has then cleared its looks. Going on would
    // fade it again and could collect it a second time.
    if (m_life.m_hasBeCollect) return;
  }
  // A start time of 5 in the monster's data is used as it is; 0 is below 1 and gives way to the
  // default.
  if (Age() <= (m_md->m_dropStartTime >= 1 ? static_cast<float>(m_md->m_dropStartTime) : tuning.DefaultWeakenTime))
    return;
  if (!std::exchange(m_life.isWeakened, true)) ShowWeakened(true);
  // Expiry takes the same way as collecting, only with no collector. It is reached only after the
  // fading time has passed as well.
  if (Age() > m_md->GetDropEndTime()) Collect(nullptr);
}

void DropAttribute::Fly(float deltaTime) {
  constexpr float fx_dispear_radius = 0.3f;
  const DropTuning& tuning = processState<DropTuning>();
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const Vector3 position = m_actor->GetLogicPosition().vec3();
  const Vector3 way =
      (hero ? hero->GetLogicPosition().vec3() : Vector3::zero) + Vector3::up * tuning.HeroTopOffsetConst - position;
  // Close is enough: under 0.3 from the point above the hero the drop counts as caught.
  if (hero && way.length() < fx_dispear_radius) return Collect(hero);
  // The speed grows with each step. From 4, with an acceleration of 10 and a step of 0.1, it
  // becomes 5 and would cover 0.5; with only 0.4 left the drop moves 0.4 and stops on the target.
  m_life.fx_followhero_vec += tuning.FollowHeroAcclConst * deltaTime;
  // A longer step would swing past the hero for ever.
  m_actor->SetLogicPosition(
      VInt3(position + way.normalized() * std::min(m_life.fx_followhero_vec * deltaTime, way.length())), true);
}

void DropAttribute::OnTriggerEnter(const List<SceneActor*>& actors, bool) {
  // The landing time is in thousandths: 1500 means that touches count only once the age is above
  // 1.5.
  if (m_life.m_hasBeCollect || Age() <= FromThousandths(m_md->m_dropAnimTime).scalar()) return;
  // If several actors touch it at once, the first in the list whose type fits gets it.
  const auto collector = std::ranges::find_if(actors, [this](SceneActor* actor) {
    return ActorBehaviorTools::CheckTargetTriggerType(m_actor, actor, m_md->m_collectType);
  });
  if (collector != actors.end()) Collect(*collector);
}

void DropAttribute::Collect(SceneActor* collector) {
  // The flag is set before anything else, and the looks are taken back before the buff is
  // triggered, so that whatever the buff sets off meets a drop that is already finished.
  m_life.m_hasBeCollect = true;
  Restore();
  ActorBehaviorTools::TriggerBuff(m_actor, collector);
}

void DropAttribute::OnRelease() { Restore(); }

// Often runs twice, from Collect and again from OnRelease. The exchanged flags make the second run
// skip the looks, and the other steps bear repeating.
void DropAttribute::Restore() {
  if (std::exchange(m_life.isFxFlyTime, false)) ShowFlyFx(false);
  if (std::exchange(m_life.isWeakened, false)) ShowWeakened(false);
  if (m_life.m_collider) m_life.m_collider->setEnabled(false);
  m_life.m_collider = nullptr;
  // Only after ShowWeakened, which goes through this list to start the particles again.
  m_life.effectList.clear();
  if (m_actor && m_actor->behaviorComponent) m_actor->behaviorComponent->SetDropTriggerTask(nullptr);
}

void DropAttribute::ShowFlyFx(bool show) const {
  const Ptr<Transform> root = ModelRoot(), fx = root ? root->find("flyFxRoot") : nullptr;
  if (!fx) return;
  // With `show` the effect's root alone stays active among the root's children; without it the
  // root is hidden and its siblings return. A model that has no such child is left as it is.
  for (const Ptr<Transform>& child : root->children()) child->object()->setActive((child == fx) == show);
}

void DropAttribute::ShowWeakened(bool isWeakened) const {
  struct Look {
    float srcBlend, dstBlend, zWrite, alpha;
    int queue;
  };
  // Both looks name every property, so that kSolid undoes all that kFaint has set. The way back
  // writes these fixed values, not ones remembered from the material.
  constexpr Look kSolid{1, 0, 1, 1, 2000}, kFaint{5, 10, 0, 0.3f, 3000};
  const Look& look = isWeakened ? kFaint : kSolid;
  if (!ModelRoot()) return;
  for (const Ptr<Transform>& child : ModelRoot()->children()) {
    // Only direct children of the model's root are looked at, and those without a renderer or a
    // material are passed over.
    const Ptr<SkinnedRenderer> renderer = child->object()->component<SkinnedRenderer>();
    const Ptr<Material> material = renderer ? renderer->material() : nullptr;
    if (!material) continue;
    material->setFloat("_SrcBlend", look.srcBlend);
    material->setFloat("_DstBlend", look.dstBlend);
    material->setFloat("_ZWrite", look.zWrite);
    material->setFloat("_AlphaScale", look.alpha);
    material->setQueue(look.queue);
  }
  for (const Ptr<ParticleSystem>& particles : m_life.effectList) {
    // An entry may be empty by now, since the list was gathered when the model arrived.
    if (particles) isWeakened ? particles->stop() : particles->play();
  }
}

}  // namespace brelm
