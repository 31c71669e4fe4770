#include "combat/damage/reactions/HitFollowTransform.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/AnimationDriveMode.h"
#include "actors/states/ActorStateType.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffDisplay.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/math/Vector3.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "map/collision/MapCollision.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "schema/tables/models.h"
#include "schema/tables/shared_records.h"
#include "tables/TableLoader.h"
#include "view/effects/CProgramAni.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {
namespace {

constexpr VInt kLongestCatch = 10;
/// From where a victim falls on lockstep maps, where nobody may ask the bones.
constexpr VInt kLockStepDropHeight{0.3f};

Vector3 vectorOfRow(const ResVector3& row) { return {row.x, row.y, row.z}; }

}  // namespace

ESpringManagerType HitFollowTransform::ParseSpringType(std::string_view text) {
  int mask = 0;
  for (const char digit : text) mask |= digit >= '0' && digit <= '9' ? 1 << (digit - '0') : 0;
  return ESpringManagerType{mask};
}

// ---- Seizing

void HitFollowTransform::InitEffect() {
  BaseHitEffect::InitEffect();
  m_config = TableLoader::Instance()->GetEntry<ResProgramAniConfigList>(Damage().m_damageID);
  m_isValid = m_config && m_Attacker();
  m_triggerByPeerless = m_isValid && m_Attacker()->attributeComponent->IsInPeerless;
  m_isInterrupt = false;
}

// Not before: a catch that is refused must leave the victim where it is.
void HitFollowTransform::PlayEffectDeltail() {
  m_isCarried = true;
  // Who has fallen or left the field since his blow holds nobody.
  const bool isHeld = IsStillHeld();
  if (isHeld) StandWithAttacker();
  // Who is in view differs between the clients of a lockstep battle.
  m_endsWithAttacker = !isHeld || IsShownHolding() || LockStep::IsOn();
  Victim().OnActorEnableCorrectHeight(false);
}

bool HitFollowTransform::IsShownHolding() {
  const SharedLogic::ForTheView onlySeen;
  SceneActor* attacker = m_Attacker();
  return attacker && attacker->m_isInView() && Victim().m_isInView() && TakeHold(*attacker);
}

Ptr<Transform> HitFollowTransform::FindBone(const SceneActor& actor, const std::string& name, std::string_view exclude,
                                            const char* complaint) const {
  Ptr<Transform> bone = actor.viewComponent->m_mainModelComponent->GetTrans(name, exclude);
  if (!bone)
    Log::error(concat(complaint, name, " CatchConfig ID : ", Damage().m_damageID, " m_attacker :", m_Attacker()->name));
  return bone;
}

bool HitFollowTransform::TakeHold(SceneActor& attacker) {
  const Ptr<Transform> held =
      FindBone(Victim(), m_config->nodeName.str(), "baked_node", "擒技配置错误，找不到擒技跟随骨骼节点 节点名 : ");
  const Ptr<Transform> hand =
      FindBone(attacker, m_config->nodeParent.str(), {}, "擒技配置错误，找不到擒技挂载骨骼节点 节点名 : ");
  if (!held || !hand) return false;

  ActorDisplayComponent& view = *Victim().viewComponent;
  // The victim has caught the attacker in the same moment, and its hand holds him already.
  if (hand->isChildOf(view.m_mainModelTransform)) return true;
  Grip& grip = m_grip.emplace(Grip());
  grip.m_followNodeTrans = held;
  grip.m_targetTrans = SceneObject::create("catch_skill_node")->transform();
  grip.m_targetTrans->setParent(hand, false);
  grip.m_targetTrans->setLocalPosition(vectorOfRow(*m_config->catchNodeP));
  grip.m_targetTrans->setLocalEulerAngles(vectorOfRow(*m_config->catchNodeR));
  grip.m_curOffset = VInt((grip.m_targetTrans->position() - held->position()).length());
  grip.m_isLerp = ElementOrZero(m_config->isLerp, 0) > 0;
  grip.m_origParent = view.parent();
  grip.m_ownScale = view.ActorTransform()->localScale();
  view.SetActorParent(grip.m_targetTrans, true);
  grip.m_heldScale = view.ActorTransform()->localScale();

  view.m_animationComponent->SetAnimationMode(AnimationDriveMode::Animator);
  grip.m_oldSpringType = SpringBones()->m_enableState;
  grip.m_CPGAni = make<CProgramAni>();
  grip.m_CPGAni->Attach(m_targetActor, m_config);
  grip.m_CPGAni->Play(1, BeHitPos::F);
  Victim().HandleHideWeaponEvent(true);
  ShowShadow(false);

  if (!Victim().buffComponent) return true;
  for (const Ptr<Buff>& buff : Victim().buffComponent->BuffList()) {
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
      for (const Ptr<ActorEffectController>& shown : effect->Display().EffectList()) {
        if (shown) grip.m_transFxNormalXZ.add({shown, shown->transform()->localPosition()});
      }
    }
  }
  return true;
}

