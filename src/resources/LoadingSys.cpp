/*
 * Changes the main scene with a coroutine and the reports of the scene loader. StartLoading puts a
 * new Change into m_change and starts Run, which unloads the old scene, leaves the old game state
 * and asks for the new scene. The change ends in Complete, or in OnSceneReport when the load
 * fails; both empty m_change, which also ends the last loop of Run. After each wait Run tests that
 * its change is still the latest. m_leaving and m_arriving outlive single changes, so a later one
 * can wait for or take over what an earlier one began.
 */
#include "resources/LoadingSys.h"

#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/states/GameStateMgr.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/Ask.h"
#include "map/MapTools.h"
#include "resources/ResourceMgr.h"
#include "resources/loaders/ResLoaderManager.h"
#include "resources/loaders/SceneLoaderManager.h"
#include "resources/textures/TextureManager.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

constexpr char kBaseScene[] = "Dummy", kLoadingWindow[] = "HandleLoadingWindow";
/// Names the scene of the story map.
constexpr int kScenarioSceneText = 1015175;

/// Types of maps that show who meets whom while they load.
constexpr std::pair<const char*, const char*> kWindowsOfMapTypes[] = {
    {"PVP1V1", "PVPLoadingView"},           {"PVP3V3", "PVPLoadingView"},
    {"PVP_PK1V1", "PVPLoadingView"},        {"NUMERICALPEAKEDNESS", "PVPLoadingView"},
    {"SINGLEARENA", "AsyncpvpLoadingView"},
};

void openWindow(const std::string& name) {
  BrelmWindowMgr::Instance()->SetWindowStatus(name, true, 0, nullptr, nullptr, false);
}

/// The levels of the mode Xunlei share a scene; each brings a piece of its own, which waits there switched off.
void placeDynamicResource() {
  if (!MapTools::GetBoolenMapPropValueByFucName("IsXunlei")) return;
  const CSCallLua::Fields level(CSCallLua::AskTable<CSCallLua::ltb_o>("XunleiSystem", "GetCurLevelCfg"));
  const std::string name = level["DynamicRes"], parentName = level["DynamicResParent"];
  if (name.empty() || parentName.empty()) return;
  const Ptr<InstanceObject> instance = ResourceMgr::CreateInstance(RessType::RT_MapElement, name);
  if (!instance) return;
  instance->m_GameObject->setName(name);
  const Ptr<SceneObject> parent = SceneObject::find(parentName);
  // Without a parent the instance would stay behind unplaced, so it goes back to its pool.
  if (!parent) return instance->Recycle();
  instance->m_GameObject->setActive(false);
  BrelmTools::SetParent(instance->m_GameObject->transform(), parent->transform());
}

}  // namespace

void LoadingSys::Init() {
  EventSys::AddHandler(EEventType::SetNeedLoadingUI, bind(this, &LoadingSys::HandleSetNeedLoadingUI));
}

void LoadingSys::HandleSetNeedLoadingUI(const Ptr<Object>& needed, const Ptr<Object>&) {
  needLoadingUI = toInt64(needed) != 0;
}

void LoadingSys::Release() {
  // This state belongs to the process and not to the object, so it is reset by hand. That clears
  // m_hasLoadDummy too, and the next change loads the base scene again.
  Shared() = {};
  needLoadingUI = true;
  // A coroutine that is still running sees that its change is no longer the latest and stops.
  m_change = nullptr;
  m_arriving.clear();
  m_leaving.clear();
}

// ---- What the player sees

std::string LoadingSys::GetLoadingWindowName() const {
  // A map type with a window of its own gets it even while needLoadingUI is false; that flag
  // decides only about the general window.
  const int next = MapTools::GetIntMapPropValueByFucName("GetNextMapType");
  for (const auto& [mapType, window] : kWindowsOfMapTypes) {
    // -1 stands for unknown on both sides.
    if (next != -1 && next == CacheLuaVariable::GetEnPworldMapType(mapType)) return window;
  }
  return needLoadingUI ? kLoadingWindow : "";
}

void LoadingSys::UpdateLoadingProgress(float cap, float step) {
  // The step is added whole, so the result can pass the cap: at 0.28 with a cap of 0.29, a step of
  // 0.04 gives 0.32.
  if (cap > Shared().m_loadingProgress) Shared().m_loadingProgress += step;
}

