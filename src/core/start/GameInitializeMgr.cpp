#include "core/start/GameInitializeMgr.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "ai/BehaviorUpdateManager.h"
#include "engine/trees/BehaviourWorkspace.h"
#include "resources/PathUtils.h"
#include "ui/hud/HeadObjectSys.h"
#include "view/lighting/SceneFogController.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void GameInitializeMgr::Init() {
  SetUpBehaviorWorkspace();
  BehaviorUpdateManager::Instance()->Init();
  SceneFogController::Shared().checkFogAreaActive = &GameInitializeMgr::CheckFogAreaActive;
}

void GameInitializeMgr::SetUpBehaviorWorkspace() {
  BehaviourWorkspace& workspace = BehaviourWorkspace::get();
  workspace.metaFile = PathUtils::GetHotUpdateStreamingAssetsResPath("/BT/meta/trvn.xml");
  workspace.executesAgents = false;
  workspace.format = BehaviourWorkspace::Format::Code;
  workspace.isLogging = false;
  workspace.isSocketOpen = false;
}

void GameInitializeMgr::Release() {
  if (const auto& trees = BehaviorUpdateManager::InstanceIfExists()) trees->OnRelease();
}

void GameInitializeMgr::Clear() {
  HeadObjectSys::Instance()->ClearHeadNames();
  QualitySys::Instance()->Clear();
}

bool GameInitializeMgr::CheckFogAreaActive(const Ptr<SceneObject>& go) {
  const BaseSceneActor* actor = GameActorMgr::Instance()->GetActorByGameObject(go);
  return actor && actor->m_isHero();
}

}  // namespace brelm
