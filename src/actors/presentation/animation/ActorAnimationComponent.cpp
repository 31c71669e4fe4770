#include "actors/presentation/animation/ActorAnimationComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/ActorStateType.h"
#include "core/events/EventSys.h"
#include "core/motion/AnimationMoveExportTool.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/animation/BakedPlayer.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/ModelWeaponLoader.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

namespace {

constexpr const char* kLocalHitStates[] = {"", "local_hit_F", "local_hit_R", "local_hit_B", "local_hit_L"};
constexpr int kLocalHitLayer = 1;
/// By EMoveType, from WalkForward on.
constexpr const char* kGaitStates[] = {"walk_F", "walk_B", "walk_L", "walk_R", "walk", "run2", "fly"};

const AnimationMoveExportTool::Infos& movesOfWeaponSets() {
  struct Loaded {
    AnimationMoveExportTool::Infos infos =
        AnimationMoveExportTool::LoadAnimationMoveData(AnimationMoveExportTool::MOVE_FILE);
  };
  return processState<Loaded>().infos;
}

bool showsEither(const AnimationContext& context, std::string_view one, std::string_view other) {
  return context.IsPlaying(one) || context.IsPlaying(other);
}

/// For two who may each call it.
Delegate<void()> onlyOnce(const Delegate<void()>& callback) {
  if (!callback) return nullptr;
  return [left = std::make_shared<Delegate<void()>>(callback)] {
    if (const auto call = std::exchange(*left, nullptr)) call();
  };
}

}  // namespace

// ---- Life

ActorAnimationComponent::ActorAnimationComponent()
    : m_PlayerAnimationContext(make<AnimationContext>()), m_mountAnimationContext(make<AnimationContext>()) {}

void ActorAnimationComponent::InitData(const Ptr<CreateActorParam>& data) {
  m_rootMotion = {};
  if (!data) return;
  const auto monster = as<MonsterData>(data->m_creatureData);
  if (const auto weapon = TableHelper::GetResWeapon(monster ? monster->m_weaponID : 0))
    m_rootMotion.m_animationMoveInfo = movesOfWeaponSets().valueOr(weapon->set, nullptr);
  if (const auto card = as<CreateCardParam>(data)) m_defaultStand = card->m_defaultStand;
}

void ActorAnimationComponent::UnInitialize() {
  EventSys::RemoveHander(this);
  m_defaultStand = m_isPutOff = false;
  m_animBeforeRain.clear();
  m_PlayerAnimationContext->Clear();
  SceneActorComponent::UnInitialize();
}

void ActorAnimationComponent::Update(float deltaTime) {
  m_PlayerAnimationContext->Update(deltaTime);
  if (m_isOnMount) m_mountAnimationContext->Update(deltaTime);
  m_rootMotion.Update(deltaTime);
  if (m_isPutOff && !LockStepNetMsgLogic::IsInStartingPhase()) GoOn();
}

void ActorAnimationComponent::UpdateLogic(VInt deltaTime) {
  m_PlayerAnimationContext->UpdateLogicTime(deltaTime);
  if (m_isOnMount) m_mountAnimationContext->UpdateLogicTime(deltaTime);
  m_rootMotion.UpdateLogic(deltaTime);
}

void ActorAnimationComponent::OnActorInst() {
  InitInstanceComponents();
  m_OwnerActor->SetPlayerAnimationContext(*m_PlayerAnimationContext);
  ResetAnimationMode();
  BindShaderController();
  if (LockStepRoles::IsHeroHere(m_OwnerActor))
    EventSys::AddHandler(EEventType::CardMoveSpeedAdd, bind(this, &ActorAnimationComponent::UpdateSpeed));
}

void ActorAnimationComponent::OnActorUnInst() {
  EventSys::RemoveHander(this);
  ShowAnimator(false);
  m_isOnMount = false;
  m_PlayerAnimationContext->ResetAnimator();
  m_PlayerAnimationContext->ClearOnUnInst();
  m_mountAnimationContext->Clear();
  m_transCacher = nullptr;
  m_curWeapon = nullptr;
}

void ActorAnimationComponent::OnLodChangeInst(bool isNormal) {
  InitInstanceComponents();
  if (const auto& model = m_OwnerActor->m_ActorInstance; isNormal || !m_OwnerActor->CheckEnableLowModelShadow()) {
    m_PlayerAnimationContext->ExchangeLodAnimator(model->GetAnimator(), model->GetGPUSkinningPlayer(), isNormal);
  } else {
    m_PlayerAnimationContext->ExchangeLowAnimator();
  }
  ResetAnimationMode();
  BindShaderController();
}

