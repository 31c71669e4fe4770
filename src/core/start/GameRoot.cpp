#include "core/start/GameRoot.h"

#include "ai/BehaviorUpdateManager.h"
#include "core/events/EventSys.h"
#include "core/files/BrelmFileUtil.h"
#include "core/logging/FileLog.h"
#include "core/logging/ThreadDebug.h"
#include "core/settings/BrApplication.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/start/CLoadThread.h"
#include "core/states/FreeMemory.h"
#include "core/states/GameStateMgr.h"
#include "core/systems/SystemManager.h"
#include "core/text/TextData.h"
#include "core/time/GameTime.h"
#include "core/time/TimeScaleSys.h"
#include "engine/assets/AssetStore.h"
#include "engine/base/SharedLogic.h"
#include "engine/device/Input.h"
#include "engine/device/Preferences.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CSCallLua.h"
#include "lua/interface/WrapSys.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/textures/TextureManager.h"
#include "sdk/SDKManager.h"
#include "sdk/device/NativeUtils.h"
#include "tables/TableLoader.h"
#include "tools/LogUIMgr.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmWindowMgr.h"
#include "update/RestartMgr.h"
#include "view/audio/AudioSys.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/input/FightInput.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/PowerSavingSys.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/CSM.h"

namespace brelm {
namespace {

constexpr int kDefaultFpsConstant = 2018004;

// A developer's editor turns and pauses its window as it likes.
bool isWindowsEditor() { return BrApplication::platform() == Platform::WindowsEditor; }

}  // namespace

GameRoot::GameRoot() : m_loadThread(make<CLoadThread>()) {}

// ---- The start

void GameRoot::onWake() {
  TextureManager::Instance()->LoadTextureList();
  BrApplication::Init();
  InitGameConstants();
  LogUIMgr::Instance()->Init(this, false);
  Shared().instance = this;
  TableLoader::Instance()->InitConfigRule(true);
  // What another version of the content had brought.
  if (const auto materials = MaterialLoadManager::InstanceIfExists()) materials->Dispose();
  if (const auto bundles = AssetBundleManager::InstanceIfExists()) bundles->Dispose();
  BrelmFileUtil::Init();
  DeviceFacts::current().runsInBackground = true;
  SceneSet::keep(object());
  Constants::Shared().InitConstant();
  InitGame();
  SDKManager::InitTrevlySDK(ClientConfig::Shared().TREVLY_APPID);
  BrApplication::setTargetFrameRate(ms_uiFPS());
  SetUpSceneShading();
  if (PowerSavingSys::Shared().EnableAutoSavePower) UiCamera::pressNotice() = &GameRoot::OnPressNotified;
  if (isWindowsEditor()) CharacterLightController::m_getPrefabPathCb() = &GameRoot::GetPrefabPath;
  CheckOrientation();
}

void GameRoot::InitGame() {
  const Ptr<SystemManager> systems = SystemManager::Instance();
  systems->LoadingSystem(SysInitOption::GameInit);
  systems->ModifySystemModuleExecuteOrder();
  systems->OnInit(SysInitOption::GameInit);

  WrapSys::ReSetFPS(Preferences::integer("fps", ConstantsData::GetIntValue(kDefaultFpsConstant)));
  WrapSys::EnableAntiAliasing(Preferences::integer("antiAliasingVal") == 1);
  WrapSys::EnableSkinRender(Preferences::integer("skinRenderVal") == 1);
  QualitySys::Instance();
  TableLoader::Instance()->InitPreLoadConfig();
  m_loadThread->Run();
  startRoutine(InitNeedSys());
  EventSys::AddHandler(EEventType::GamePause, bind(this, &GameRoot::HandleGamePause));
  EventSys::AddHandler(EEventType::Login_Movie_Start, bind(this, &GameRoot::SetPhoneMsg));
  EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(false));
  startRoutine(StartDemo());
  FileLog::Instance().Start();
  FileLog::Push(std::string(39, '-') + "game start" + std::string(55, '-'));
}