void LoadingSys::StartFakeLoading(float seconds, const Delegate<void()>& done) {
  openWindow(kLoadingWindow);
  Shared().m_loadingProgress = 0.1f;
  const auto over = [done](int) {
    Shared().m_loadingProgress = 1;
    if (done) done();
  };
  TimerSys::Instance()->AddTimerEventByLeftTime(over, seconds);
}

// ---- A change

void LoadingSys::StartLoading(const std::string& sceneName, const Delegate<void()>& done) {
  GameStateMgr::Instance()->ClearProgress();
  Shared().m_loadingProgress = 0;
  Shared()._m_loadSceneComplete = false;
  const std::string window = GetLoadingWindowName();
  if (!window.empty() && !BrelmWindowMgr::Instance()->CheckWindowOpen(window)) {
    TextureManager::Instance()->Clear();
    openWindow(window);
  }
  TableLoader::Instance()->UnLoadAllTable();

  // A fresh object for each request, since Run compares identity: two requests for the same scene
  // are still two changes. It must be in m_change before Run starts.
  m_change = make<Change>();
  m_change->scene = sceneName;
  m_change->done = done;
  GameRoot::StartMonoCoroutine(Run(m_change));
}

Routine LoadingSys::Run(Ptr<Change> change) {
  // The parameter is held by value in the coroutine's frame, so this reference stays valid across
  // the waits.
  const auto isLatest = [&] { return change == m_change; };

  UpdateLoadingProgress(UNLOAD_SCENE_PROGRESS, 0.01f);
  BeginUnload(change->scene);
  // Both must hold for the wait to go on: a main scene is still leaving and the loading queue is
  // busy. An empty queue ends it early; IsInTheWay later waits for the one scene that matters.
  while (isLatest() && !m_leaving.empty() && !ResLoaderManager::Instance()->LoadingQueueIsEmpty()) {
    UpdateLoadingProgress(UNLOAD_SCENE_PROGRESS, 0.01f);
    co_yield nextFrame;
  }
  if (!isLatest()) co_return;

  UpdateLoadingProgress(MAX_BEFORE_START_LOAD_SCENE_PROGRESS, 0.02f);
  // In real time: the battle that is left may be paused.
  const Wait pause = needLoadingUI ? realSeconds(1) : Wait(endOfFrame);
  co_yield pause;
  if (!isLatest()) co_return;

  guard([] { GameStateMgr::Instance()->LeaveLastState(); });
  UpdateLoadingProgress(MAX_BEFORE_START_LOAD_SCENE_PROGRESS, 0.04f);
  // At least one frame passes after the old state has left, however clear the way is.
  do co_yield endOfFrame;
  while (isLatest() && IsInTheWay(change->scene));
  if (!isLatest()) co_return;

  Shared().m_loadingProgress = START_LOAD_SCENE_PROGRESS;
  // OnSceneReport completes or ends the change only when this is set, so it has to come before the
  // load that may report.
  change->waitsForScene = true;
  BeginLoad(change->scene);
  while (isLatest()) {
    UpdateLoadingProgress(MAX_BEFORE_SCENE_LOADED_PROGRESS, 0.01f);
    co_yield endOfFrame;
  }
}

// ---- The old scene

void LoadingSys::BeginUnload(const std::string& target) {
  // The exchange stores true and tests the old value, so the base scene is loaded once until
  // Release.
  if (!std::exchange(Shared().m_hasLoadDummy, true))
    SceneLoaderManager::Instance()->LoadScene(kBaseScene, nullptr, true, false);
  const Ptr<GameStateMgr> states = GameStateMgr::Instance();
  guard([&] { states->BeforeUnLoadScene(); });
  // When the target is the main scene already, it stays, and BeginLoad completes the change
  // without a load.
  if (Shared().m_lastSceneName.empty() || Shared().m_lastSceneName == target) return;
  states->GetCurStateType() == EGameStateType::MainCityState ? ReleaseMainCityScene() : ReleseMainScene();
}

std::string LoadingSys::TakeMainScene() {
  std::string sceneName = std::exchange(Shared().m_lastSceneName, "");
  // Marked before the unloading begins, so that IsInTheWay already holds while the story map goes
  // first. An empty name gets in as well; Unload takes it out again.
  m_leaving.add(sceneName);
  return sceneName;
}

void LoadingSys::ReleseMainScene() { UnloadMainScene(TakeMainScene()); }

