#include "actors/containers/ControlActorContainer.h"

#include "actors/components/ActorController.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/SkillKey.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "view/input/FightInput.h"
#include "view/shadows/FollowPlayerOffset.h"

namespace brelm {

void ControlActorContainer::Init() {
  EventSys::AddHandler(EEventType::UI_Msg_ChangeCameraFollowTarget,
                       bind(this, &ControlActorContainer::ChangeCameraFollowTarget));
}

void ControlActorContainer::Dispose() {
  EventSys::RemoveHander(this);
  ClearActor();
}

void ControlActorContainer::SetControlActor(SceneActor* actor) {
  m_controlActor = actor;
  if (!actor) return;
  // A key that is pressed in this very frame is for him.
  FightInput::Instance()->AttachController(actor->m_ActorController.get());
  // The hero is drawn on a layer of his own.
  if (actor->viewComponent) actor->viewComponent->ShowShadow();
  EventSys::AddEvent(EEventType::SetHero, actor);
}

int64_t ControlActorContainer::ActorSerialId() const { return ControlActor() ? m_controlActor->m_SerialID : -1; }
BaseSceneActor* ControlActorContainer::BaseControlActor() const { return ControlActor(); }
CardActor* ControlActorContainer::GetControlCardActor() const { return dynamic_cast<CardActor*>(ControlActor()); }

VInt3 ControlActorContainer::GetControlActorPos() const {
  return ControlActor() ? m_controlActor->GetLogicPosition() : VInt3::zero;
}

Vector3 ControlActorContainer::GetControlActorViewPos() const {
  return ControlActor() ? m_controlActor->GetPosition() : Vector3::zero;
}

void ControlActorContainer::ControllActorEnter(SceneActor* actor, bool isPlay) {
  if (!actor) return;
  const LifePtr<SceneActor> hero = actor;
  SetControlActor(actor);
  FollowPlayerOffset::Shared().target = actor->gameObject();
  if (!CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) {
    actor->NotifyInSight();
    if (auto* card = dynamic_cast<CardActor*>(hero.get())) card->ActorEnter(true);
  }
  if (isPlay && hero && hero->m_ActorController) hero->m_ActorController->CastSkill(SkillKey::CardEnter);
}

void ControlActorContainer::ChangeCameraFollowTarget(const Ptr<Object>& cardID, const Ptr<Object>& other) {
  if (!cardID || !other) return;
  const auto id = static_cast<int>(toInt64(cardID));
  CardActor* card = BattleTeamMgr::Instance()->GetCardByCardID(id);
  if (!card || card->IsDead()) return;
  if (LockStep::IsOn()) {
    // There he only looks at it, and back: it goes on fighting by itself, as it does for the others.
    if (!card->IsInSight()) return;
  } else {
    if (card == ControlActor()) return;
    ControllActorEnter(card, false);
  }
  EventSys::AddEvent(EEventType::MSG_ChangeCameraFollowTarget, card->viewComponent, box(true));
}

}  // namespace brelm
