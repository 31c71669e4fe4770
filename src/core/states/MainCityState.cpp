/*
 * Brings the main city up and takes it down. Enter hands EnterCheck to StateEntry, and that
 * routine works across frames: first the scenario scene and the buildings, then the quad tree,
 * then the events that announce the city. BeforeUnLoadScene clears m_isThere, which the load
 * callback reads to decide whether an arriving scene is still wanted. QuickEnter and ReEnter take
 * a short way that neither waits nor loads.
 */
#include "core/states/MainCityState.h"

#include "battle/city/MainCityBuildingManager.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/idle/IdleBattleSceneManager.h"
#include "battle/sandtable/ScenarioManager.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/states/StateEntry.h"
#include "core/time/GameTime.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Shader.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "resources/loaders/SceneLoaderManager.h"
#include "ui/BrelmWindowMgr.h"
#include "view/audio/MainCitySoundManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/shadows/CSM.h"
#include "view/terrain/OcclusionCulling.h"

namespace brelm {
namespace {

constexpr float kLongestWait = 10;

}  // namespace

// ---- In

void MainCityState::Enter() { StateEntry::Run(EnterCheck(this)); }

Routine MainCityState::EnterCheck(Ptr<MainCityState> self) {
  while (!GameRoot::Instance()->m_initSysDone()) co_yield nextFrame;

  // Has to be set before the load begins, or the callback would take the scene for a late one and
  // unload it.
  self->m_isThere = true;
  const std::string scenarioScene = ScenarioManager::SceneName();
  // One that came too late for the last visit looks open until it has gone.
  while (SceneLoaderManager::Instance()->IsLeaving(scenarioScene)) co_yield nextFrame;
  self->m_isScenarioLoaded = SceneLoaderManager::Instance()->HasLoadedScene(scenarioScene);
  if (!self->m_isScenarioLoaded) {
    self->LoadScenarioScene(scenarioScene);
    co_yield nextFrame;
  }

  const Ptr<MainCityBuildingManager> buildings = MainCityBuildingManager::Instance();
  CSM::ReleaseQuadTree(true);
  OcclusionCulling::SetMeshGoInitializeState(false);
  buildings->InitBuildings();
  const double start = GameTime::Shared().m_gameTime;
  // Game time sets the limit, and the city opens even if parts are still missing. With a start at
  // 50, a check at 60 goes on waiting, while one at 60.02 sets isTimeOut and the loop ends after
  // one more frame.
  for (bool isTimeOut = false; !isTimeOut && !(self->m_isScenarioLoaded && buildings->BuildingLoadDone());) {
    isTimeOut = GameTime::Shared().m_gameTime - start > kLongestWait;
    co_yield nextFrame;
  }

  CSM::CreateQuadTree(buildings->m_MainScene);
  OcclusionCulling::SetMeshGoInitializeState(true);
  self->NotifyEndCreateScene();
  // A stopped routine runs on until its next wait, so if a listener has just asked for another
  // state, the entry must notice it here and not start the sound.
  if (!StateEntry::IsUnderWay()) co_return;
  MainCitySoundManager::Instance()->InitSound();
  const Ptr<SceneBaseMonsterComponent> monsters = CacheLuaVariable::Shared().m_monsterComponent;
  // Shows the monsters' progress for one frame at the most; the entry does not wait for them to
  // finish.
  if (monsters && monsters->loadingProgress() != 1) {
    m_progressValue() = monsters->loadingProgress();
    co_yield nextFrame;
  }

  m_progressValue() = 1;
  EventSys::AddEventNow(EEventType::InMainCity);
  EventSys::AddEventNow(EEventType::DT_InMainCity);
  if (!StateEntry::IsUnderWay()) co_return;
  EventSys::AddEvent(EEventType::ChangeMainCityCollider);
  self->BaseGameState::Enter();
  AddShadows();
}

void MainCityState::LoadScenarioScene(const std::string& sceneName) {
  SceneLoaderManager::Instance()->LoadSceneAsync(
      sceneName,
      [self = Ptr<MainCityState>(this), sceneName](const std::string&, const std::string&, float, bool isDone) {
        if (!isDone) return;
        if (!self->m_isThere) return SceneLoaderManager::Instance()->UnloadSceneAsync(sceneName);
        self->m_isScenarioLoaded = true;
        ScenarioManager::Instance()->HideSceneMainRootChildren();
      },
      false, false);
}

void MainCityState::AddShadows() {
  if (const Ptr<Camera> camera = FollowCamera::Shared().m_Camera) BrelmTools::GetOrAddComponent<CSM>(camera->object());
}

void MainCityState::QuickEnter() {
  NotifyEndCreateScene();
  MainCitySoundManager::Instance()->InitSound();
  BaseGameState::Enter();
}

void MainCityState::ReEnter() {
  // BeforeUnLoadScene is not part of this, so the buildings and m_isThere stay as they are for
  // QuickEnter.
  Leave();
  QuickEnter();
}

void MainCityState::NotifyEndCreateScene() {
  BaseGameState::NotifyEndCreateScene();
  EventSys::AddEventNow(EEventType::EndCreateScene, box(CacheLuaVariable::GetEnPworldMapType("MAINCITY")));
}

// ---- Out

void MainCityState::BeforeUnLoadScene() {
  m_isThere = false;
  IdleBattleSceneManager::Instance()->OnMapLeft();
  MainCityBuildingManager::Instance()->ReleaseBuilding();
}

void MainCityState::Leave() {
  // Each step has a guard of its own, so that one that fails does not keep the others or the
  // base's Leave from running.
  guard([] { BrelmWindowMgr::Instance()->ClearWindow(true); });
  guard([] { MainCitySoundManager::Instance()->ReleaseSounds(); });
  guard([] { CSM::ReleaseQuadTree(false); });
  guard([] { OcclusionCulling::SetMeshGoInitializeState(false); });
  BaseGameState::Leave();
  CSCallLua::CallVoidMapFuncByName("MapManager", "LeaveMainCity");
  Shader::disableKeyword("_RAIN_WEATHER");
}

}  // namespace brelm