void LoadingSys::ReleaseMainCityScene() {
  const std::string storyMap = TextData::GetText(kScenarioSceneText);
  if (storyMap.empty() || !SceneLoaderManager::HasLoadedScene(storyMap)) return ReleseMainScene();
  // The capture runs TakeMainScene now and not in the callback, so the city counts as leaving from
  // this moment.
  SceneLoaderManager::Instance()->UnloadSceneAsync(
      storyMap, [self = Ptr(this), city = TakeMainScene()] { self->UnloadMainScene(city); });
}

void LoadingSys::UnloadMainScene(const std::string& sceneName) {
  MapTools::RemoveTempMainCameraGB();
  if (const auto& shading = SceneShaderController::Instance()) shading->ClearLightMap();
  Unload(sceneName);
}

void LoadingSys::Unload(const std::string& sceneName) {
  // The scene that the engine begins with has no name, and is not meant.
  if (sceneName.empty()) return void(m_leaving.remove(sceneName));
  // For a scene from TakeMainScene this is a second add; for one that OnSceneReport turns away it
  // is the first.
  m_leaving.add(sceneName);
  SceneLoaderManager::Instance()->UnloadSceneAsync(
      sceneName, [self = Ptr(this), sceneName] { self->m_leaving.remove(sceneName); });
}

// ---- The new scene

/// The loader would pass over a request for a scene that is still going, or that somebody else has sent for.
bool LoadingSys::IsInTheWay(const std::string& sceneName) const {
  const Ptr<SceneLoaderManager> scenes = SceneLoaderManager::Instance();
  // A load that this class has sent for itself is not in the way: BeginLoad then waits for its
  // report.
  return m_leaving.contains(sceneName) || scenes->IsLeaving(sceneName) ||
         (scenes->GetLoadingScenes().contains(sceneName) && !m_arriving.contains(sceneName));
}

void LoadingSys::BeginLoad(const std::string& sceneName) {
  if (sceneName == Shared().m_lastSceneName) return Complete();
  const Ptr<SceneLoaderManager> scenes = SceneLoaderManager::Instance();
  if (scenes->GetLoadedScenes().contains(sceneName)) {
    scenes->SetActiveScene(sceneName);
    return Complete();
  }
  // When the name is in m_arriving already, an earlier change has sent for the scene, and its
  // report will serve this change too.
  if (m_arriving.add(sceneName)) scenes->LoadSceneAsync(sceneName, bind(this, &LoadingSys::OnSceneReport), false, true);
}

void LoadingSys::OnSceneReport(const std::string& sceneName, const std::string& error, float, bool isDone) {
  // Mere progress stops here, and so does a second end for the same request, because the name is
  // removed with the first.
  if ((!isDone && error.empty()) || !m_arriving.remove(sceneName)) return;
  const bool isWanted = m_change && m_change->scene == sceneName;
  if (!isDone) {
    // The change has not reached BeginLoad yet. As the name is out of m_arriving now, BeginLoad
    // will ask for the scene again.
    if (!isWanted || !m_change->waitsForScene) return;
    Log::error(concat("[LoadingSys] the change of scenes ends: ", error));
    m_change = nullptr;
    Shared().m_loadingProgress = 0;
  } else if (isWanted) {
    // Noted even if Run is not waiting yet: BeginLoad then finds the target equal to the main
    // scene and completes.
    Shared().m_lastSceneName = sceneName;
    guard(&placeDynamicResource);
    if (m_change->waitsForScene) Complete();
  } else {
    // It has made itself the active one.
    SceneLoaderManager::SetActiveScene(Shared().m_lastSceneName.empty() ? kBaseScene : Shared().m_lastSceneName);
    Unload(sceneName);
  }
}

void LoadingSys::Complete() {
  // Emptied before the callback runs, so that a change started from there is not wiped out
  // afterwards. The local pointer keeps this one alive.
  const Ptr<Change> change = std::exchange(m_change, nullptr);
  Shared()._m_loadSceneComplete = true;
  Shared().m_loadingProgress = SCENE_LOAD_COMPLETE_PROGRESS;
  Shared().m_lastSceneName = change->scene;
  // Going without the window lasts for one change: the event sets needLoadingUI again through
  // HandleSetNeedLoadingUI.
  if (!needLoadingUI) EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(true));
  if (change->done) guard(change->done);
  // The new state may have asked for the next change at once.
  if (!m_change) Shared().m_loadingProgress = 0;
  if (const auto& shading = SceneShaderController::Instance()) shading->ModifyLightMap();
}

}  // namespace brelm
