#include "actors/states/UnControlState.h"

#include <algorithm>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorTuning.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "combat/damage/reactions/DamageState.h"
#include "core/time/LockStep.h"

namespace brelm {

// ---- The plays

void BaseUnControlStatePlay::Init(SceneActor* actor, const UnControlEvent& evt) {
  m_actor = actor;
  m_uncontrolType = evt.m_uncontrolType;
  actor->attributeComponent->m_actorStateSnapshot.AddControll(m_uncontrolType, evt.m_effectID);
}

bool BaseUnControlStatePlay::IsEnd() const {
  return m_actor->IsDead() || !m_actor->attributeComponent->m_actorStateSnapshot.CheckInControll(m_uncontrolType);
}

void FrozenStatePlay::Enter() {
  if (m_actor->viewComponent) m_actor->viewComponent->m_animationComponent->PauseAnimation();
  m_actor->attributeComponent->m_moveData.SetMoveType(EMoveType::None, false);
}

void FrozenStatePlay::Leave() {
  if (m_actor->viewComponent) m_actor->viewComponent->m_animationComponent->ResumeAnimation();
}

void DizzinessStatePlay::Init(SceneActor* actor, const UnControlEvent& evt) {
  BaseUnControlStatePlay::Init(actor, evt);
  m_leftMoveTime = VInt::zero;
  const SceneActor* source = evt.m_sourceActor;
  if (!evt.m_isfirstEnter || !source) return;
  if (actor->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Frozen)) return;
  m_leftMoveTime = ActorTuning::Shared().dizzyMoveTime;
  m_moveDir = (actor->GetLogicPosition() - source->GetLogicPosition()).normalized();
}

void DizzinessStatePlay::Enter() {
  if (!m_actor->viewComponent) return;
  ActorAnimationComponent& animation = *m_actor->viewComponent->m_animationComponent;
  if (m_leftMoveTime > VInt::zero) return animation.PlayDizzinessIn();
  const bool isPaused = animation.m_AnimationContext()->AnimSpeed() <= 0;
  animation.PlayDizziness(isPaused ? 0 : 1);
}

void DizzinessStatePlay::Update(VInt deltaTime) {
  if (m_leftMoveTime <= VInt::zero) return;
  const VInt3 delta = m_moveDir * (ActorTuning::Shared().dizzyMoveSpeed * VInt::Min(deltaTime, m_leftMoveTime));
  m_actor->moveComponent->AddDeltaPosition(delta.vec3());
  m_actor->moveComponent->AddDeltaLogicPosition(delta);
  m_leftMoveTime -= deltaTime;
}

// ---- The state

void UnControlState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(Type::All, [this](BaseState*, const IStateEvent& evt) {
    return CanEnterUnControl(dynamic_cast<const UnControlEvent&>(evt));
  });
  StateLeaveTransit(Type::Damage,
                    [this](BaseState*, const IStateEvent&) { return !m_curStatePlayList.contains(&m_frozen); });
  StateLeaveTransit(Type::Idle | Type::Block,
                    [this](BaseState*, const IStateEvent&) { return m_curStatePlayList.empty(); });
  StateLeaveTransit(Type::Skill | Type::Move, &Never);
}

UnControlState::Refusal UnControlState::RefusalOf(const UnControlEvent& evt) const {
  const SceneActor* owner = m_Owner();
  if (IsOwnerOutOfHealth()) return Refusal::Dying;
  if (owner->GetSceneActorType() == ActorType::NPC && owner->isNotNeedHard()) return Refusal::NeverStunned;
  if (DamageState::IsCaught(owner)) return Refusal::Carried;
  if (evt.m_uncontrolType != EActorControllState::C_Dizziness) return Refusal::None;
  if (DamageState::Of(owner)) return DamageState::FloatingOf(owner) ? Refusal::Juggled : Refusal::None;
  return evt.m_effectValue < owner->attributeComponent->m_totalSuperArmorDefense() ? Refusal::SuperArmor
                                                                                   : Refusal::None;
}

bool UnControlState::CanEnterUnControl(const UnControlEvent& evt) const {
  const Refusal refusal = RefusalOf(evt);
  if (refusal != Refusal::None)
    LockStep::Log(m_Owner()->m_uniqueID, " CanEnterUnControl failed_", static_cast<int>(refusal));
  return refusal == Refusal::None;
}

void UnControlState::EnterState(BaseState*, const IStateEvent& evt) {
  const auto& control = dynamic_cast<const UnControlEvent&>(evt);
  BaseUnControlStatePlay* play = nullptr;
  if (control.m_uncontrolType == EActorControllState::C_Dizziness) play = &m_dizziness;
  if (control.m_uncontrolType == EActorControllState::C_Frozen) play = &m_frozen;
  if (!play) return;
  play->Init(m_Owner(), control);
  play->Enter();
  if (!m_curStatePlayList.contains(play)) m_curStatePlayList.add(play);
}

void UnControlState::UpdateLogic(VInt deltaTime) {
  for (BaseUnControlStatePlay* play : List(m_curStatePlayList)) {
    play->Update(deltaTime);
    // The last one ends with the state.
    if (!play->IsEnd() || m_curStatePlayList.count() == 1) continue;
    play->Leave();
    m_curStatePlayList.remove(play);
  }
}

bool UnControlState::IsStateEnded(VInt) {
  return std::ranges::all_of(m_curStatePlayList, &BaseUnControlStatePlay::IsEnd);
}

void UnControlState::LeaveState(BaseState*) {
  for (BaseUnControlStatePlay* play : m_curStatePlayList) play->Leave();
  m_curStatePlayList.clear();
}

}  // namespace brelm
