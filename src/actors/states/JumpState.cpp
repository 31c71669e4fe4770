#include "actors/states/JumpState.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/states/StateEvents.h"
#include "core/events/EventSys.h"

namespace brelm {
namespace {

constexpr std::string_view ANIM_NAME_JUMP_START = "jump_start", ANIM_NAME_JUMP_END = "jump_end";
/// Where in those two the feet leave the ground, and the actor is upright again.
constexpr float kTakeOff = 0.56f, kUpright = 0.5f;
/// Seconds after which they leave it whatever is shown: something else may have animated the actor.
constexpr float kLongestTakeOff = 1;
constexpr float kFadeIntoJump = 0.1f, kFadeOutOfJump = 0.5f;
constexpr float kFollowersAfterJump = 5;

}  // namespace

void JumpState::EnterState(BaseState*, const IStateEvent& evt) {
  const auto& jump = dynamic_cast<const JumpEvent&>(evt);
  m_isStateEnd = false;
  m_endPos = jump.m_jumpEndPos;
  m_jumpID = jump.m_jumpID;
  m_speed = jump.m_speed;
  m_takeOffTime = 0;
  Dismount();
  m_Owner()->moveComponent->LookAt(VInt3(m_endPos), ActorTuning::Shared().jumpTurnSpeed);
  HideShadow();
  CrossFade(ANIM_NAME_JUMP_START, kFadeIntoJump);
  m_jumpState = EJumpState::Start;
  EventSys::AddEventNow(EEventType::StartJump);
}

void JumpState::Update(float deltaTime) {
  if (m_jumpState > EJumpState::Start) m_jumpCurve.Update(deltaTime);
  if (m_jumpState == EJumpState::Start &&
      ((m_takeOffTime += deltaTime) >= kLongestTakeOff || HasPlayed(ANIM_NAME_JUMP_START, kTakeOff))) {
    m_Owner()->OnActorEnableCorrectHeight(false);
    m_jumpCurve.Init(m_Owner(), m_endPos, m_speed);
    m_jumpState = EJumpState::Fly;
  } else if (m_jumpState == EJumpState::Fly && m_jumpCurve.m_isLanding) {
    Play(ANIM_NAME_JUMP_END);
    m_jumpState = EJumpState::Land;
  } else if (m_jumpState == EJumpState::Land &&
             (HasPlayed(ANIM_NAME_JUMP_END, kUpright) || !IsShowing(ANIM_NAME_JUMP_END))) {
    // One long frame may have taken the animator past the landing, and nothing else would end the jump.
    CrossFade("idle", kFadeOutOfJump);
    m_jumpState = EJumpState::End;
  } else if (m_jumpState == EJumpState::End && m_jumpCurve.m_jumpEnd) {
    Finish();
  }
}

void JumpState::Finish() {
  TouchGround();
  PlaceFollowers(kFollowersAfterJump);
  m_isStateEnd = true;
  if (m_Owner()->m_isMyCard) EventSys::AddEventNow(EEventType::JumpOver, box(m_jumpID));
}

void JumpState::TouchGround() {
  m_Owner()->OnActorEnableCorrectHeight(true);
  ShowShadow();
}

void JumpState::LeaveState(BaseState*) {
  if (!m_isStateEnd) TouchGround();
  // He may have landed before he had turned to his landing point.
  m_Owner()->moveComponent->RotationComponent->SetIsRotating(false);
  m_jumpCurve.Release();
  m_jumpState = EJumpState::None;
}

}  // namespace brelm
