#include "core/states/BaseGameState.h"

#include "actors/GameActorMgr.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "ai/BehaviorUpdateManager.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/damage/HitFxMgr.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/SkillSys.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/states/FreeMemory.h"
#include "core/states/StateEntry.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "core/time/TimerSys.h"
#include "lua/CacheLuaVariable.h"
#include "map/AdditiveSceneMgr.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "resources/ResourceMgr.h"
#include "ui/hud/HeadObjectSys.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/terrain/ImpostorSys.h"

namespace brelm {

void BaseGameState::Enter() {
  m_progressValue() = 1;
  TimerSys::Instance()->AddFrameEvtByLeftFrame([](int) { EventSys::AddEvent(EEventType::CloseSceneLoading); }, 1);
  AdditiveSceneMgr::Instance()->ResetCurScene();
}

void BaseGameState::NotifyEndCreateScene() {
  CacheLuaVariable::PreEndCreateSceneInit();
  // Else events and timers would wait for its ticks for ever.
  if (!LockStep::IsOn()) LockStepNetMgr::Instance()->OnOwnMap();
  AutoBattleSys::Instance()->HandleSetCanAutoBattle();
}

void BaseGameState::LevelAgainLeave() {
  SceneActorShowCtrlSys::Instance()->Reset();
  AutoBattleSys::Instance()->ResetState();
  m_progressValue() = 0;
}

void BaseGameState::Leave() {
  guard([this] {
    MonsterWeaponRule::ClearContorllerNameCache();
    AutoBattleSys::Instance()->ResetState();
    LevelAgainLeave();
    ClearSystems();
    ResourceMgr::Clear();
    FreeUnusedMemory();
  });
  guard([this] {
    FinishLeave();
    HeadObjectSys::Instance()->ClearHeadNames();
    BehaviorUpdateManager::Instance()->LeaveScene();
  });
}

void BaseGameState::ClearSystems() {
  GameActorMgr::Instance()->ClearAll(true);
  SkillSys::Instance()->Clear();
  BuffDataMgr::Instance()->Clear();
  AttackComboMgr::Instance()->Clear();
  CombineSkillMgr::Instance()->Clear();
  SyncPeerlessSys::Instance()->ResetSyncPeerlessState();
  ImpostorSys::Instance()->Clear();
  CFightInfoSys::Instance()->Clear();
  SummonItemManager::Instance()->Clear();
  MoveCameraEvent::UnLoadYunJingTouPrefab();
  BattleSoundCtrlSys::Instance()->Clear();
  AdditiveSceneMgr::Instance()->ReleaseAdditiveScene();
  HitFxMgr::Instance()->Clear();
}

void BaseGameState::EndPause() {
  // A pause restores the scale that it found: it has to end before the scale goes back to normal.
  EventSys::AddEventNow(EEventType::GamePause, box(false));
  TimeScaleSys::Instance()->SetTimeScale({.m_scaleType = TimeScaleType::GameState, .m_tsTypeState = TSTypeState::Set});
  GameActorMgr::Instance()->EnableAI = true;
}

void BaseGameState::FinishLeave() {
  EndPause();
  StateEntry::End();
  m_progressValue() = 0;
  EventSys::AddEventNow(EEventType::LeaveStateFinish, box(GetStateType()));
}

}  // namespace brelm
