#include "actors/states/ClimbState.h"

#include <algorithm>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/StateEvents.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "map/MapPoint.h"
#include "map/props/climbing/SceneClimbPoint.h"
#include "schema/map/map_file.h"

namespace brelm {
namespace {

/// How a climb up and a climb down differ. Fades and progress are parts of an animation's length.
struct ClimbWay {
  std::string_view name;
  float addHeight, startTurn;
  float startFade, endFade;
  /// From here on the end animation fades to idle.
  float idleFrom, idleFade;
  float followersAhead;
};
constexpr ClimbWay kClimbUp{"up", 0, 0, 0.2f, 0.1f, 0.8f, 0.15f, 5};
constexpr ClimbWay kClimbDown{"down", 0.5f, 180, 0.1f, 0.25f, 0.3f, 0.7f, -5};
const ClimbWay& climbWay(bool isUp) { return isUp ? kClimbUp : kClimbDown; }

constexpr float kClimbStartOver = 0.99f, kClimbEndOver = 0.9f;
/// Seconds for the step over the top.
constexpr float kLastSegmentTime = 0.6f;
constexpr float kHeroBehindClimber = 0.5f;

}  // namespace

std::string ClimbState::AnimationName(std::string_view phase) const {
  return concat("pati_", climbWay(m_climb.m_isUp).name, "_", phase);
}

Vector3 ClimbState::LookDir() const { return vectorOf(m_climb.m_curClimbArea->reqItem()->m_rotation); }

Vector3 ClimbState::Segment() const {
  return m_climb.m_ClimbPoints[m_climb.m_curClimbPointIndex + 1] - m_climb.m_ClimbPoints[m_climb.m_curClimbPointIndex];
}

// ---- Entering and leaving

void ClimbState::EnterState(BaseState* preState, const IStateEvent& evt) {
  if (preState == this && m_climb.m_curClimbArea) m_climb.m_curClimbArea->m_start = false;
  m_climb = {.m_curClimbArea = dynamic_cast<const ClimbEvent&>(evt).m_curClimb,
             .m_speed = ActorTuning::Shared().climbSpeed};
  if (m_climb.m_curClimbArea) TakePath();
  if (m_climb.m_ClimbPoints.count() < 2) {
    m_climb.m_ClimbPoints.clear();
    m_climb.m_climbStop = m_climb.m_climbFinished = true;
    return;
  }
  m_climb.m_curClimbArea->m_start = true;
  StepOn();
}

void ClimbState::TakePath() {
  List<Vector3>& path = m_climb.m_ClimbPoints;
  for (const auto& point : m_climb.m_curClimbArea->reqItem()->m_climbPositions) path.add(vectorOf(point));
  if (path.empty()) return;
  const Vector3 here = m_Owner()->GetPosition();
  m_climb.m_isForward = (path[0] - here).length() < (path.back() - here).length();
  if (!m_climb.m_isForward) std::ranges::reverse(path);
  m_climb.m_isUp = path[0].y < path.back().y;
}

void ClimbState::StepOn() {
  const ClimbWay& way = climbWay(m_climb.m_isUp);
  Dismount();
  HideShadow();
  m_Owner()->moveComponent->PositionComponent->SetPostion(m_climb.m_ClimbPoints[0] + Vector3::up * way.addHeight, true);
  m_Owner()->viewComponent->SetLocalEulerAngles(LookDir() + Vector3::up * way.startTurn);
  if (m_climb.m_isUp) EventSys::AddEvent(EEventType::cameraActorBack);
  CrossFade(AnimationName("start"), way.startFade);
}

bool ClimbState::IsStateEnded(VInt) {
  m_isStateEnd = m_climb.m_climbFinished && m_climb.m_climbStop;
  if (m_isStateEnd && !m_climb.m_ClimbPoints.empty()) SetFollowerPosition();
  return m_isStateEnd;
}

void ClimbState::SetFollowerPosition() {
  if (m_climb.m_curClimbArea->reqItem()->ClimbIgnoreNpc) return;
  const SceneActor* owner = m_Owner();
  for (SceneActor* other :
       GameActorMgr::Actors(GameActorMgr::Instance()->GetFriendsByCampType(owner->attrCompCamp()))) {
    if (m_climb.m_isUp || !other->m_isHero()) continue;
    other->SetPosition(owner->GetPosition() - owner->GetViewForward() * kHeroBehindClimber);
  }
  PlaceFollowers(climbWay(m_climb.m_isUp).followersAhead);
}

void ClimbState::LeaveState(BaseState*) {
  ShowShadow();
  const Ptr<SceneClimbPoint> point = std::exchange(m_climb, {}).m_curClimbArea;
  if (!point) return;
  point->m_start = false;
  point->HandleTriggerExit(nullptr, nullptr);
}

// ---- Climbing

void ClimbState::Update(float deltaTime) {
  if (m_climb.m_ClimbPoints.empty()) return;
  UpdateAnimation();
  // Who hears that the climb is over may have ended the state.
  if (m_climb.m_climbStop || m_climb.m_ClimbPoints.empty()) return;
  const Vector3 next = m_Owner()->GetPosition() + Segment().normalized() * deltaTime * m_climb.m_speed;
  m_Owner()->moveComponent->PositionComponent->SetPostion(next, true);
  if ((next - m_climb.m_ClimbPoints[m_climb.m_curClimbPointIndex]).length() >= Segment().length()) ReachNextPoint();
}

void ClimbState::ReachNextPoint() {
  const int segmentsLeft = m_climb.m_ClimbPoints.count() - 1 - ++m_climb.m_curClimbPointIndex;
  if (segmentsLeft == 1 && m_climb.m_isUp) {
    PlayEnd();
    if (m_climb.m_isForward) m_climb.m_speed = Segment().length() / kLastSegmentTime;
  } else if (segmentsLeft == 0) {
    m_climb.m_climbStop = true;
    ShowShadow();
    if (m_climb.m_isUp) m_climb.m_curClimbArea->m_start = false;
    if (!m_climb.m_isEndState) PlayEnd();
  }
}

void ClimbState::PlayEnd() {
  m_climb.m_isEndState = true;
  Play(AnimationName("end"), climbWay(m_climb.m_isUp).endFade);
}

void ClimbState::UpdateAnimation() {
  const ClimbWay& way = climbWay(m_climb.m_isUp);
  if (!m_climb.m_isEndState) {
    if (!HasPlayed(AnimationName("start"), kClimbStartOver)) return;
    Play(AnimationName("loop"));
    if (m_climb.m_isUp) return;
    m_Owner()->viewComponent->SetLocalEulerAngles(LookDir());
    TimerSys::Instance()->AddFrameEvtByLeftFrame([](int) { EventSys::AddEvent(EEventType::cameraActorBack); }, 1);
  } else if (HasPlayed(AnimationName("end"), way.idleFrom)) {
    const bool isOver = HasPlayed(AnimationName("end"), kClimbEndOver);
    if (!std::exchange(m_climb.m_isClimbAnimEnd, true)) CrossFade("idle", way.idleFade);
    if (isOver) Finish();
  } else if (IsShowing("idle")) {
    Finish();
  }
}

void ClimbState::Finish() {
  if (std::exchange(m_climb.m_climbFinished, true)) return;
  m_climb.m_curClimbArea->m_start = false;
  if (m_Owner()->m_isMyCard) EventSys::AddEventNow(EEventType::ClimeOver, box(m_climb.m_curClimbArea->reqItem()->m_id));
}

}  // namespace brelm