// ---- Carrying

void HitFollowTransform::StandWithAttacker() const {
  if (m_Attacker()) Victim().SetLogicPosition(m_Attacker()->GetLogicPosition(), false);
}

void HitFollowTransform::UpdateEffect(VInt) {
  if (m_effectPassTime >= kLongestCatch) return RequestLeave();
  // Who no longer holds him may be gone from the field.
  if ((!m_endsWithAttacker && m_Attacker()) || IsStillHeld()) return StandWithAttacker();
  RequestLeave();
  m_isInterrupt = true;
}

bool HitFollowTransform::IsStillHeld() const {
  const SceneActor* attacker = m_Attacker();
  return Fighter::Health(attacker) > 0 && Fighter::IsInState(attacker, ActorStateType::Skill) &&
         (m_triggerByPeerless || !attacker->attributeComponent->IsInPeerless);
}

void HitFollowTransform::LateUpdateEffect(VInt deltaTime) {
  if (!m_grip || !m_grip->m_targetTrans || !m_grip->m_followNodeTrans) return;
  for (const auto& [effect, home] : m_grip->m_transFxNormalXZ) {
    if (!effect) continue;
    Transform& place = *effect->transform();
    const Vector3 position = place.position();
    place.setEulerAngles({0, place.eulerAngles().y, 0});
    place.setPosition({position.x, MapDatas::GetMapHeight(VInt3(position)).scalar(), position.z});
  }
  if (m_effectPassTime > FromThousandths(m_config->befollowTime)) TLateUpdateEffect(deltaTime);
  m_grip->m_CPGAni->Update();
}

void HitFollowTransform::TLateUpdateEffect(VInt deltaTime) {
  constexpr int kSlideSpeed = 5;
  Grip& grip = *m_grip;
  SceneActor& victim = Victim();
  Vector3 target = grip.m_targetTrans->position();
  grip.m_isLerp = grip.m_isLerp && grip.m_curOffset > VInt::Num0_1;
  if (grip.m_isLerp) {
    grip.m_curOffset = VInt::Lerp(grip.m_curOffset, VInt::zero, deltaTime * kSlideSpeed);
    const Vector3 bone = grip.m_followNodeTrans->position();
    target = bone + (target - bone).normalized() * grip.m_curOffset.scalar();
  } else {
    if (std::exchange(grip.m_setSpringBoneSys, false))
      SpringBones()->SetEnable(ParseSpringType(m_config->activeBone.str()), false);
    // The logic of a lockstep battle must not depend on what is rendered.
    if (!LockStep::IsOn()) SetHeight(VInt::zero);
    if (victim.m_ActorController) victim.m_ActorController->SetHeight(VInt::zero);
    victim.viewComponent->m_mainModelComponent->SetRootNodePosition(0, 0, 0);
  }
  victim.SetPosition(target + victim.viewComponent->GetTransformPosition() - grip.m_followNodeTrans->position());
  if (m_config->beFollowRotation == 1) victim.SetViewRotation(grip.m_targetTrans->rotation());
  victim.viewComponent->SyncTransformPositionAndRotation();
}

// ---- Letting go

bool HitFollowTransform::ReciveNewHitEffect(BaseHitEffect& next) {
  if (!IsDuringEffect()) return true;
  BaseHitEffect::ReciveNewHitEffect(next);
  const bool releases = static_cast<int>(next.m_hitType) == m_config->releaseHardType && !next.IsCatchHard() &&
                        m_Attacker() && next.m_Attacker() == m_Attacker() &&
                        next.m_hurtInfo->m_damageInfo()->m_damageScopeType == DamageScope::ListedTargets;
  if (releases) Release(next);
  return releases;
}

