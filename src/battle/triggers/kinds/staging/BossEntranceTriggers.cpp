#include "battle/triggers/kinds/staging/BossEntranceTriggers.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "battle/Fight.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/settings/BrApplication.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/SpringManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

List<CardActor*> audience() {
  BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  return Fight::IsLockStep() ? teams.GetAllPlayerMainCards() : teams.GetAllPlayerFightCards();
}

bool isOnStage(const CardActor& hero) { return hero.viewComponent && hero.m_ActorController; }

List<SceneActor*> realBosses(int monsterID, SceneActor* copy) {
  List<SceneActor*> bosses = Fight::Monsters(monsterID);
  bosses.remove(copy);
  return bosses;
}

void setEntrance(bool isOn) {
  Fight::EnableAI(!isOn);
  SceneActorShowCtrlSys::Instance()->SetBossComingState(isOn);
}

void showWorldInterface(bool isShown) {
  if (const Ptr<Transform>& camera = FollowCamera::Shared().m_3DUICamera) camera->object()->setActive(isShown);
}

}  // namespace

bool BossComingPrepareTrigger::Execute() {
  SceneActor* copy = Owner().m_bosslist.valueOr(Number(1), nullptr);
  if (!copy) return false;
  setEntrance(true);
  const List<CardActor*> heroes = audience();
  const bool mustWait = std::ranges::any_of(heroes, Fight::IsInCombineSkill);
  for (SceneActor* boss : realBosses(Number(1), copy)) {
    boss->SetActorHide(false);
    if (mustWait) Fight::SetInvincible(boss, true);
  }
  if (mustWait) return true;

  for (CardActor* hero : heroes) {
    if (!isOnStage(*hero)) continue;
    hero->ClearAttack(true, false, -1, true, true);
    hero->SetActorHide(false);
    Fight::SetInputEnabled(hero, false);
    hero->viewComponent->HideShadow(true);
  }
  EventSys::AddEventNow(EEventType::CameraReset);
  if (copy->viewComponent) PlayEntrance(*copy);
  EventSys::AddEvent(EEventType::UI_Msg_HideOrShowPlayUI, box(true));
  EventSys::AddEvent(EEventType::ShowBossComingEffect, copy, box(Number(2)));
  EventSys::AddEvent(EEventType::ShowTaskGuid, box(false));
  ShowTitleLater();
  EventSys::AddEvent(EEventType::CullingCameraStart);
  EventSys::AddEventNow(EEventType::BossPrePareComing);
  showWorldInterface(false);
  return false;
}

void BossComingPrepareTrigger::Update(VInt) {
  if (!Staging::IsAnyPlayerInCombineSkill() && !Execute()) EndExecute();
}

void BossComingPrepareTrigger::PlayEntrance(SceneActor& copy) const {
  copy.SetAcotrForceHide(false);
  copy.viewComponent->m_animationComponent->PlayAnimatorWithWeapon(Text(0), 1, false);
  const Ptr<SceneObject> model = copy.gameObject();
  if (!model) return;
  BrelmTools::SetLayer(model, LayerConstants::Default(), true);
  if (const Ptr<Transform> root = model->transform()->find("Root_node")) root->object()->setActive(true);
  for (const auto& springs : model->componentsInChildren<SpringManager>(true)) springs->setEnabled(false);
  Staging::HangCameraRigUnder(&copy);
}

void BossComingPrepareTrigger::ShowTitleLater() const {
  const int64_t rate = Fight::IsLockStep() ? LockStepNetMsgLogic::m_serverFPS : BrApplication::targetFrameRate();
  Owner().AfterFrames(static_cast<int>(rate * Number(0) / 1000), [boss = Number(1), &triggers = Owner()] {
    // The entrance may be over before its title.
    if (!triggers.m_bosslist.contains(boss)) return;
    EventSys::AddEventNow(EEventType::GamePause, box(false));
    EventSys::AddEventNow(EEventType::BossComing, box(true));
    Staging::SetWindow(Staging::kBossWindow, true, boss);
  });
}

bool BossComingEndTrigger::Execute() {
  if (!Owner().m_bosslist.contains(Number(1))) return false;
  const LifePtr<SceneActor> copy = Owner().m_bosslist[Number(1)];
  Owner().m_bosslist.remove(Number(1));
  setEntrance(false);
  for (SceneActor* boss : realBosses(Number(1), copy)) {
    Fight::SetInvincible(boss, false);
    boss->SetActorHide(true);
  }
  Staging::HidePlayUI(false);
  for (CardActor* hero : audience()) {
    if (!isOnStage(*hero)) continue;
    hero->SetIsShield(false);
    Fight::SetInputEnabled(hero, true);
    hero->SetActorHide(true);
    Fight::GoIdle(hero);
    hero->viewComponent->ShowShadow();
  }
  Staging::HangCameraRigUnder(Staging::Viewer());
  EventSys::AddEventNow(EEventType::CameraReset);
  EventSys::AddEventNow(EEventType::BossComing, box(false));
  Staging::SetWindow(Staging::kBossWindow, false, Number(1));

  if (copy) {
    if (copy->viewComponent) copy->SetAcotrForceHide(true);
    copy->canRemoveFromView = true;
    Fight::Creator().Destroy(copy->m_SerialID);
  }
  EventSys::AddEvent(EEventType::CullingCameraEnd);
  EventSys::AddEvent(EEventType::ShowTaskGuid, box(!isOnMap(MapKind::TEAMPVE_MJ)));
  showWorldInterface(true);
  return false;
}

}  // namespace brelm
