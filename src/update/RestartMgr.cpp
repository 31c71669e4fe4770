#include "update/RestartMgr.h"

#include "actors/GameActorMgr.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/damage/HitFxMgr.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/SkillSys.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "core/systems/SystemManager.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CLuaSys.h"
#include "net/CNetSys.h"
#include "net/NetUIMgr.h"
#include "resources/bundles/CoroutineJobQueue.h"
#include "resources/loaders/ResLoaderManager.h"
#include "resources/loaders/SceneLoaderManager.h"
#include "sdk/SDKManager.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "tables/TableLoader.h"
#include "tools/AutoTestTools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/terrain/ImpostorSys.h"

namespace brelm {
namespace {

constexpr char kLogoutKey[] = "RestartLogout";

/// SDKs keep these to themselves and could not make them again.
bool belongsToSdk(const std::string& name) {
  constexpr std::string_view m_DontClearGbs[] = {"HVSDKMessageCenter", "VeyraGameObject", "CorvelPay.CallBackUtils"};
  constexpr std::string_view m_DontClearVeyraGb = "LuaStateProxy_";
  return std::ranges::count(m_DontClearGbs, name) > 0 || name.find(m_DontClearVeyraGb) != std::string::npos;
}

}  // namespace

bool RestartMgr::HasLogout() { return Preferences::integer(kLogoutKey) != 1; }

void RestartMgr::ReStart(bool needLogout) {
  // Before there is a root, nothing has begun that could begin anew.
  if (Restarting() || !GameRoot::Instance()) return;
  guard([] { EventSys::AddEventNow(EEventType::GamePause, box(false)); });
  Shared().restarting = Shared()._isRestarted = true;
  Preferences::set(kLogoutKey, needLogout ? 0 : 1);
  // A restart that stopped half-way would keep every later one from beginning.
  if (needLogout) guard(&SDKManager::SDKLogout);
  guard(&CNetSys::DisconnectServer);
  GameRoot::StopUpdate() = true;
  guard([] { BrelmWindowMgr::Instance()->ClearWindow(false); });
  AutoTestTools::AutoTest() = false;
  guard([] { ResLoaderManager::Instance()->RestartClear(); });
  guard([] { GameRoot::StartMonoCoroutine(CheckResLoadJobAllComplete()); });
}

Routine RestartMgr::CheckResLoadJobAllComplete() {
  do co_yield endOfFrame;
  while (!CoroutineJobQueue::Instance()->IsAllJobHandleComplete());
  guard([] { ResLoaderManager::Instance()->RestartClear(); });
  guard(&RestartMgr::RestartHandleAfterClearRes);
}

void RestartMgr::RestartHandleAfterClearRes() {
  guard(&RestartMgr::ShowTransition);
  const Ptr<SceneLoaderManager> loader = SceneLoaderManager::Instance();
  const OrderedSet<std::string> scenes = loader->GetLoadedScenes();
  // One more than there are scenes: the battle is cleared before the systems go, however soon the scenes do.
  const auto left = std::make_shared<int>(scenes.count() + 1);
  const auto unloaded = [left] {
    if (--*left == 0) Destroy_DontDestroyGameObjects();
  };
  for (const std::string& scene : scenes) scene.empty() ? unloaded() : loader->UnloadSceneAsync(scene, unloaded);
  ClearBattle();
  unloaded();
}

void RestartMgr::ShowTransition() {
  const Ptr<Template> transition = AssetStore::load<Template>("RestartTransitionGo");
  if (!transition) return;
  Shared().transitionGo = transition->create();
  SceneSet::keep(Shared().transitionGo);
  if (const Ptr<Transform> camera = FollowCamera::Shared().m_currentTrans) camera->object()->setActive(false);
}

void RestartMgr::ClearBattle() {
  guardEach([] { AutoBattleSys::Instance()->ResetState(); },                        //
            [] { HitFxMgr::Instance()->Clear(); },                                  //
            [] { GameActorMgr::Instance()->ClearAll(true); },                       //
            [] { GameActorMgr::Instance()->EnableAI = true; },                      //
            [] { SkillSys::Instance()->Clear(); },                                  //
            [] { BuffDataMgr::Instance()->Clear(); },                               //
            [] { AttackComboMgr::Instance()->Clear(); },                            //
            [] { CombineSkillMgr::Instance()->Clear(); },                           //
            [] { ImpostorSys::Instance()->Clear(); },                               //
            [] { CFightInfoSys::Instance()->Clear(); },                             //
            [] { SummonItemManager::Instance()->Clear(/*recycleModels=*/false); },  //
            [] { MoveCameraEvent::UnLoadYunJingTouPrefab(); },                      //
            [] { BattleSoundCtrlSys::Instance()->Clear(); },                        //
            [] { TableLoader::Instance()->Release(); },                             //
            [] { NetUIMgr::ClearLoading(NetLoadingType::None); });
}

void RestartMgr::Destroy_DontDestroyGameObjects() {
  guard([] { CoroutineJobQueue::Instance()->Dispose(); });
  guard([] { BrSDKMgr::Instance()->Dispose(); });
  guard([] { ServersListMgr::Instance()->Release(); });
  SystemManager::Instance()->ReleaseMgrs();
  DestroyKeptObjects(/*sparesSdks=*/true);
  ClearIInitializeableSys();
  AssetStore::unloadUnused();
  LoadRootScene(/*endsRestart=*/true);
}

void RestartMgr::Destroy_DontDestroyGameObjects1() {
  CoroutineJobQueue::Instance()->Dispose();
  DestroyKeptObjects(/*sparesSdks=*/false);
  ServersListMgr::Instance()->Release();
  SystemManager::Instance()->ReleaseMgrs();
  ClearIInitializeableSys();
  LoadRootScene(/*endsRestart=*/false);
}

void RestartMgr::DestroyKeptObjects(bool sparesSdks) {
  const Ptr<SceneObject> transition = Shared().transitionGo;
  if (transition) transition->setActive(true);
  const Ptr<SceneObject> start = Constants::GameStart_Instance().GetGameObject();
  if (!start) Log::error("gameStartObj is null !!");
  const Ptr<SceneObject> root = GameRoot::Instance() ? GameRoot::Instance()->object() : nullptr;
  // Also those that are off: the camera's rig of a map that was on its way in would serve the next city, dead.
  for (const Ptr<SceneObject>& object : SceneSet::kept()) {
    if (object && object != transition && object != start && object != root &&
        !(sparesSdks && belongsToSdk(object->name())))
      destroyNow(object);
  }
  if (start) destroyNow(start);
  if (root) destroyNow(root);
}

void RestartMgr::ClearSceneObjects() {
  if (const Ptr<SceneObject> start = Constants::GameStart_Instance().GetGameObject()) destroyNow(start);
  if (GameRoot::Instance()) destroyNow(GameRoot::Instance()->object());
  SystemManager::Instance()->ReleaseMgrs();
  for (const Ptr<SceneObject>& kept : SceneSet::kept()) destroyNow(kept);
  if (const auto& scripts = CLuaSys::InstanceIfExists()) scripts->RestartLuaEnv();
  for (const char* scene : {"Dummy", "GameRoot"})
    SceneLoaderManager::Instance()->LoadScene(
        scene, [](auto&&...) {}, true, true);
}

void RestartMgr::LoadRootScene(bool endsRestart) {
  const auto loaded = [endsRestart](const std::string&, const std::string&, float, bool isDone) {
    if (!isDone) return;
    if (const Ptr<SceneObject> transition = std::exchange(Shared().transitionGo, nullptr)) destroy(transition);
    GameRoot::StopUpdate() = false;
    if (endsRestart) Shared().restarting = false;
  };
  SceneLoaderManager::Instance()->LoadScene("GameRoot", loaded, true, true);
}

}  // namespace brelm
