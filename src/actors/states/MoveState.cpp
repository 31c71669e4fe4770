#include "actors/states/MoveState.h"

#include <array>

#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/CollapseState.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/BaseStateMachine.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "map/paths/AStarPath.h"
#include "math/IntMath.h"
#include "math/geometry/MathUtil.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "schema/tables/mounts.h"
#include "schema/tables/weapons.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableHelper.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

constexpr std::array COLLAPSE_ANIMS{"runway1", "runway2"};

/// The `state` of a weapon's step sounds.
int stepSoundOf(EMoveType type) {
  constexpr int kRunning = 1, kWalking = 2, kSprinting = 3;
  if (type == EMoveType::Run || type == EMoveType::FullSpeedRun) return kRunning;
  return type == EMoveType::Sprint ? kSprinting : kWalking;
}

void sendStopAction() {
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData::Stop());
}

}  // namespace

MoveState* MoveState::Of(const SceneActor* actor) {
  ActorState* state = actor ? actor->ActiveState() : nullptr;
  return state && state->GetStateType() == ActorStateType::Move ? static_cast<MoveState*>(state) : nullptr;
}

bool MoveState::IsLockStepDriven() const { return LockStepRoles::IsSteeredByPlayer(*m_Owner()); }

VInt3 MoveState::EndPos() const { return m_isMultiNav && !m_multiPosList.empty() ? m_multiPosList.back() : m_desPos; }

// ---- Guards

void MoveState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(
      Type::Idle | Type::Move | Type::Skill | Type::Damage | Type::Collapse | Type::Block,
      [this](BaseState* preState, const IStateEvent& evt) { return RefusalOf(*preState, evt) == Refusal::None; });
  StateLeaveTransit(Type::Skill, [this](BaseState*, const IStateEvent& evt) { return IsOwnerFreeToCast(evt); });
}

MoveState::Refusal MoveState::RefusalOf(const BaseState& preState, const IStateEvent& evt) const {
  const SceneActor* owner = m_Owner();
  // The guard comes down with the server's frame.
  if (preState.GetStateType() == ActorStateType::Block)
    return LockStep::IsOn() && !owner->UsingAI1() ? Refusal::BehindGuard : Refusal::None;
  if (owner->GetSceneActorType() == ActorType::Player && owner->IsInSight() && owner->mountComponent &&
      owner->mountComponent->bLoadingMountModel())
    return Refusal::Silent;
  if (!CacheLuaVariable::Shared().m_isStateSync) {
    const ActorAttributeComponent& attributes = *owner->attributeComponent;
    if ((LockStep::IsOn() && !LockStepNetMsgLogic::CheckCanPreMove()) || attributes.IsInCombineSkill ||
        IsOwnerOutOfHealth())
      return Refusal::Silent;
    if (owner->isBuffState()) return Refusal::Controlled;
    if (attributes.m_isAntiSkill()) return Refusal::Silent;
  }
  const auto* nav = dynamic_cast<const NavEvent*>(&evt);
  VInt remaining;
  const bool hasFurtherPoints = nav && nav->m_IsMutiPos && nav->m_desPosList.count() > 1;
  return nav && !hasFurtherPoints && IsThere(*nav, remaining) ? Refusal::AlreadyThere : Refusal::None;
}

bool MoveState::IsThere(const NavEvent& nav, VInt& remaining) const {
  return m_moveComponent && m_moveComponent->IsReachedDestination(nav.GetCurDesPos(), nav.m_stopDis, remaining);
}

void MoveState::OnRefused(BaseState* preState, const IStateEvent& evt) {
  switch (RefusalOf(*preState, evt)) {
    case Refusal::None:
    case Refusal::Silent:
      return;
    case Refusal::Controlled:
      m_IsMoving = m_KeepMoving = false;
      return m_Owner()->attributeComponent->m_moveData.SetMoveType(EMoveType::None, false);
    case Refusal::AlreadyThere:
      return StopNav(true);
    case Refusal::BehindGuard:
      // Only its own player may ask for it to come down.
      if (LockStepRoles::IsHeroHere(m_Owner()))
        LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Block,
                                              LockStepBlockData(Vector3::zero, false));
  }
}

void MoveState::OnAccepted(BaseState*, const IStateEvent& evt) {
  const auto* nav = dynamic_cast<const NavEvent*>(&evt);
  VInt remaining;
  if (!nav || !m_moveComponent || IsThere(*nav, remaining)) return;
  m_Owner()->attributeComponent->SetIsNav(true);
  if (LockStepRoles::IsHeroHere(m_Owner()) && remaining > ConstantsData::NAV_SHOWTARGETNAME_DISTANCE())
    EventSys::AddEventNow(EEventType::XunLuState, box(true));
}

// ---- Entering and leaving

