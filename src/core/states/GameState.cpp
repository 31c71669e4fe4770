#include "core/states/GameState.h"

#include "actors/GameActorMgr.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/compete/CompetePlay.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/states/StateEntry.h"
#include "engine/assets/AssetStore.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/terrain/ImpostorSys.h"

namespace brelm {

// ---- The state of the level

void GameState::SetLevelStateType(ELevelStateType state, bool sendEvent) {
  LevelStates& level = Level();
  if (state != level.m_currentLevelStateType)
    level.m_lastLevelStateType = std::exchange(level.m_currentLevelStateType, state);
  if (sendEvent) EventSys::AddEvent(EEventType::SetLevelStateType, box(state));
}

bool GameState::CheckHasGameOver() {
  using enum ELevelStateType;
  switch (GetLevelStateType()) {
    case Level_PlayerDie:
    case Level_Complete:
    case Level_NPCDie:
    case Level_TimeOver:
    case Level_InWaitArea:
      return true;
    default:
      return false;
  }
}

// ---- In

void GameState::Init() {
  EventSys::AddHandler(EEventType::LevelAgain, bind(this, &GameState::HandleLevelAgain));
  EventSys::AddHandler(EEventType::SetNeedLoadingUI, bind(this, &GameState::HandleSetNeedLoadingUI));
}

void GameState::HandleSetNeedLoadingUI(const Ptr<Object>& needLoading, const Ptr<Object>& needClear) {
  needLoadingUI = unbox<bool>(needLoading);
  needClearRes = !needClear || unbox<bool>(needClear);
}

void GameState::Enter() { StateEntry::Run(EnterCheck(this)); }

Routine GameState::EnterCheck(Ptr<GameState> self) {
  while (!GameRoot::Instance()->m_initSysDone()) co_yield nextFrame;
  self->NotifyEndCreateScene();
  if (!StateEntry::IsUnderWay()) co_return;
  if (const Ptr<SceneBaseMonsterComponent> monsters = CacheLuaVariable::Shared().m_monsterComponent) {
    while (monsters->loadingProgress() != 1) {
      m_progressValue() = monsters->loadingProgress();
      co_yield nextFrame;
    }
  }
  self->BaseGameState::Enter();
}

void GameState::QuickEnter() {
  NotifyEndCreateScene();
  BaseGameState::Enter();
}

void GameState::ReEnter() {
  Leave();
  QuickEnter();
}

void GameState::NotifyEndCreateScene() {
  BaseGameState::NotifyEndCreateScene();
  EventSys::AddEventNow(EEventType::EndCreateScene, box(CacheLuaVariable::GetEnPworldMapType("SINGLEDUNGEON")));
}

// ---- Out

void GameState::Leave() {
  guard([] { BrelmWindowMgr::Instance()->ClearWindow(false); });
  guard([] { AutoBattleSys::Instance()->ResetState(); });
  guard([] { CompetePlay::Instance()->Clear(); });
  if (needLoadingUI) {
    BaseGameState::Leave();
  } else {
    guard([this] { LightLeave(); });
    guard([this] { FinishLeave(); });
  }
  needLoadingUI = true;
  GameAgainLeave();
  MapTools::LeaveScene();
}

void GameState::LightLeave() {
  GameActorMgr::Instance()->ClearAll(true);
  AttackComboMgr::Instance()->Clear();
  CombineSkillMgr::Instance()->Clear();
  SyncPeerlessSys::Instance()->ResetSyncPeerlessState();
  BuffDataMgr::Instance()->Clear();
  ImpostorSys::Instance()->Clear();
  CFightInfoSys::Instance()->Clear();
  SummonItemManager::Instance()->Clear();
  MoveCameraEvent::UnLoadYunJingTouPrefab();
  BattleSoundCtrlSys::Instance()->Clear();
  if (!needClearRes) return;
  PrefabLoaderManager::Instance()->ClearNoUse();
  AssetStore::unloadUnused();
}

void GameState::GameAgainLeave() {
  BrelmUITools::Clear();
  CombineSkillMgr::Instance()->Clear();
  SyncPeerlessSys::Instance()->ResetSyncPeerlessState();
  CFightInfoSys::Instance()->Clear();
  SummonItemManager::Instance()->Clear();
  BattleSoundCtrlSys::Instance()->Clear();
  ImpostorSys::Instance()->Clear();
  CompetePlay::Instance()->Clear();
}

// ---- Once more

void GameState::HandleLevelAgain(const Ptr<Object>& again, const Ptr<Object>&) {
  if (!unbox<bool>(again)) return;
  m_progressValue() = 0;
  StateEntry::Run(LevelAgainCoroutine(this));
}

Routine GameState::LevelAgainCoroutine(Ptr<GameState> self) {
  while (!Camera::main()) co_yield nextFrame;
  const Ptr<Camera> camera = Camera::main();
  camera->transform()->setLocalPosition({});
  camera->transform()->setLocalRotation({});
  camera->fieldOfView = 60;
  self->LevelAgainLeave();
  EndPause();
  self->Enter();
}

void GameState::LevelAgainLeave() {
  BaseGameState::LevelAgainLeave();
  GameAgainLeave();
}

}  // namespace brelm