void HitFollowTransform::Release(const BaseHitEffect& next) {
  LetGo();
  const VInt3 from = m_Attacker()->GetLogicPosition();
  VInt3 to = from + m_Attacker()->GetLogicForward();
  if (LockStep::IsOn()) to.y = from.y;
  SetHeight(LockStep::IsOn() ? kLockStepDropHeight : VInt::Max(VInt::zero, to.y - from.y));
  Victim().SetLogicPosition(GetFixedPositionOutWall(to, from, true), true);
  Victim().moveComponent->LookAt(Victim().GetLogicPosition() - next.m_moveDir, VInt::MaxValue);
}

VInt3 HitFollowTransform::GetFixedPositionOutWall(const VInt3& target, const VInt3& attacker, bool keepHeight) const {
  if (LockStep::IsOn()) return MapCollision::Instance()->Check(target, attacker) ? attacker : target;
  const int walls = LayerConstants::BuildingLayerMask() | LayerConstants::GroundLayerMask() |
                    LayerConstants::DoorLayerMask() | (1 << LayerConstants::IgnoreRaycast());
  if (PhysicsQuery::overlapSphere(target.vec3() + Vector3::up, Victim().moveComponent->radius().scalar(),
                                  {static_cast<uint32_t>(walls), true}, 1)
          .empty())
    return target;
  VInt3 fixed = attacker + (target - attacker).normalized() * VInt::Num0_0001;
  if (keepHeight) fixed.y = target.y;
  return fixed;
}

void HitFollowTransform::LetGo() {
  if (std::exchange(m_isCarried, false) && m_targetActor) m_targetActor->OnActorEnableCorrectHeight(true);
  if (!m_grip) return;
  const Grip grip = *std::exchange(m_grip, std::nullopt);
  grip.m_CPGAni->End();
  if (m_targetActor && m_targetActor->viewComponent) {
    SpringBones()->SetEnable(grip.m_oldSpringType, false);
    ActorDisplayComponent& view = *m_targetActor->viewComponent;
    const Ptr<Transform> victim = view.ActorTransform();
    // A buff may have given it another size meanwhile, which knows nothing of the hand.
    const Vector3 scale = victim ? victim->localScale() : Vector3::one;
    view.SetActorParent(grip.m_origParent, true);
    if (victim) victim->setLocalScale(scale == grip.m_heldScale ? grip.m_ownScale : scale);
    SetDown();
    m_targetActor->HandleHideWeaponEvent(false);
    ShowShadow(true);
  }
  for (const auto& [effect, home] : grip.m_transFxNormalXZ) {
    if (!effect) continue;
    effect->transform()->setLocalRotation({});
    effect->transform()->setLocalPosition(home);
  }
  if (!grip.m_targetTrans) return;
  grip.m_targetTrans->detachChildren();
  destroy(grip.m_targetTrans->object());
}

/// The hand may have swung him through a wall: he comes as far from his captor as he could have gone himself.
void HitFollowTransform::SetDown() const {
  // There he has been with his captor all the time.
  if (LockStep::IsOn()) return;
  ActorPositionComponent& place = *m_targetActor->moveComponent->PositionComponent;
  const VInt3 captor = place.GetLockStepPosition(), swing = place.GetLogicPosition() - captor;
  m_targetActor->SetLogicPosition(captor, true);
  place.ApplyMove(OnGround(swing));
}

void HitFollowTransform::Interrupt() {
  m_isInterrupt = true;
  UpdateLeaving();
}

void HitFollowTransform::UpdateLeaving() {
  // The fall takes this effect's place, and it is back in its pool then.
  SceneActor& victim = Victim();
  m_process = HitEffectProcess::None;
  LetGo();
  if (m_isInterrupt) {
    const Ptr<CHard> fall = make<CHard>();
    fall->SetHardType(HitType::HT_BeatFloating);
    fall->m_hardHightMax = 99999;
    if (victim.m_ActorController) victim.m_ActorController->m_HeightLogic = VInt::zero;
    victim.SetViewEulerAngel({0, victim.GetViewEulerAngelY(), 0});
    victim.TryChangeState(DamageEvent(m_hurtInfo, fall));
  }
  SetHeight(victim, LockStep::IsOn() ? kLockStepDropHeight : VInt::zero);
  victim.SetLogicPosition(victim.GetLogicPosition(), true);
}

void HitFollowTransform::Reset() {
  LetGo();
  m_config = nullptr;
}

}  // namespace brelm