void MoveState::Init() {
  m_moveComponent = m_Owner()->moveComponent.raw();
  m_moveType = EMoveType::None;
  m_stopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;
  m_InNavigation = false;
  m_navType = SceneNavType::None;
  Reset();
}

void MoveState::Reset() {
  m_IsMoving = m_KeepMoving = m_isMultiNav = false;
  m_multiPosList.clear();
  m_curMultiPosIndex = 0;
  m_MoveDir = m_desPos = VInt3::zero;
  m_speedAdd = VInt::zero;
}

void MoveState::EnterState(BaseState* preState, const IStateEvent& evt) {
  SceneActor* owner = m_Owner();
  m_IsMoving = true;
  if (const auto* nav = dynamic_cast<const NavEvent*>(&evt)) TakeNavigation(*nav);
  if (const auto* move = dynamic_cast<const MoveEvent*>(&evt)) TakeMove(*move);
  m_MoveDir = m_MoveDir.normalized();

  const ActorMoveComponentData& moveData = owner->attributeComponent->m_moveData;
  const EMoveType lastType = moveData.m_moveType();
  TakePace();
  if (owner->m_ActorController) owner->m_ActorController->m_MoveDir = m_MoveDir;

  const bool isFresh = preState != this;
  if (m_MoveDir != VInt3::zero) {
    if (isFresh && LockStep::IsOn() && owner->GetSceneActorType() != ActorType::Player) {
      CheckLogicDirAndMoveSpeed();
    } else if (isFresh) {
      CheckViewDirAndMoveSpeed();
    }
    if (OwnerAnimation() && (isFresh || moveData.m_moveType() != lastType || !IsInRunAni(lastType))) {
      PlayMoveAnim();
      PlayStepAudio();
    }
  }
  if (isFresh && LockStepRoles::IsHeroHere(owner)) EventSys::AddEventNow(EEventType::MoveStateInOrOut, box(true));
}

void MoveState::TakePace() {
  ActorMoveComponentData& moveData = m_Owner()->attributeComponent->m_moveData;
  moveData.SetMoveType(m_moveType, m_InNavigation);
  // On the factor of the move type, so that it does not pile up. Lockstep battles know no bonus.
  if (m_InNavigation && !LockStep::IsOn())
    moveData.SetSpeedAdd(moveData.m_currentSpeedAdd() * (VInt::One + m_speedAdd));
}

void MoveState::GoOnOnFoot() {
  TakePace();
  PlayMoveAnim();
}

void MoveState::TakeNavigation(const NavEvent& nav) {
  m_InNavigation = true;
  m_desPos = nav.GetCurDesPos();
  m_stopDis = nav.m_stopDis;
  m_moveType = nav.m_moveType;
  m_navType = nav.m_navType;
  m_speedAdd = nav.m_speedAdd;
  m_MoveDir = m_Owner()->GetLogicForward();
  m_isMultiNav = nav.m_IsMutiPos;
  // What is left of an earlier path would keep a plain navigation from ever arriving.
  m_multiPosList.clear();
  m_curMultiPosIndex = 0;
  if (!m_isMultiNav) return;
  m_multiPosList = nav.m_desPosList;
  m_curMultiPosIndex = nav.m_curdesPosIndex;
}

void MoveState::TakeMove(const MoveEvent& move) {
  m_MoveDir = {move.m_MoveDir.x, VInt::zero, move.m_MoveDir.z};
  m_KeepMoving = move.m_keepMoving;
  m_moveType = move.m_moveType;
  m_desPos = move.m_MovePos;
  m_stopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;
  if (m_InNavigation) StopNav(false);
}

void MoveState::LeaveState(BaseState* nextState) {
  if (m_InNavigation) StopNav(false);
  Reset();
  const bool castsWhileRiding = IsOwnerOnMount() && nextState && nextState->GetStateType() == ActorStateType::Skill;
  if (!castsWhileRiding) m_Owner()->attributeComponent->m_moveData.SetMoveType(EMoveType::None, false);
  if (LockStepRoles::IsHeroHere(m_Owner())) EventSys::AddEventNow(EEventType::MoveStateInOrOut, box(false));
}

bool MoveState::IsStateEnded(VInt) { return IsOwnerOutOfHealth() || (m_isStateEnd = !m_IsMoving); }

// ---- A move in a direction

void MoveState::UpdateLogic(VInt deltaTime) {
  if (m_InNavigation) return UpdateNavgation(deltaTime);
  if (!IsLockStepDriven() && !UpdateMove(deltaTime)) Reset();
}