Routine GameRoot::InitNeedSys() {
  const Ptr<SystemManager> systems = SystemManager::Instance();
  systems->LoadingSystem(SysInitOption::GameLoading);
  systems->ModifySystemModuleExecuteOrder();
  while (!m_loadThread->CheckLoadFinished()) co_yield nextFrame;
  systems->OnInit(SysInitOption::GameLoading);
  _m_initSysDone = true;
}

Routine GameRoot::StartDemo() {
  while (!_m_initSysDone || !BrelmWindowMgr::Instance()->m_InitDone || !BrelmUIManager::Instance()->m_InitDone)
    co_yield nextFrame;
  EventSys::AddEventNow(EEventType::ChangeGameState, box(EGameStateType::LoginState));
  FightInput::Instance();
  QualitySys::Instance()->UpdateLoginQualityLevel(QualityType::SceneQuality);
}

void GameRoot::SetUpSceneShading() {
  SceneShaderController::Shared().m_runGame = true;
  GraphicsDevice::current().screenSpaceShadows = GraphicsDevice::ShaderChoice::BuiltIn;
  if (const auto& shading = SceneShaderController::Instance()) shading->ModifyLightMap();
  SceneShaderController::EnableLoginScene(false);
  SceneShaderController::EnableMultiLights(false);
}

void GameRoot::OnPressNotified() {
  PowerSavingSys::Instance()->StopPowerSaving();
  NativeUtils::OnPressNotified();
}

void GameRoot::PreLoadAllTable(const Ptr<Object>&, const Ptr<Object>&) {
  TableLoader::Instance()->InitPreLoadConfig();
  m_loadThread->Run();
}

void GameRoot::ResetGameSys() { SystemManager::Instance()->OnReset(); }

void GameRoot::onDestroy() {
  StopUpdate() = false;
  BrMonobehaviour::onDestroy();
  // Waits for the thread: nobody else would notice it any more.
  m_loadThread = nullptr;
  AssetStore::unloadUnused();
}

// ---- Routines of others

void GameRoot::StartMonoCoroutine(const Routine& routine) {
  if (Instance()) Instance()->startRoutine(routine);
}
void GameRoot::StartMonoCoroutine(const std::string& method, const Value& argument) {
  if (Instance()) Instance()->startRoutine(method, argument);
}
void GameRoot::StopMonoCoroutine(Routine routine) {
  if (Instance()) routine.stop();
}

// ---- The frame

void GameRoot::onFrame() {
  if (StopUpdate()) return;
  ThreadDebug::OnUpdate();
  UpdateFrameRate();
  UpdateClocks();
  guard([] { SystemManager::Instance()->OnUpdate(); });
  GameTime::Shared().m_frameCount = Clock::frameCount();
  UpdateIntervals();
  if (Input::wentUp(Key::Escape)) onBackPressed();
}

void GameRoot::UpdateFrameRate() {
  if (FollowCamera::Shared().bLimitFrame) {
    BrApplication::setTargetFrameRate(
        static_cast<int>(RandomMgr::Instance()->GetRandom(5.0f, 20.0f, /*isLogic=*/false)));
  } else if (BrApplication::targetFrameRate() != ms_gameFPS()) {
    BrApplication::setTargetFrameRate(ms_gameFPS());
    ms_uiFPS() = ms_gameFPS();
  }
}

void GameRoot::UpdateClocks() {
  GameTime& time = GameTime::Shared();
  time.m_realTime += _m_bePause ? Clock::unscaledDelta() : Clock::delta();
  time.m_unScaledRealTime += Clock::unscaledDelta();
  time.m_gameTime += Clock::delta();
}

// What need not happen in every frame happens as often per second at any frame rate, and less often while power is
// saved.
void GameRoot::UpdateIntervals() {
  const int k = std::max(1, ms_gameFPS() / 30);
  const bool isSaving = PowerSavingSys::Instance()->IsPowerSaving();
  CSM::Shared().UPDATE_FRAME_INTERVAL = (isSaving ? 10 : 2) * k;
  BehaviorUpdateManager::UPDATE_FRAME_INTERVAL() = (isSaving ? 4 : 2) * k;
  Constants::Shared().NPC_UPDATE_FRAME_INTERVAL = (isSaving ? 10 : 5) * k;
  Constants::Shared().UNSHOW_NPC_UPDATE_FRAME_INTERVAL = (isSaving ? 20 : 10) * k;
}

