#include "battle/flow/SceneModeComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "core/start/GameRoot.h"
#include "core/systems/SystemManager.h"
#include "resources/preload/PreLoadSys.h"
#include "schema/map/map_file.h"

namespace brelm {

void SceneModeComponent::Update() {
  if (!Fight::IsLockStep()) UpdateLogic(Fight::FrameTime());
}

void SceneModeComponent::Leave() {
  Detach();
  SceneBaseMonsterComponent::Leave();
}

void SceneModeComponent::Release() { Detach(); }

void SceneModeComponent::Detach() {
  m_loading.stop();
  m_isLoadedPlayer = true;
  SystemManager::Instance()->UnRegisterUpdateLogic(bind(this, &SceneModeComponent::UpdateLogic));
  EventSys::RemoveHander(this);
}

void SceneModeComponent::BeginEntry() {
  m_loadProgress = 0.2f;
  InitGameData();
  InitGameScene();
}

void SceneModeComponent::StartTicking() {
  SystemManager::Instance()->RegisterUpdateLogic(bind(this, &SceneModeComponent::UpdateLogic));
}

// ---- Loading

void SceneModeComponent::StartLoading() {
  m_loading.stop();
  m_isLoadedPlayer = true;
  const Ptr<ReqMap> map = m_reqmap();
  if (!map || map->m_mapItemList.empty()) {
    // The loading screen may go, but no fight will start.
    m_loadProgress = 1;
    return;
  }
  m_loading = InitGameSceneCor();
  GameRoot::StartMonoCoroutine(m_loading);
}

Routine SceneModeComponent::InitGameSceneCor() {
  m_loadProgress = 0.3f;
  co_yield nextFrame;
  for (const Ptr<PreLoadJob> job = Preload(); WaitsForPreload() && !job->IsFinish();) co_yield nextFrame;
  m_loadProgress = 0.5f;
  co_yield nextFrame;
  m_loadProgress = 0.9f;
  co_yield nextFrame;
  m_isLoadedPlayer = false;
  FinishLoading();
}

Ptr<PreLoadJob> SceneModeComponent::Preload() const {
  ActorBehaviorComponent::PreloadAITree(m_reqmap());
  return PreLoadSys::Instance()->PreLoadMap(m_reqmap());
}

void SceneModeComponent::FinishLoading() {
  m_loadProgress = 1;
  EventSys::AddEvent(EEventType::ChangeStateFinish);
}

// ---- The fight

bool SceneModeComponent::TakeStart() {
  if (m_isLoadedPlayer || !Fight::Actors().IsCreatedPlayer()) return false;
  return m_isLoadedPlayer = true;
}

void SceneModeComponent::AnnounceStart() {
  CFightInfoSys::Instance()->FightInitOver();
  EventSys::AddEventNow(EEventType::ChangeYunJingTarget);
  EventSys::AddEvent(EEventType::SceneTrigger_InitSceneOver);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
}

// A mode without stages has two groups: those of every state, and those of the second pass.
void SceneModeComponent::CheckGameState() {
  Fight::Creator().InitNewMonster(-1, -1);
  Fight::Creator().InitNewMonster(2, 1);
  Fight::SetLevel(ELevelStateType::Level_Normal);
}

void SceneModeComponent::CompleteLevel() {
  Fight::SetLevel(ELevelStateType::Level_Complete);
  for (SceneActor* hero : Staging::Heroes()) {
    Fight::SetIgnoreDamage(hero, false);
    hero->HandleAIEvent(false);
  }
}

}  // namespace brelm
