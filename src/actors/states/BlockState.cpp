#include "actors/states/BlockState.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillEvent.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "math/geometry/Vector3Util.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

constexpr VInt kSameDirection = VInt::Raw(1500);
constexpr VInt kPauseBetweenBlocks = VInt::Raw(2000);
/// The actor is pushed back for the first third of a stagger.
constexpr int kStaggerPerPush = 3;
constexpr int kBlockedHitSound = 1005;
constexpr float kFadeFromSkill = 0.1f;
/// The one skill that can be cast in a stagger.
constexpr std::string_view kCounterKey = "D";

}  // namespace

// ---- Guards

void BlockState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(Type::Block,
                    [this](BaseState*, const IStateEvent& evt) { return CanEnterBlockStateFromBlock(evt); });
  StateEnterTransit(Type::Idle | Type::Move,
                    [this](BaseState*, const IStateEvent& evt) { return CanEnterBlockStateFromIdleOrMove(evt); });
  StateEnterTransit(Type::Dead, &Never);
  StateLeaveTransit(Type::Idle | Type::Move, [this](BaseState*, const IStateEvent&) { return CanLeaveBlockState(); });
  StateLeaveTransit(Type::Skill, [this](BaseState*, const IStateEvent& evt) { return CanCastSkill(evt); });
}

bool BlockState::CanBlock() const { return !m_Owner()->attributeComponent->IsRecoveringBlock(); }

bool BlockState::CanEnterBlockStateFromBlock(const IStateEvent& evt) const {
  const auto* block = dynamic_cast<const BlockEvent*>(&evt);
  if (LockStep::IsOn() && !LockStepNetMsgLogic::CheckCanPreMove()) return false;
  if (!block || !CanBlock() || m_Owner()->isBuffState()) return false;
  return block->m_hardTime > VInt::zero || block->m_castBlock != m_castBlock ||
         !Vector3Util::EqualsLa(m_moveDir, block->m_moveDir, kSameDirection);
}

bool BlockState::CanEnterBlockStateFromIdleOrMove(const IStateEvent& evt) const {
  const auto* block = dynamic_cast<const BlockEvent*>(&evt);
  return block && block->m_castBlock && CanBlock() && !m_Owner()->isBuffState();
}

bool BlockState::CanLeaveBlockState() const {
  // Between the server's frames only this client asks, and a player's guard comes down on all of them at once.
  if (!LockStep::IsInLogicTick() && LockStepRoles::IsSteeredByPlayer(*m_Owner())) return false;
  return m_blockState != EBlockState::Hard || m_Owner()->GetCreatureData()->m_blockValue() <= VInt::zero;
}

bool BlockState::CanCastSkill(const IStateEvent& evt) const {
  if (m_blockState != EBlockState::Hard) return true;
  const auto* cast = dynamic_cast<const SkillEvent*>(&evt);
  return cast && cast->m_Combo() && cast->m_Combo()->m_triggerKey == kCounterKey;
}

// ---- Entering and leaving

void BlockState::Init() { Reset(); }

void BlockState::Reset() {
  m_moveDir = VInt3::zero;
  m_blockState = m_viewBlockState = EBlockState::None;
  m_leftHardStateTime = m_leftHardBackTime = VInt::zero;
  m_leftViewHardBackTime = 0;
  m_isStateEnd = false;
}

void BlockState::EnterState(BaseState* preState, const IStateEvent& evt) {
  const auto& block = dynamic_cast<const BlockEvent&>(evt);
  ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  m_castBlock = block.m_castBlock;
  m_moveDir = block.m_moveDir;
  m_firstTimeEnterBlock = preState != this;
  m_fromSkillState = preState && preState->GetStateType() == ActorStateType::Skill;
  if (block.m_hardTime > VInt::zero) {
    Stagger(block.m_hardTime);
    attributes.SetIsAntiSkill(false);
    attributes.m_canEnterAntiSkil = false;
  } else if (m_firstTimeEnterBlock) {
    attributes.m_canEnterAntiSkil = true;
  }
  if (LockStepRoles::IsHeroHere(m_Owner())) {
    EventSys::AddOnlyEventPerFrame(EEventType::UI_Msg_OnHeroCastBlock, box(true), box(static_cast<int>(m_blockState)));
  }
  CountInReport(FightInfoKey::MilitaryBlockCount, FightInfoKey::MilitaryBlockCDMin);
}

void BlockState::Stagger(VInt hardTime) {
  m_blockState = m_viewBlockState = EBlockState::None;
  m_leftHardStateTime = hardTime;
  m_leftHardBackTime = VInt::Raw(hardTime.i / kStaggerPerPush);
  m_leftViewHardBackTime = m_leftHardBackTime.scalar();
  AudioSys::Instance()->PlayEffect(kBlockedHitSound, m_Owner()->GetPosition(), 1, nullptr, 1,
                                   AudioTemplateTypeEnum::BUFF);
}

bool BlockState::IsStateEnded(VInt) {
  return m_isStateEnd = IsOwnerOnMount() || (!m_castBlock && m_leftHardStateTime <= VInt::zero) || !CanBlock();
}