void GameRoot::onLateFrame() {
  guard([] {
    SystemManager::Instance()->OnLateUpdate();
    PowerSavingSys::Instance()->OnLateUpdate();
  });
}

void GameRoot::onFixedStep() {
  if (!StopUpdate()) SystemManager::Instance()->OnFixedUpdate();
}

// ---- The game's pause

void GameRoot::HandleGamePause(const Ptr<Object>& pause, const Ptr<Object>& turnDownMusic) {
  const SharedLogic::ForTheView onlyHere;
  const bool isPause = unbox<bool>(pause);
  if (isPause == _m_bePause) return;
  TimeScaleSys::Instance()->Pause(isPause);
  _m_bePause = isPause;
  if (isPause) {
    AudioSys::Instance()->GamePauseSound(!turnDownMusic || unbox<bool>(turnDownMusic));
  } else {
    AudioSys::Instance()->GameResumeSound();
  }
}

// ---- The application

void GameRoot::onApplicationPause(bool paused) {
  if (paused) {
    m_beginPauseTime = Clock::realTime();
    _m_pauseTime = 0;
    if (LockStepNetMgr::Instance()->CheckConnected()) LockStepNetMgr::Instance()->OnDisconnect();
  } else {
    _m_pauseTime = static_cast<float>(Clock::realTime() - m_beginPauseTime);
    CheckOrientation();
  }
  if (isWindowsEditor()) return;
  if (!RestartMgr::Restarting()) EventSys::AddEventNow(EEventType::ApplicationPause, box(paused));
  Log::plain(concat("OnApplicationPause ", paused));
}

void GameRoot::onApplicationFocus(bool focused) {
  _m_bAppFocused = focused;
  if (isWindowsEditor()) return;
  if (!RestartMgr::Restarting()) EventSys::AddEventNow(EEventType::ApplicationFocus, box(focused));
  Log::plain(concat("OnApplicationFocus ", focused));
}

void GameRoot::onBackPressed() {
  CSCallLua::ShowPopupsWindow(TextData::GetText(kNoticeText), TextData::GetText(kQuitQuestionText),
                              &SDKManager::QuitGame, nullptr);
}

void GameRoot::onLowMemory() {
  Log::error(concat("OnLowMemory! TotalMemory:", DeviceFacts::current().systemMemory,
                    "UseMemory:", NativeUtils::GettCurrentProcessMemoryImmediately()));
  FreeUnusedMemory();
}

void GameRoot::onApplicationQuit() { EventSys::AddEventNow(EEventType::GameExit); }

void GameRoot::SetPhoneMsg(const Ptr<Object>&, const Ptr<Object>&) {
  DeviceQualityMgr::Instance()->CheckQuality([] { EventSys::AddEventNow(EEventType::UI_Msg_SetDeviceQuality); });
}

void GameRoot::CheckOrientation() {
  DeviceFacts& device = DeviceFacts::current();
  const bool isPortrait =
      device.orientation == ScreenOrientation::Portrait || device.orientation == ScreenOrientation::PortraitUpsideDown;
  if (isWindowsEditor() || !isPortrait) return;
  // The screen turns at once, then it is free to turn between the two sides.
  device.orientation = ScreenOrientation::LandscapeLeft;
  device.orientation = ScreenOrientation::Automatic;
  for (const auto side : {ScreenOrientation::Portrait, ScreenOrientation::PortraitUpsideDown,
                          ScreenOrientation::LandscapeLeft, ScreenOrientation::LandscapeRight})
    device.mayTurnTo[static_cast<int>(side)] = side >= ScreenOrientation::LandscapeLeft;
}

std::string GameRoot::GetPrefabPath(const Ptr<SceneObject>& go, Ptr<SceneObject>& prefab) {
  if (!go) return "";
  prefab = go;
  while (!prefab->component<GBInstanceComponent>() && prefab->transform()->parent())
    prefab = prefab->transform()->parent()->object();
  const Ptr<GBInstanceComponent> instance = prefab->component<GBInstanceComponent>();
  return instance ? instance->GetInstanceObj()->m_ResourcePrefabPath : "";
}

}  // namespace brelm
