#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/containers/ControlActorContainer.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/machines/BaseStateMachine.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "map/MapTools.h"
#include "schema/tables/cards.h"
#include "tables/TableLoader.h"
#include "view/lighting/SceneShaderController.h"
#include "view/shadows/FollowPlayerOffset.h"

// The registry and the hero.

namespace brelm {
namespace {

/// By this server frame the players of a lockstep battle count as there, whatever their models do.
constexpr int kPlayersCreatedFrame = 30;

/// False when the hero has no working state machine.
bool returnToDefaultState(SceneActor& hero) {
  const auto fail = [](const char* what) {
    Log::error(concat("GameAcorMgr::StopControlActor ", what, " is null"));
    return false;
  };
  if (!hero.StateMachineComponent) return fail("controlActor.StateMachineComponent");
  BaseStateMachine* machine = hero.ActiveStateMachine();
  if (!machine) return true;
  if (!machine->GetActiveState()) return fail("ActorStateMachine ActiveState");
  if (!machine->GetDefaultState()) return fail("ActorStateMachine defaultState");
  const int state = machine->GetActiveState()->GetStateType();
  if (state == machine->GetDefaultState()->GetStateType() || state == ActorStateType::Dead) return true;
  machine->End();
  machine->Begin(&hero);
  hero.ClearAttack();
  EventSys::AddEventNow(EEventType::CameraReset);
  return true;
}

}  // namespace

SceneActor* GameActorMgr::GetHero() const { return controlActorContainer->ControlActor(); }

BaseSceneActor* GameActorMgr::GetBaseControlActor() const { return controlActorContainer->BaseControlActor(); }
CardActor* GameActorMgr::GetHeroPlayer() const { return controlActorContainer->GetControlCardActor(); }
int64_t GameActorMgr::GetActorSerialId() const { return controlActorContainer->ActorSerialId(); }
VInt3 GameActorMgr::GetControlActorLogicPos() const { return controlActorContainer->GetControlActorPos(); }
Vector3 GameActorMgr::GetControlActorViewPos() const { return controlActorContainer->GetControlActorViewPos(); }
void GameActorMgr::SetHero(SceneActor* actor) {
  controlActorContainer->SetControlActor(actor);
  BuffScreen::Shared().FollowCarriers();
}
void GameActorMgr::ClearActor() { controlActorContainer->ClearActor(); }
void GameActorMgr::DestroyHero() { GameActorMgrHelper::Instance()->DestroyControlActor(); }

bool GameActorMgr::IsCreatedPlayer() const {
  if (LockStep::IsOn()) return LockStep::ServerFrame() >= kPlayersCreatedFrame;
  return GetHero() && GetHero()->gameObject();
}

void GameActorMgr::ResetStateControlActor(bool isResetLight) {
  SceneActor* hero = GetHero();
  if (!hero || !returnToDefaultState(*hero) || !isResetLight) return;
  if (const Ptr<SceneShaderController> light = SceneShaderController::Instance()) {
    light->SetOverrideLightStrength(false);
    light->m_LightStrength = 1;
    light->SetFog(true);
  }
}

int GameActorMgr::GetHeroCountryIndex() const {
  const CardActor* hero = GetHeroPlayer();
  const Ptr<ResCardState> row = hero ? TableLoader::Instance()->GetEntry<ResCardStateList>(hero->m_cardID) : nullptr;
  return row ? row->team : 0;
}

float GameActorMgr::GetWarHeroAvgHp() const {
  float sum = 0, count = 0;
  for (const BaseSceneActor* actor : GetActorByType(ActorType::Player)) {
    const auto* card = static_cast<const CardActor*>(actor);
    if (card->IsNuPao()) continue;
    sum += card->HPRatio().scalar();
    ++count;
  }
  return count > 0 ? sum / count : 0;
}

void GameActorMgr::OnSimpleSwitchCard(const Ptr<Object>& cardID, const Ptr<Object>&) {
  CardActor* card = BattleTeamMgr::Instance()->GetCardByCardID(static_cast<int>(toInt64(cardID)));
  if (!card || card == GetHero()) return;
  MapTools::DestroyArrow();
  SetHero(card);
  FollowPlayerOffset::Shared().target = card->gameObject();
  if (!card->IsInSight()) card->NotifyInSight();
  MapTools::ShowArrowToMonster(CurrentTargetBoss());
  EventSys::AddEventNow(EEventType::MSG_ChangeCameraFollowTarget, card->viewComponent, box(false));
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
}

void GameActorMgr::OnSwitchCardSuccess(const Ptr<Object>& cardOut, const Ptr<Object>& cardIn) {
  const auto shade = [](const Ptr<CardActor>& card, bool isHero) {
    if (!card || !card->gameObject()) return;
    card->viewComponent->ShowShadow();
    card->shadows = card->SetSelfShadow(isHero);
  };
  shade(as<CardActor>(cardOut), false);
  shade(as<CardActor>(cardIn), true);
}

}  // namespace brelm