void MoveState::Update(float deltaTime) {
  if (m_InNavigation || m_MoveDir == VInt3::zero) return;
  CheckViewDirAndMoveSpeed();
  if (!IsLockStepDriven()) return;
  const bool isHero = LockStepRoles::IsHeroHere(m_Owner());
  // He would run through a battle that stands still. He goes on when the stick is still held after that.
  if (isHero && !LockStepNetMsgLogic::CheckCanPreMove()) return m_Owner()->TryChangeState(IdleEvent::Default());
  if (UpdateMove(VInt(deltaTime))) return;
  if (!isHero) return Reset();
  sendStopAction();
  m_IsMoving = false;
}

bool MoveState::UpdateMove(VInt deltaTime) {
  if (CheckNeedStop()) return false;
  const VInt3 dir = CheckLogicDirAndMoveSpeed();
  AddViewAndLogicDeltaPosition(dir, m_Owner()->attributeComponent->GetCurrentMoveSpeed() * deltaTime);
  return m_KeepMoving;
}

bool MoveState::CheckNeedStop() const {
  if (m_MoveDir == VInt3::zero) return true;
  return m_desPos != VInt3::zero &&
         MathUtil::Get2DDistance(m_desPos, m_moveComponent->GetLogicPosition(), MathUtil::AxleType::y) < m_stopDis;
}

void MoveState::AddViewAndLogicDeltaPosition(const VInt3& dir, VInt distance) {
  const VInt3 delta = dir * distance;
  m_moveComponent->AddDeltaPosition(delta.vec3());
  if (!IsLockStepDriven()) m_moveComponent->AddDeltaLogicPosition(delta);
}

VInt3 MoveState::CheckLogicDirAndMoveSpeed() {
  ActorRotationComponent& facing = *m_moveComponent->RotationComponent;
  if (IsLockStepDriven()) return VInt3(facing.GetViewForword());
  facing.DisableLerpRotation();
  switch (m_Owner()->attributeComponent->m_moveData.m_moveType()) {
    case EMoveType::None:
      return VInt3::zero;
    case EMoveType::WalkBackward:
      return -facing.GetLogicForword();
    case EMoveType::WalkLeft:
      return -facing.GetLogicRight();
    case EMoveType::WalkRight:
      return facing.GetLogicRight();
    case EMoveType::WalkForward:
    case EMoveType::Walk:
    case EMoveType::Fly:
      return facing.GetLogicForword();
    default:
      facing.SetLockStepForward(m_MoveDir);
      facing.SetForword(m_MoveDir.vec3());
      return facing.GetLogicForword();
  }
}

void MoveState::CheckViewDirAndMoveSpeed() {
  const SceneActor* owner = m_Owner();
  ActorRotationComponent& facing = *m_moveComponent->RotationComponent;
  facing.DisableLerpRotation();
  const EMoveType type = owner->attributeComponent->m_moveData.m_moveType();
  const bool gallops = type == EMoveType::FullSpeedRun;
  if (!gallops && type != EMoveType::Run && type != EMoveType::Sprint && type != EMoveType::Collapse) return;
  const Rotation ahead = Rotation::look(m_MoveDir.vec3());
  if (const auto horse =
          gallops && IsOwnerOnMount() && owner->mountComponent ? owner->mountComponent->GetHorse() : nullptr) {
    facing.LerpRotation(ahead, static_cast<float>(horse->turnSpeed));
  } else {
    facing.SetRotation(ahead);
  }
}

bool MoveState::_HuiXingPreMove(const VInt3& delta) {
  const VInt3 here = m_Owner()->GetLogicPosition();
  if (m_Owner()->m_isHero() || AStarPath::Instance()->CheckPass(here.vec3(), (here + delta).vec3())) return true;
  return m_KeepMoving = false;
}

// ---- A navigation

void MoveState::UpdateNavgation(VInt deltaTime) {
  VInt step = m_Owner()->attributeComponent->GetCurrentMoveSpeed() * deltaTime;
  const VInt3 here = m_moveComponent->GetLogicPosition();
  const bool isLastLeg = m_curMultiPosIndex >= m_multiPosList.count() - 1;
  if (VInt remaining; isLastLeg && m_moveComponent->IsReachedDestination(m_desPos, m_stopDis, remaining)) {
    // Before the news: who hears it may send the actor on.
    m_IsMoving = false;
    m_MoveDir = m_Owner()->GetLogicForward();
    if (IsLockStepDriven() && LockStepRoles::IsHeroHere(m_Owner())) sendStopAction();
    return StopNav(true);
  }
  MarkNavigating();
  if (!isLastLeg && VInt::Abs(here.x - m_desPos.x) + VInt::Abs(here.z - m_desPos.z) < VInt::Num0_1) OnNavReachCorners();

  const VInt3 way{m_desPos.x - here.x, VInt::zero, m_desPos.z - here.z};
  const VInt length = VInt::Raw(IntMath::Sqrt(way.sqrMagnitudeL()));
  if (step.i * step.i >= way.sqrMagnitudeL()) step = length;
  const VInt3 dir = length == VInt::zero ? VInt3::forward : way / length;
  UpdateMoveDir(dir);
  AddViewAndLogicDeltaPosition(dir, step);
}

