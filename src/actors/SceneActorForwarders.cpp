/*
 * Passes calls made on an actor to the components that carry them out, testing the component
 * pointer first, so a caller need not know what the actor is made of. Without the component a call
 * simply ends, and the caller is not told. Some calls have a further condition, such as the actor
 * being in view, and two of them reach two components. Nothing is queued or remembered here: a
 * dropped call is not made up for when the component or the condition turns up later.
 */
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorTaskGuideComponet.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/state/ActorDamageDeriveComponent.h"
#include "combat/damage/state/ActorDealForHeroComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/base/SharedLogic.h"

// The short operations of a fighting actor, each on its way to the component that does the work.

namespace brelm {

// ---- To the AI

void SceneActor::SetAIEnable(bool enable) {
  if (behaviorComponent) behaviorComponent->SetAIEnable(enable);
}

void SceneActor::HandleAIEvent(bool enableAI, EAIStateType aiState) {
  if (behaviorComponent) behaviorComponent->HandleAIEvent(enableAI, aiState);
}

void SceneActor::HandleCanBehavior(bool canBehavior) {
  if (behaviorComponent) behaviorComponent->HandleCanBehavior(canBehavior);
}

void SceneActor::OnStopAStarNav() {
  if (behaviorComponent) behaviorComponent->OnStopAStarNav();
}

void SceneActor::HandleAILimitReadyStateChangeEvent(ChangeLimitStateType oldState, ChangeLimitStateType newState) {
  if (behaviorComponent) behaviorComponent->HandleAILimitReadyStateChangeEvent(oldState, newState);
}

void SceneActor::HandleHitSucEvnnt(SceneActor* attackedActor, int comboBegin) {
  if (behaviorComponent) behaviorComponent->HandleHitSucEvnnt(attackedActor, comboBegin);
}

void SceneActor::AddAISign(int sign, VInt stayTime) {
  if (behaviorComponent) behaviorComponent->AddAISign(sign, stayTime);
}

// Goes by way of the behaviour component, not the fight logic, so an actor without AI casts
// nothing through this call even if it has a `fightLogicComponent`.
void SceneActor::CastSkill(const std::string& skillKey, bool isRelease, bool isForce, const Ptr<Object>& data,
                           bool ingoreGameState) {
  if (behaviorComponent) behaviorComponent->CastSkill(skillKey, isRelease, isForce, data, ingoreGameState);
}

// An empty list is handed on too; it is for the component to decide what no collisions mean.
void SceneActor::OnCollideActors(const List<SceneActor*>& collideActors) {
  if (behaviorComponent) behaviorComponent->OnCollideActors(collideActors);
}

// ---- To skills and combos

void SceneActor::HandlePlayAttackEvent(const Ptr<CCombo>& currentCombo, int skillSeq, bool isChargeSkill,
                                       int clearSkillSeq, bool skipSkilState) {
  // The two receivers are tested separately, so an actor with only one of them still gets its
  // share of the event. The fight logic comes first and gets the whole description of the attack.
  if (fightLogicComponent)
    fightLogicComponent->HandleEventPlayAttack(currentCombo, skillSeq, isChargeSkill, clearSkillSeq, skipSkilState);
  // Learns only that an attack was played, after the fight logic has dealt with it. The damage
  // itself arrives later through `HandleDamageDeriveEvent`.
  if (damageDeriveComponent) damageDeriveComponent->HandlePlayAttackEvent();
}

void SceneActor::HandlePauseAnimation(VInt lastTime) {
  if (fightLogicComponent) fightLogicComponent->HandlePauseAnimation(lastTime);
}

// Six of the seven parameters are `bool`, and the `int` among them, `clearSeq`, converts to and
// from `bool` silently. Arguments in the wrong order still compile, so keep the order the same
// here, in the component and at the callers.
void SceneActor::ClearAttack(bool isForceIdle, bool retainEffect, int clearSeq, bool clearAll, bool revertConsume,
                             bool clearAllFX, bool skillEnd) {
  if (fightLogicComponent)
    fightLogicComponent->ClearAttack(isForceIdle, retainEffect, clearSeq, clearAll, revertConsume, clearAllFX,
                                     skillEnd);
}

void SceneActor::HandleQueueEffect(const Ptr<BaseEffectInfo>& data) {
  if (fightLogicComponent) fightLogicComponent->HandleQueueEffect(data);
}

void SceneActor::UpdateComboPlay(SkillStep skillStep, bool bForce, const Ptr<CCombo>& combo) {
  if (comboComponent) comboComponent->UpdateComboPlay(skillStep, bForce, combo);
}

// `isFix` and `isPercent` are passed on as they come, also when both or neither are set; how
// `cdValue` is read is settled in the combo component.
void SceneActor::AddComboCD(const std::string& skillKey, VInt cdValue, bool isFix, bool isPercent) {
  if (comboComponent) comboComponent->AddComboCD(skillKey, cdValue, isFix, isPercent);
}

void SceneActor::ReduceSkillCD(const std::string& comboKey, VInt reduceTime) {
  if (comboComponent) comboComponent->ReduceSkillCD(comboKey, reduceTime);
}

// ---- To damage and buffs

void SceneActor::HandleAddTargetBuff(const ActorBuffAddEvent& buffData) {
  if (buffComponent) buffComponent->HandleAddTargetBuff(buffData);
}

void SceneActor::HanleRemoveBuff(int buffID) {
  if (buffComponent) buffComponent->RemoveBuffByID(buffID);
}

void SceneActor::HandleAddShield(int shieldID, VInt shieldValue, VInt superArmorAdd) {
  if (shieldComponent) shieldComponent->HandleAddShield(shieldID, shieldValue, superArmorAdd);
}

void SceneActor::HandleClearRage() {
  // `RageComponent` is a data member here, in spite of its capital letter, so this is a null test
  // like the others.
  if (RageComponent) RageComponent->ClearRage();
}

void SceneActor::HandleDamageDeriveEvent(int dmgSeq, int damageID, int64_t damage, SceneActor* dfserActor) {
  if (damageDeriveComponent) damageDeriveComponent->HandleDamageDeriveEvent(dmgSeq, damageID, damage, dfserActor);
}

void SceneActor::playHitAndVoice(bool playHitShout, const Ptr<ResDamage>& resDamage) {
  if (attackedComponent) attackedComponent->playHitAndVoice(playHitShout, resDamage);
}

void SceneActor::PlayFloatingAudio() {
  if (attackedComponent) attackedComponent->PlayFloatingAudio();
}

void SceneActor::HandleCollideEffectActor(EffectActor* effectActor, bool enter) {
  // The component takes `enter` first and the effect actor second, the reverse of this method's
  // own order.
  if (colliderEffectComponent) colliderEffectComponent->HandleCollideEffectActor(enter, effectActor);
}

// ---- To what is seen

void SceneActor::RideMountHandle(const ActorRideMountEvent& evt) {
  if (mountComponent) mountComponent->RideMountHandle(evt);
}

void SceneActor::HandleHideWeaponEvent(bool isHide, int disappearType) {
  if (weaponControllerComponent) weaponControllerComponent->HandleHideWeaponEvent(isHide, disappearType);
}

void SceneActor::HandleMapChange() {
  // Only the hero here passes this on. For other actors the map change ends at this line, even
  // when they have a weapon controller.
  if (weaponControllerComponent && LockStepRoles::IsHeroHere(this)) weaponControllerComponent->HandleMapChange();
}

void SceneActor::HandleArrowEvent(bool destroyArrow, PointType currentDesType, const Vector3& desPos,
                                  SceneActor* targetActor) {
  // The task guide needs only the target actor, and only when `m_isMyCard` is set. The point type
  // and the position are for the hero's component below.
  if (taskGuideComponent && m_isMyCard) taskGuideComponent->HandleArrowBoss(destroyArrow, targetActor);
  // Tested apart from the task guide, so a hero that is not `m_isMyCard` still gets the arrow. A
  // creature component of another kind fails the cast and is passed over.
  if (const auto hero = as<ActorDealForHeroComponent>(creatureComponent))
    hero->HandleArrowEvent(destroyArrow, currentDesType, desPos);
}

void SceneActor::HandleTaskGuide(bool isEnable, bool isKeepNavPos, TaskGuideEvent::TaskGuideType type,
                                 const Vector3& paramVec, int paramInt, const std::string& paramStr) {
  if (taskGuideComponent && m_isMyCard)
    taskGuideComponent->HandleTaskGuide(isEnable, isKeepNavPos, type, paramVec, paramInt, paramStr);
}

void SceneActor::ChangeActorLayer(int64_t serialID, int layer, bool isDefault, bool isRevert) {
  // `onlySeen` is made before the condition is evaluated and lives until the whole `if` statement
  // ends, so it covers both the view test and the layer change. Moving it into the branch would
  // leave the test outside it.
  if (const SharedLogic::ForTheView onlySeen; viewComponent && m_isInView())
    viewComponent->HandleChangeLayer(serialID, layer, isDefault, isRevert);
}

// ---- To the vehicle

Vector3 SceneActor::GetVehicleEulerAngle() const {
  // `&&` binds tighter than `?:`, so the component and its vehicle are both tested before the
  // angle is read. Zero is returned when either is missing, which a caller cannot tell from a
  // vehicle whose angle really is zero.
  return driveComponent && driveComponent->m_vehicle ? driveComponent->m_vehicle->m_angle : Vector3::zero;
}

void SceneActor::HandleVehicleDrive(SceneActor* driver, bool isDriving) {
  // Driving, moving and firing are all dropped while the actor is out of view, so a vehicle that
  // comes into view has not heard the earlier calls.
  if (driveComponent && m_isInView()) driveComponent->HandleDrive(driver, isDriving);
}

void SceneActor::HandleVehicleMove(const Vector2& axisDir, VInt3 moveDir) {
  if (driveComponent && m_isInView()) driveComponent->HandleMove(axisDir, moveDir);
}

void SceneActor::HandleVehicleFire(const std::string& skillKey) {
  if (driveComponent && m_isInView()) driveComponent->HandleFire(skillKey);
}

}  // namespace brelm