void ActorAnimationComponent::InitInstanceComponents() {
  m_transCacher = m_OwnerActor->viewComponent->m_mainModelComponent->m_transCacher;
  m_curWeapon = nullptr;
}

void ActorAnimationComponent::BindShaderController() {
  const Ptr<Transform> node = m_transCacher ? m_transCacher->CachedMeshRendererTrans() : nullptr;
  if (!node) return;
  Ptr<ShaderControllerDLL>& controller = m_transCacher->m_actorShaderCtrl;
  if (!controller) controller = BrelmTools::GetOrAddComponent<ShaderControllerDLL>(node->object());
  if (!BakedAnimPlayer()) return;
  controller->m_boneBaked = true;
  controller->SetSkinningPlayer(BakedAnimPlayer());
}

void ActorAnimationComponent::PlayForState() {
  const SceneActor* actor = GetOwner();
  const int state = actor ? actor->StateType : 0;
  AnimationContext& body = *m_PlayerAnimationContext;
  if (m_isOnMount) {
    if (state == ActorStateType::Move) PlayMove(actor->attributeComponent->m_moveData.m_aniSpeed().scalar());
    if (state == ActorStateType::Idle) PlayIdle();
  } else if (state == ActorStateType::Move || state == ActorStateType::UnControl) {
    body.ResumeBeforeAnimation(true);
  } else if (state & (ActorStateType::Dead | ActorStateType::Damage | ActorStateType::Block | ActorStateType::Skill)) {
    GoOn();
  } else {
    PlayIdle(!BakedAnimPlayer());
  }
  m_isPutOff = LockStepNetMsgLogic::IsInStartingPhase();
}

/// What he does is shown as far as it has come by now: who fell a while ago lies.
void ActorAnimationComponent::GoOn() {
  m_isPutOff = false;
  AnimationContext& body = *m_PlayerAnimationContext;
  if (!body.m_currentStateName.empty()) return body.GoOnAt(std::min(GetNormalizedTime().scalar(), 1.f));
  const SceneActor* actor = GetOwner();
  const bool isMoving = actor && actor->StateType == ActorStateType::Move;
  isMoving ? PlayMove(actor->attributeComponent->m_moveData.m_aniSpeed().scalar()) : PlayIdle();
}

// ---- Playing

/// True while the client catches up. What is asked for then comes with the first frame that is shown; without a name,
/// as the actor's state and the model want it.
bool ActorAnimationComponent::PutOff(std::string_view name) {
  if (!LockStepNetMsgLogic::IsInStartingPhase()) return false;
  m_PlayerAnimationContext->Remember(name);
  return m_isPutOff = true;
}

bool ActorAnimationComponent::PlayAnimator(std::string_view name, float speed, const AnimationPlay& how) {
  OnPlayAnimation(name, VInt(speed), how.ignoreMoveWhenFade ? VInt::zero : VInt(how.fade));
  if (PutOff(name)) return false;
  const std::string state(name);
  AnimationPlay shared = how;
  if (m_isOnMount) shared.callback = onlyOnce(how.callback);
  const bool isShown = m_PlayerAnimationContext->PlayAnimator(state, speed, shared);
  if (!isShown && m_animator() && !m_animator()->hasState(state))
    Log::warning(concat(m_OwnerActor->GameObjectName(), " has no animation ", state));
  if (m_isOnMount) m_mountAnimationContext->PlayAnimator(state, speed, shared);
  PlayWeaponAnimtion(state, speed, true);
  return isShown;
}

void ActorAnimationComponent::PlayAnimatorWithWeapon(std::string_view name, float speed, bool isRepeated) {
  const std::string state(name);
  OnPlayAnimation(state, VInt(speed), VInt::zero);
  m_PlayerAnimationContext->PlayAnimator(state, speed);
  PlayWeaponAnimtion(state, speed, isRepeated);
}

void ActorAnimationComponent::PlayWeaponAnimtion(std::string_view animatorName, float speed, bool isRepeated) {
  if (m_curWeapon) m_curWeapon->PlayerAnimator(std::string(animatorName), speed, isRepeated);
}

