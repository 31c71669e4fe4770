#include "battle/triggers/kinds/staging/MonsterPlayAnimTrigger.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimatorMoveControllers.h"
#include "battle/Fight.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "view/camera/shots/MoveCameraEvent.h"

namespace brelm {

namespace {

void playOn(SceneActor* actor, const std::string& state, const AnimationPlay& how = {}) {
  if (actor && actor->viewComponent) actor->viewComponent->m_animationComponent->PlayAnimator(state, 1, how);
}

void showFightInterface(bool isShown) {
  Staging::EnableInput(isShown);
  EventSys::AddEventNow(EEventType::UI_Msg_ChibiResetUI, box(isShown));
  Staging::HidePlayUI(!isShown);
  EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(isShown));
}

}  // namespace

MonsterJumpCurve::MonsterJumpCurve(SceneActor* actor, const Vector3& from, const Vector3& to, float seconds,
                                   std::vector<std::string> animations)
    : m_vecForward((to - from).normalized()),
      m_VecActorPos(to),
      m_fAnimTimes(seconds),
      m_fVerticalSpeed(Constants::gravity * seconds * 0.5f),
      m_fHorizonSpeed(Vector3(to.x - from.x, 0, to.z - from.z).length() / seconds),
      m_fAnimBeginTime(Fight::Time()),
      m_landing(animations[2]) {
  if (!actor || !actor->behaviorComponent) return;
  m_actor = actor;
  actor->HandleAIEvent(false);
  Fight::EnableAI(false);
  actor->moveComponent->m_isMonsterJump = true;
  // The picture tells the end of the take-off, another time on each client. The logic's clock, by which a body goes,
  // must not begin anew with it.
  playOn(actor, animations[0], {.callback = weakly(actor, [actor, flight = animations[1]] {
                                  if (!actor->viewComponent) return;
                                  ActorAnimationComponent& animation = *actor->viewComponent->m_animationComponent;
                                  animation.m_AnimationContext()->PlayAnimator(flight);
                                  animation.PlayWeaponAnimtion(flight, 1, true);
                                })});
}

void MonsterJumpCurve::Update(float deltaTime) {
  if (!m_actor) return;
  if ((Fight::Time() - m_fAnimBeginTime).scalar() >= m_fAnimTimes || m_fAnimTotleDis >= m_fAnimTimes * m_fHorizonSpeed)
    return Land();
  m_fAnimTotleDis += m_fHorizonSpeed * deltaTime;
  const Vector3 step = (Vector3::up * m_fVerticalSpeed + m_vecForward * m_fHorizonSpeed) * deltaTime;
  m_actor->SetLogicPosition(m_actor->GetLogicPosition() + VInt3(step), true);
  m_fVerticalSpeed -= Constants::gravity * deltaTime;
}

void MonsterJumpCurve::Land() {
  // Unless a boss is making his entrance.
  Fight::EnableAI(!SceneActorShowCtrlSys::Instance()->GetIsBossComingState());
  SceneActor* actor = std::exchange(m_actor, nullptr);
  if (!actor) return;
  actor->SetLogicPosition(VInt3(m_VecActorPos), true);
  playOn(actor, m_landing);
  if (actor->viewComponent) actor->viewComponent->m_animationComponent->PlayIdle();
  actor->HandleAIEvent(true);
  actor->moveComponent->m_isMonsterJump = false;
}

bool MonsterPlayAnimTrigger::Prepare() {
  const auto animations = splitText(Text(0), ",");
  m_playAnim = animations.empty() ? "" : animations[0];
  return !IsJump() ||
         (Number(0) > 0 && animations.size() >= 3 && Fight::ParseVector(Text(1)) && Fight::ParseVector(Text(2)));
}

bool MonsterPlayAnimTrigger::Execute() {
  const List<int> serialIDs = Fight::Actors().GetSerialList(Number(1));
  if (serialIDs.empty()) return false;
  IsJump() ? BeginJump(serialIDs) : PlayInPlace(serialIDs);
  return true;
}

