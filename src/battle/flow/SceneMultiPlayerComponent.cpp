#include "battle/flow/SceneMultiPlayerComponent.h"
#include "battle/Fight.h"
#include "battle/display/ShowOptimizeSys.h"
#include "resources/preload/PreLoadJob.h"

namespace brelm {

void SceneMultiPlayerComponent::EnterLogic() {
  BeginEntry();
  StartLoading();
  StartTicking();
}

Routine SceneMultiPlayerComponent::InitGameSceneCor() {
  m_loadProgress = 0.01f;
  co_yield nextFrame;
  for (const Ptr<PreLoadJob> job = Preload(); !job->IsFinish();) {
    m_loadProgress = 0.97f * job->Progress() + 0.01f;
    co_yield nextFrame;
  }
  co_yield nextFrame;
  m_loadProgress = 0.98f;
  co_yield nextFrame;
  m_isLoadedPlayer = false;
  FinishLoading();
}

void SceneMultiPlayerComponent::UpdateLogic(const VInt&) {
  if (!TakeStart()) return;
  if (Fight::Map().m_propComponent) CheckGameState();
  AnnounceStart();
}

void SceneMultiPlayerComponent::Leave() {
  SceneModeComponent::Leave();
  if (const auto& optimizer = ShowOptimizeSys::InstanceIfExists()) optimizer->Release();
}

}  // namespace brelm