void ActorAnimationComponent::PlayOnBodyAndWeapon(std::string_view name, float bodySpeed, float weaponSpeed) {
  m_PlayerAnimationContext->PlayAnimator(name, bodySpeed);
  PlayWeaponAnimtion(name, weaponSpeed, true);
}

void ActorAnimationComponent::PlayOnFoot(std::string_view name) {
  if (!m_isOnMount) PlayOnBodyAndWeapon(name, 1, 1);
}

void ActorAnimationComponent::SetAnimation() {
  m_PlayerAnimationContext->ResumeBeforeAnimation(false);
  if (m_isOnMount) m_mountAnimationContext->ResumeBeforeAnimation(false);
}

void ActorAnimationComponent::PlayWeaponIdle() {
  const std::string& state = m_PlayerAnimationContext->m_currentStateName;
  if (m_curWeapon) PlayWeaponAnimtion(!state.empty() && m_curWeapon->HasState(state) ? state : "idle", 1, true);
}

void ActorAnimationComponent::PlayIdle(bool bEnsureAnim) {
  if (PutOff()) return;
  AnimationContext& body = *m_PlayerAnimationContext;
  if (m_isOnMount) {
    body.PlayAnimator("horse_idle");
    if (!IsMountOnIdleAni()) m_mountAnimationContext->PlayAnimator("idle");
  } else if (m_defaultStand || (!body.PlayIdle() && bEnsureAnim)) {
    body.playStand();
  }
  PlayWeaponIdle();
}

void ActorAnimationComponent::PlayPlayerIdle(int idleType) {
  if (PutOff()) return;
  if (m_isOnMount) {
    if (!IsPlayerOnMountIdleAni()) m_PlayerAnimationContext->PlayAnimator("horse_idle_in");
    if (!IsMountOnIdleAni()) m_mountAnimationContext->PlayAnimator("idle_in");
  } else {
    m_PlayerAnimationContext->PlayPlayerIdle(idleType);
  }
  PlayWeaponIdle();
}

void ActorAnimationComponent::PlayIdleAnim(bool playFightIdle, int preState) {
  if (PutOff()) return;
  if (dynamic_cast<NPCActor*>(m_OwnerActor) && CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) {
    m_PlayerAnimationContext->playStand();
  } else {
    playFightIdle ? PlayPlayerIdle(preState) : PlayIdle();
  }
  PlayWeaponIdle();
}

void ActorAnimationComponent::PlayMove(float speed) {
  if (PutOff()) return;
  if (m_isOnMount) {
    if (!IsPlayerOnMountRunAni()) m_PlayerAnimationContext->PlayAnimator("horse_run_in", speed);
    if (!IsMountOnRunAni()) m_mountAnimationContext->PlayMove(speed);
  } else {
    m_PlayerAnimationContext->PlayMove(speed);
  }
  PlayWeaponAnimtion(m_PlayerAnimationContext->m_currentStateName, speed, true);
}

void ActorAnimationComponent::PlayDizzy(std::string_view name, float speed) {
  OnPlayAnimation(name, VInt::One, VInt::zero);
  PlayOnBodyAndWeapon(name, speed, speed);
  if (m_isOnMount) m_mountAnimationContext->PlayAnimator(name, speed);
}

bool ActorAnimationComponent::PlayDeath() {
  if (!(m_rootMotion.m_animationMoveInfo ? HasState(HashedName("die").hash()) : HasState("die"))) return false;
  PlayAnimatorWithWeapon("die", 1, false);
  return true;
}

void ActorAnimationComponent::PlayPoSui(const Delegate<void()>& callback) {
  OnPlayAnimation("posui", VInt::One, VInt::zero);
  m_PlayerAnimationContext->PlayPoSui(1, callback);
  PlayWeaponAnimtion(m_PlayerAnimationContext->m_currentStateName, 1, false);
}

void ActorAnimationComponent::PlayPlayerBlock(float fade) {
  PlayWeaponAnimtion(m_PlayerAnimationContext->PlayPlayerBlock(1, fade) ? "gedang_start" : "gedang_loop", 1, true);
}

void ActorAnimationComponent::PlayCompeteEndAnimator(bool win) {
  OnPlayAnimation(win ? "pinzhao_win" : "pinzhao_fail", VInt::One, VInt::zero);
  m_PlayerAnimationContext->PlayCompeteEndAnimator(win);
}