void BlockState::LeaveState(BaseState*) {
  Reset();
  if (OwnerAnimation()) OwnerAnimation()->PlayWeaponAnimtion("", 1, false);
  if (LockStepRoles::IsHeroHere(m_Owner())) {
    // The pause is the local player's: what others do with their guards does not concern it.
    LockStepManager::Instance()->m_block->m_fNextBlockTime = ActorClock::Now() + kPauseBetweenBlocks;
    EventSys::AddOnlyEventPerFrame(EEventType::UI_Msg_OnHeroCastBlock, box(false), box(0));
  }
  ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  attributes.SetIsAntiSkill(false);
  attributes.m_isInBlockMove = attributes.m_canEnterAntiSkil = false;
}

// ---- Logic

EBlockState BlockState::GetMoveStateByDir(const VInt3& dir) const {
  if (dir == VInt3::zero || m_Owner()->attributeComponent->m_isAntiSkill()) return EBlockState::Stand;
  const VInt3 forward = m_Owner()->GetLogicForward();
  const VInt ahead = VInt3::Dot2D(forward, dir);
  if (VInt::Abs(ahead) > ActorTuning::Shared().MoveStateJudgeVal) {
    return ahead > VInt::zero ? EBlockState::WalkForward : EBlockState::WalkBackward;
  }
  return VInt3::Cross(forward, dir).y > VInt::zero ? EBlockState::WalkRight : EBlockState::WalkLeft;
}

void BlockState::UpdateLogic(VInt deltaTime) {
  ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  if (m_leftHardStateTime > VInt::zero) {
    m_leftHardStateTime -= deltaTime;
    m_blockState = EBlockState::Hard;
    if (m_leftHardBackTime > VInt::zero) {
      AddLogicDeltaPosition(-m_Owner()->GetLogicForward(), attributes.m_blockBeatbackSpeed,
                            VInt::Min(deltaTime, m_leftHardBackTime));
      m_leftHardBackTime -= deltaTime;
    }
  } else {
    m_blockState = GetMoveStateByDir(m_moveDir);
    if (m_blockState != EBlockState::Stand) AddLogicDeltaPosition(m_moveDir, attributes.m_blockRunSpeedAdd, deltaTime);
  }
  attributes.m_isInBlockMove = m_blockState >= EBlockState::WalkForward;
}

void BlockState::AddLogicDeltaPosition(const VInt3& dir, VInt speedFactor, VInt time) {
  const SceneActor* owner = m_Owner();
  ActorAttributeComponent& attributes = *owner->attributeComponent;
  // A player reports where his card is.
  if (owner->GetSceneActorType() == ActorType::Player && !owner->UsingAI1()) return;
  if (attributes.m_actorStateSnapshot.CheckInControll(EActorControllState::C_Frozen) || attributes.m_isAntiSkill())
    return;
  owner->moveComponent->AddDeltaLogicPosition(dir * attributes.GetCurrentMoveSpeed() * speedFactor * time);
}

// ---- The view

void BlockState::Update(float deltaTime) {
  const ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  const EBlockState shown = m_viewBlockState;
  m_viewBlockState = m_blockState == EBlockState::Hard ? m_blockState : GetMoveStateByDir(m_moveDir);
  if (m_viewBlockState >= EBlockState::WalkForward) {
    AddViewDeltaPosition(m_moveDir.vec3(), attributes.m_blockRunSpeedAdd, deltaTime);
  } else if (m_viewBlockState == EBlockState::Hard && m_leftViewHardBackTime > 0) {
    AddViewDeltaPosition(-m_Owner()->GetViewForward(), attributes.m_blockBeatbackSpeed,
                         std::min(deltaTime, m_leftViewHardBackTime));
    m_leftViewHardBackTime -= deltaTime;
  }
  if (m_viewBlockState != shown && OwnerAnimation()) PlayStateAnimation();
}

void BlockState::AddViewDeltaPosition(const Vector3& dir, VInt speedFactor, float time) {
  ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  if (m_Owner()->isBuffState() || attributes.m_isAntiSkill()) return;
  m_Owner()->moveComponent->AddDeltaPosition(dir * attributes.GetCurrentMoveSpeed().scalar() * speedFactor.scalar() *
                                             time);
}

void BlockState::PlayStateAnimation() {
  const ActorAttributeComponent& attributes = *m_Owner()->attributeComponent;
  ActorAnimationComponent& animation = *OwnerAnimation();
  const float speed = attributes.m_moveData.GetMoveAnimSpeedAdd();
  switch (m_viewBlockState) {
    case EBlockState::None:
      return animation.PlayWeaponAnimtion("", 1, true);
    case EBlockState::Stand:
      if (!m_firstTimeEnterBlock || attributes.m_isAntiSkill()) return animation.PlayBlock();
      return animation.PlayPlayerBlock(m_fromSkillState ? kFadeFromSkill : 0);
    case EBlockState::Hard:
      return animation.PlayBlockBeAttack();
    case EBlockState::WalkForward:
      return animation.PlayBlockRunForward(speed);
    case EBlockState::WalkBackward:
      return animation.PlayBlockRunBackward(speed);
    case EBlockState::WalkLeft:
      return animation.PlayBlockRunLeft(speed);
    case EBlockState::WalkRight:
      return animation.PlayBlockRunRight(speed);
  }
}

}  // namespace brelm