void MonsterPlayAnimTrigger::PlayInPlace(const List<int>& serialIDs) {
  m_playsSince = Fight::Time();
  for (int i = 0; i < serialIDs.count(); ++i) {
    SceneActor* monster = Fight::ActorByID(serialIDs[i]);
    // A shared battle goes on alike where the model is still being loaded.
    if (!monster || !(Fight::IsLockStep() || monster->gameObject())) {
      Log::error(concat("MonsterPlayAnimTrigger ", m_config->ID, ": monster ", Number(1), ", number ", i + 1,
                        " of its kind, is not shown"));
      continue;
    }
    monster->RemoveMonoActorController();
    const SharedLogic::ForTheView onlySeen;
    if (m_playAnim.find("chibi") != std::string::npos && monster->gameObject())
      BrelmTools::GetOrAddComponent<MonoChiBiAnimMoveController>(monster->gameObject())->AttachActor(monster);
    playOn(monster, m_playAnim);
    m_playAnimActors.add(monster);
  }
}

void MonsterPlayAnimTrigger::BeginJump(const List<int>& serialIDs) {
  if (Flag(3)) {
    Staging::HangCameraRigUnder(Fight::ActorByID(serialIDs[0]));
    EventSys::AddEventNow(EEventType::MoveCamera, box(std::string("chibi_tiaoyue_camera")),
                          make<MoveCameraEvent::CameraMoveParams>(false, true, true, false));
    showFightInterface(false);
  }
  Owner().After(Number(2) * 0.01f, weakly(this, [this, serialIDs] {
                  for (const int id : serialIDs)
                    m_JumpCurve.emplace_back(Fight::ActorByID(id), *Fight::ParseVector(Text(1)),
                                             *Fight::ParseVector(Text(2)), float(Number(0)), splitText(Text(0), ","));
                }));
}

void MonsterPlayAnimTrigger::Update(VInt deltaTime) {
  if (IsJump()) return UpdateJumps(deltaTime);
  const auto isDone = [this](const SceneActor* monster) {
    constexpr VInt kNearlyOver = VInt::PointNine;
    if (!monster || !monster->viewComponent) return true;
    const ActorAnimationComponent& animation = *monster->viewComponent->m_animationComponent;
    // Not every client of a shared battle has the model.
    if (Fight::IsLockStep())
      return Fight::Time() - m_playsSince > animation.m_rootMotion.LengthOf(m_playAnim) * kNearlyOver;
    AnimationContext& playing = *animation.m_AnimationContext();
    return playing.m_currentStateName != m_playAnim || playing.GetNormalizedTimeLogic() > kNearlyOver;
  };
  if (std::ranges::any_of(m_playAnimActors, isDone)) EndExecute();
}

void MonsterPlayAnimTrigger::UpdateJumps(VInt deltaTime) {
  for (MonsterJumpCurve& curve : m_JumpCurve) curve.Update(deltaTime.scalar());
  const auto over = std::ranges::find_if(m_JumpCurve, &MonsterJumpCurve::isAnimCurveEnd);
  if (over == m_JumpCurve.end()) return;
  // Also for one that has died in the air, and never lands.
  over->Land();
  m_JumpCurve.erase(over);
  if (!Flag(3)) return;
  Owner().After(1, [] {
    Staging::HangCameraRigUnder(Staging::Viewer());
    EventSys::AddEventNow(EEventType::CameraReset);
    showFightInterface(true);
  });
}

/// Clips no longer carry its model. This one may have carried it away from where it is fought.
void MonsterPlayAnimTrigger::LeaveToLogic(SceneActor& monster) {
  destroy(monster.gameObject()->component<MonoChiBiAnimMoveController>());
  monster.AddMonoActorController();
  if (!Fight::IsLockStep()) monster.moveComponent->SyncViewPositionAndRotation();
}

void MonsterPlayAnimTrigger::EndExecute() {
  for (MonsterJumpCurve& curve : std::exchange(m_JumpCurve, {})) curve.Land();
  for (SceneActor* monster : std::exchange(m_playAnimActors, {})) {
    if (monster && monster->gameObject()) LeaveToLogic(*monster);
  }
  if (!IsJump() && !IsVisitOver() && Owner().IsUsing())
    EventSys::AddEvent(EEventType::SceneTrigger_MonsterPlayAnim_Finish, box(m_playAnim), box(Number(1)));
  BaseSceneTrigger::EndExecute();
}

}  // namespace brelm