void ActorAnimationComponent::OnActorParticialHit(float weight, float speed, int hitPos) {
  if (static_cast<size_t>(hitPos) < std::size(kLocalHitStates))
    m_PlayerAnimationContext->PlayParticialAnim(kLocalHitStates[hitPos], kLocalHitLayer, speed, weight);
}

// ---- Rain. The umbrella is the NPC's weapon.

void ActorAnimationComponent::PlayRainAnimation(bool isRain) {
  AnimationContext& body = *m_PlayerAnimationContext;
  const bool isInView = m_OwnerActor->m_isInView();
  if (isRain) {
    if (m_animBeforeRain.empty()) m_animBeforeRain = body.m_currentStateName;
    if (isInView) ShowUmbrella(true);
    body.PlayAnimator(isInView ? "chengsan_start" : "chengsan_idle");
  } else if (isInView) {
    BrelmTools::PlayAnimate(m_OwnerActor->gameObject(), "_san_end", "san_end");
    body.PlayAnimator("chengsan_end", 1, {.callback = weakly(this, &ActorAnimationComponent::EndRain)});
  } else if (HasUmbrella()) {
    EndRain();
  }
}

bool ActorAnimationComponent::HasUmbrella() { return as<ModelWeaponLoader>(m_OwnerActor->ModelLoader()) != nullptr; }

void ActorAnimationComponent::ShowUmbrella(bool show) {
  const auto loader = as<ModelWeaponLoader>(m_OwnerActor->ModelLoader());
  if (loader && loader->weaponAttach()) loader->weaponAttach()->ActiveWeapon(show);
}

void ActorAnimationComponent::EndRain() {
  ShowUmbrella(false);
  m_PlayerAnimationContext->PlayAnimator(std::exchange(m_animBeforeRain, {}));
}

// ---- Speed

void ActorAnimationComponent::SetAnimatorSpeed(VInt speed, bool isLogic) {
  if (isLogic) m_rootMotion.m_animationSpeedLogic = speed;
  m_rootMotion.m_animationSpeed = speed;
  m_PlayerAnimationContext->SetAnimSpeed(speed.scalar());
  if (m_isOnMount) m_mountAnimationContext->SetAnimSpeed(speed.scalar());
  if (m_curWeapon) m_curWeapon->SetWeaponSpeed(speed);
}

void ActorAnimationComponent::PauseAnimation() {
  m_PlayerAnimationContext->PauseAnimation();
  if (m_isOnMount) m_mountAnimationContext->PauseAnimation();
  if (m_curWeapon) m_curWeapon->SetWeaponSpeed(VInt::zero);
}

void ActorAnimationComponent::ResumeAnimation() {
  m_PlayerAnimationContext->ResumeAnimation();
  if (m_isOnMount) m_mountAnimationContext->ResumeAnimation();
  if (m_curWeapon) m_curWeapon->SetWeaponSpeed(VInt(m_PlayerAnimationContext->AnimSpeed()));
}

bool ActorAnimationComponent::CheckCanUpdateSpeed() const {
  return showsEither(*m_PlayerAnimationContext, "run_in", "run");
}

void ActorAnimationComponent::UpdateSpeed(const Ptr<Object>& card, const Ptr<Object>&) {
  const SceneActor* actor = GetOwner();
  if (!actor || !actor->Equals(as<CardActor>(card).get()) || !actor->m_isHero() || !actor->attributeComponent) return;
  const VInt speed = actor->attributeComponent->m_moveData.m_aniSpeed();
  if (actor->StateType == ActorStateType::Move) m_PlayerAnimationContext->UpdateSpeed(speed.scalar());
  m_rootMotion.m_animationSpeed = speed;
}

// ---- What plays

bool ActorAnimationComponent::IsMountOnIdleAni() const {
  return showsEither(*m_mountAnimationContext, "idle", "idle_in");
}
bool ActorAnimationComponent::IsMountOnRunAni() const { return showsEither(*m_mountAnimationContext, "run", "run_in"); }
bool ActorAnimationComponent::IsPlayerOnMountRunAni() const {
  return showsEither(*m_PlayerAnimationContext, "horse_run", "horse_run_in");
}
bool ActorAnimationComponent::IsPlayerOnMountIdleAni() const {
  return showsEither(*m_PlayerAnimationContext, "horse_idle", "horse_idle_in");
}

