#include "battle/flow/SceneCardCompeteComponent.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "battle/statistics/PVPFightInfoSys.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

void SceneCardCompeteComponent::Init() {
  SceneStagedComponent::Init();
  InScene = false;
}

void SceneCardCompeteComponent::Enter() {
  EnterLogic();
  InScene = true;
  CardCompeteTeamMgr::Instance()->OnEnter();
}

void SceneCardCompeteComponent::EnterLogic() {
  m_currentTime = LockStepManager::Instance()->m_createTime;
  BeginEntry();
  StartLoading();
  InitDoors();
  StartTicking();
}

void SceneCardCompeteComponent::UpdateLogic(const VInt& deltaTime) {
  m_currentTime += deltaTime;
  if (TakeStart()) {
    CheckGameState();
    PVPFightInfoSys::Instance()->Init();
    AnnounceStart();
  }
  CardCompeteTeamMgr::Instance()->UpdateLogic(deltaTime);
}

void SceneCardCompeteComponent::Leave() {
  SceneStagedComponent::Leave();
  m_currentTime = VInt::zero;
  InScene = false;
  if (const auto& rules = CardCompeteTeamMgr::InstanceIfExists()) rules->OnLeave();
}

}  // namespace brelm