void MoveState::MarkNavigating() {
  if (m_Owner()->attributeComponent->IsNav()) return;
  m_Owner()->attributeComponent->SetIsNav(true);
  if (LockStepRoles::IsHeroHere(m_Owner())) EventSys::AddEventNow(EEventType::XunLuState, box(true));
}

void MoveState::OnNavReachCorners() {
  if (++m_curMultiPosIndex < m_multiPosList.count()) m_desPos = m_multiPosList[m_curMultiPosIndex];
}

void MoveState::UpdateMoveDir(const VInt3& dir) {
  ActorRotationComponent& facing = *m_moveComponent->RotationComponent;
  facing.DisableLerpRotation();
  facing.SetRotation(Rotation::look(dir.vec3()));
  if (!LockStep::IsOn() || m_Owner()->UsingAI1()) facing.SetLockStepForward(dir);
}

void MoveState::StopNav(bool isSuccess) {
  SceneActor* owner = m_Owner();
  m_InNavigation = false;
  owner->attributeComponent->SetIsNav(false);
  const SceneNavType type = std::exchange(m_navType, SceneNavType::None);
  if (LockStepRoles::IsHeroHere(owner))
    EventSys::AddEventNow(EEventType::UI_Msg_ShowNavTargetUI, box(false), box(static_cast<int>(type)));
  if (BaseState* rout = m_StateMachine->GetState(ActorStateType::Collapse)) {
    static_cast<CollapseState*>(rout)->HandleNavEnd(isSuccess, owner);
  }
  EventSys::AddEventNow(EEventType::CGG_CHECK_NAV_SUCCESSFUL, box(isSuccess), owner);
}

// ---- What is seen and heard

bool MoveState::IsInRunAni(EMoveType moveType) const {
  const Ptr<MonsterData>& monster = m_Owner()->GetMonsterData();
  const bool isWorthAsking = LockStepRoles::IsHeroHere(m_Owner()) || !monster ||
                             (monster->m_quality >= Constants::ELITE_MIN_QULITY && moveType == EMoveType::Run);
  return !isWorthAsking || OwnerAnimation()->IsInRunAni(moveType);
}

void MoveState::PlayMoveAnim() {
  const ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  const float speed = attributes.m_moveData.m_aniSpeed().scalar();
  const float walkSpeed = (attributes.m_moveData.m_vigilantSpeedScale * attributes.m_walkAnimSpeed).scalar();
  ActorAnimationComponent& animation = *OwnerAnimation();
  switch (attributes.m_moveData.m_moveType()) {
    case EMoveType::None:
      return;
    case EMoveType::Run:
    case EMoveType::FullSpeedRun:
      return animation.PlayMove(speed);
    case EMoveType::WalkForward:
      return animation.PlayWalkForward(walkSpeed);
    case EMoveType::WalkBackward:
      return animation.PlayWalkBackward(walkSpeed);
    case EMoveType::WalkLeft:
      return animation.PlayWalkLeft(walkSpeed);
    case EMoveType::WalkRight:
      return animation.PlayWalkRight(walkSpeed);
    case EMoveType::Walk:
      return animation.PlayWalk(walkSpeed);
    case EMoveType::Sprint:
      return animation.PlaySprint(speed);
    case EMoveType::Fly:
      return animation.PlayFly(speed);
    case EMoveType::Collapse:
      const int32_t drawn = RandomMgr::Instance()->GetRandom(0, static_cast<int32_t>(COLLAPSE_ANIMS.size()), true);
      animation.PlayAnimator(COLLAPSE_ANIMS.at(static_cast<size_t>(drawn)), speed);
  }
}

void MoveState::PlayStepAudio() {
  const SharedLogic::ForTheView onlyHeard;
  SceneActor* owner = m_Owner();
  const EMoveType type = owner->attributeComponent->m_moveData.m_moveType();
  if (type == EMoveType::None || owner->GetSceneActorType() == ActorType::Player || !owner->m_isInView() ||
      !owner->GetMonsterData() || AudioSys::Instance()->CheckMoveStateVoiceOutLimit()) {
    return;
  }
  const auto weapon = TableHelper::GetResWeapon(owner->GetMonsterData()->m_weaponID);
  if (!weapon) return;
  for (const auto& steps : weapon->intervalMoveVoice) {
    if (steps->state != stepSoundOf(type)) continue;
    return AudioSys::Instance()->AddMoveStateVoice(owner, this, {steps->interval * Constants::VALUE_RATIO}, steps->path,
                                                   ActorTuning::Shared().stepVolume);
  }
}

}  // namespace brelm