bool ActorAnimationComponent::IsInRunAni(EMoveType moveType) const {
  if (m_isOnMount) return m_mountAnimationContext->IsPlaying("run");
  if (CacheLuaVariable::Shared().m_isInCity)
    return showsEither(*m_PlayerAnimationContext, "stand_run_start", "stand_run");
  if (moveType == EMoveType::Run || moveType == EMoveType::FullSpeedRun) return CheckCanUpdateSpeed();
  const size_t gait = static_cast<size_t>(moveType) - static_cast<size_t>(EMoveType::WalkForward);
  return gait >= std::size(kGaitStates) || m_PlayerAnimationContext->IsPlaying(kGaitStates[gait]);
}

bool ActorAnimationComponent::IsInDownGroundAni() const {
  if (!GoesByRootMotion()) return m_PlayerAnimationContext->IsInDownGroundAni();
  return (m_rootMotion.m_curAnimationMoveClip || !m_rootMotion.m_animationMoveInfo) &&
         AnimationContext::IsDownGroundState(m_rootMotion.m_curStateHash);
}

bool ActorAnimationComponent::NeedUpdateBakeMotionDeltaPosition() {
  return GetOwner() && GetOwner()->StateType == ActorStateType::Skill && m_PlayerAnimationContext->IsBakedAnim();
}

bool ActorAnimationComponent::HasState(int32_t nameHash) const {
  return m_rootMotion.m_animationMoveInfo && m_rootMotion.m_animationMoveInfo->m_states.contains(nameHash);
}

bool ActorAnimationComponent::IsPlaying(int32_t nameHash) const {
  return m_rootMotion.m_curAnimationMoveClip && m_rootMotion.m_curAnimationMoveClip->m_nameHash == nameHash;
}

bool ActorAnimationComponent::GoesByRootMotion() const { return m_rootMotion.m_animationMoveInfo || LockStep::IsOn(); }

VInt ActorAnimationComponent::GetNormalizedTime() const {
  return GoesByRootMotion() ? m_rootMotion.m_normalizedTimeLogic : m_PlayerAnimationContext->GetNormalizedTimeLogic();
}

// ---- For the display

void ActorAnimationComponent::ResetAnimationMode() {
  if (m_transCacher) SetAnimationMode(m_transCacher->animMode);
}

void ActorAnimationComponent::SetAnimationMode(AnimationDriveMode mode) {
  if (!m_transCacher || !m_transCacher->IsBoneBaked()) return ShowAnimator(true);
  const auto& debug = ActorTransformCacher::Shared();
  if (debug.EnableDebugAnimMode) mode = debug.ForceAnimMode;
  m_PlayerAnimationContext->ToggleAnimPlayerMode(mode);
  m_transCacher->ToggleMeshRenderer(mode, debug.EnableDebugAnimMode);
}

void ActorAnimationComponent::ShowAnimator(bool isShow) {
  if (m_animator()) m_animator()->setEnabled(isShow);
}

void ActorAnimationComponent::SetAnimatorEnable(bool isEnable, int type) {
  if (static_cast<MonsterTypeEnum>(type) != MonsterTypeEnum::RewardBox) ShowAnimator(isEnable && !BakedAnimPlayer());
}

void ActorAnimationComponent::AnimatorEnableOnForceHideStateChange(bool enable) {
  if (!m_animator()) return;
  if (const auto& model = m_OwnerActor->m_ActorInstance) model->EnableAnimator(enable);
  const auto twin = m_OwnerActor->GetLowQualityInstanceObject();
  if (twin && m_OwnerActor->CheckEnableLowModelShadow() && m_OwnerActor->IsNormalModel()) twin->EnableAnimator(enable);
  if (const auto& mount = m_mountAnimationContext->TAnimator()) mount->setEnabled(enable);
  if (!enable) return;
  for (const auto& context : {m_PlayerAnimationContext, m_mountAnimationContext}) {
    if (!context->IsPlaying(context->m_currentStateName)) context->ResumeBeforeAnimation(true);
  }
}

void ActorAnimationComponent::UseBakedJoint(std::string_view jointName, bool bUse) {
  if (BakedAnimPlayer()) BakedAnimPlayer()->useJoint(jointName, bUse);
}

void ActorAnimationComponent::InitMountAnimator(const Ptr<Animator>& animator) {
  m_mountAnimationContext->SetAnimator(animator, nullptr, /*isPlayer=*/false, /*isReplayAnimation=*/true, "");
}

}  // namespace brelm
