#include "core/states/GameStateMgr.h"

#include "actors/GameActorMgr.h"
#include "core/events/EventSys.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/files/HeadUtil.h"
#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "core/states/FreeMemory.h"
#include "core/states/GameState.h"
#include "core/states/MainCityState.h"
#include "core/states/StateEntry.h"
#include "core/time/LockStep.h"
#include "engine/device/DeviceFacts.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "map/collision/MapCollision.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "records/Codec.h"
#include "resources/LoadingSys.h"
#include "resources/ResourceMgr.h"
#include "schema/map/map_file.h"
#include "sdk/LoginSys.h"
#include "tables/TableLoader.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

// ---- Start and end

void GameStateMgr::Init() { StartLoad(); }

void GameStateMgr::StartLoad() {
  EventSys::AddHandler(EEventType::UI_Msg_LoginOut, bind(this, &GameStateMgr::HandleLoginOut));
  EventSys::AddHandler(EEventType::ChangeGameState, bind(this, &GameStateMgr::HandleEvent));
  AddGameState<GameState>();
  AddGameState<MainCityState>();
  DeviceFacts::current().neverSleeps = true;
}

template <class State>
void GameStateMgr::AddGameState() {
  const Ptr<State> state = make<State>();
  state->Init();
  m_gameStateList.add(state);
}

void GameStateMgr::Release() { OnRelease(); }

void GameStateMgr::OnRelease() {
  m_curGameState = EGameStateType::StateNone;
  m_gameStateList.clear();
  m_leaveState = nullptr;
  m_sceneName.clear();
}

Ptr<BaseGameState> GameStateMgr::GetState(EGameStateType state) const {
  for (const auto& one : m_gameStateList) {
    if (one->GetStateType() == state) return one;
  }
  return nullptr;
}

void GameStateMgr::Update() {
  try {
    if (const Ptr<BaseGameState> state = GetState(m_curGameState)) state->GameUpdate();
  } catch (const std::exception&) {
    // A state that fails now is asked again in the next frame; all of its errors would fill the log.
    if (!std::exchange(m_hasFailed, true)) Log::exception(currentError());
  }
}

// ---- A change of state

void GameStateMgr::HandleEvent(const Ptr<Object>& state, const Ptr<Object>& mapName) {
  ChangeStateForce(static_cast<EGameStateType>(toInt64(state)), toText(mapName));
}

bool GameStateMgr::ChangeStateForce(EGameStateType state, const std::string& mapName) {
  const std::string sceneName = GetSceneNameByState(state, mapName);
  // The loading screen would wait for ever for a scene without a name.
  if (sceneName.empty()) return false;
  if (m_curGameState != EGameStateType::StateNone) {
    m_leaveState = GetState(m_curGameState);
    m_needLeaveClear = true;
  }
  m_sceneName = sceneName;
  EventSys::AddEventNow(EEventType::OnStartLoadingScene);
  LoadingSys::Instance()->StartLoading(m_sceneName,
                                       [self = Ptr<GameStateMgr>(this), state] { self->EnterState(state); });
  return true;
}

std::string GameStateMgr::GetSceneNameByState(EGameStateType state, const std::string& mapName) const {
  switch (state) {
    case EGameStateType::LoginState:
      return "Login";
    case EGameStateType::CreateCharacterState:
      return "Greate";
    case EGameStateType::GuildTerritoryState:
      return "SceneShuiLianDong";
    case EGameStateType::GameState:
    case EGameStateType::MainCityState:
      return EnterMap(mapName);
    default:
      Log::error("[no handle GameStateType]" + nameOf(state));
      return "";
  }
}

std::string GameStateMgr::EnterMap(const std::string& mapName) const {
  std::string sceneName;
  const Ptr<ReqMap> map = LoadMapFile(mapName);
  if (map) CheckSplitFile(*map, sceneName);
  if (sceneName.empty()) {
    Log::error(concat(map ? "no scene in mapfile :" : "can not find mapfile :", mapName));
    return "";
  }
  MapDatas::Instance()->SetCurrentReqMap(map, mapName);
  MapCollision::Instance()->Load(map);
  return sceneName;
}

void GameStateMgr::EnterState(EGameStateType state) {
  const bool isLogin = state == EGameStateType::LoginState;
  if (!isLogin) TableLoader::Instance()->PreloadLuaTable();
  SceneShaderController::EnableLoginScene(isLogin);
  if (isLogin) {
    // Without a map there is no shared clock to wait for.
    LockStep::Current().isOn = false;
    LoginSys::Instance()->InLogin(nullptr, nullptr);
  }
  m_curGameState = state;
  m_hasFailed = false;
  if (const Ptr<BaseGameState> entered = GetState(state)) entered->Enter();
}

void GameStateMgr::ClearProgress() {
  StateEntry::End();
  if (m_leaveState) m_leaveState->ClearProgress();
}

void GameStateMgr::BeforeUnLoadScene() {
  if (m_leaveState) m_leaveState->BeforeUnLoadScene();
  MapTools::BeforeUnLoadScene();
}

void GameStateMgr::LeaveLastState() {
  if (m_leaveState) {
    m_leaveState->Leave();
  } else if (std::exchange(m_needLeaveClear, false)) {
    ClearResourceWhenNoLeaveState();
  }
}

void GameStateMgr::ClearResourceWhenNoLeaveState() {
  ResourceMgr::Clear();
  FreeUnusedMemory();
}

// ---- Logout

void GameStateMgr::HandleLoginOut(const Ptr<Object>&, const Ptr<Object>&) {
  // On the way from there to the first map it still is the state.
  const bool isOnTheWay = m_sceneName != GetSceneNameByState(EGameStateType::LoginState, "");
  if (m_curGameState == EGameStateType::LoginState && !isOnTheWay) return;
  // Else events and timers would wait for its ticks for ever.
  if (LockStep::Current().stage != ENLockStepStage::None) LockStepNetMgr::Instance()->Quit();
  ChangeStateForce(EGameStateType::LoginState);
  GameRoot::Instance()->ResetGameSys();
  ResetGameStates();
  MapTools::LeaveScene();
  GameActorMgr::Instance()->ClearAll(true);
  MapDatas::Instance()->Reset();
}

void GameStateMgr::ResetGameStates() {
  for (const auto& state : m_gameStateList) state->BaseReset();
}

// ---- Map files

Ptr<ReqMap> GameStateMgr::LoadMapFile(const std::string& mapName) {
  const bool isEditorExport = mapName == Constants::EDIT_MAP_FILE;
  const std::string path = FilePathTool::GetMapfilePath(mapName, isEditorExport);
  FileLog::Push("LoadMapFile: ", path);
  const auto bytes = FilePathTool::ReadFile(path);
  if (!bytes || bytes->empty()) return nullptr;
  int offset = 0, length = 0;
  try {
    if (isEditorExport && HeadUtil::IsContains(*bytes, offset, length))
      return decode<ReqMap>(GlobalCrypto::Decrypte(std::string_view(*bytes).substr(offset, length)));
    return decode<ReqMap>(*bytes);
  } catch (const std::exception& error) {
    throw FormatError(concat(path, " is damaged: ", error.what()));
  }
}

void GameStateMgr::CheckSplitFile(const ReqMap& map, std::string& sceneName) {
  sceneName = map.m_sceneName;
  sceneName.erase(0, sceneName.find_last_of("/\\") + 1);
  sceneName = sceneName.substr(0, sceneName.rfind('.'));
}

}  // namespace brelm
