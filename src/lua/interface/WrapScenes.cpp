#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/states/BaseGameState.h"
#include "engine/scene/Scene.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "resources/LoadingSys.h"
#include "resources/loaders/SceneLoaderManager.h"
#include "view/audio/AudioSys.h"

/// Scenes, the progress of loading, the change of maps.
namespace brelm {
namespace {

void ReplaceActiveScene(const std::string& sceneName) {
  const Ptr<SceneLoaderManager> loader = SceneLoaderManager::Instance();
  loader->UnloadSceneAsync(SceneSet::active()->name());
  loader->LoadSceneAsync(sceneName, [](auto&&...) {}, /*isSingle=*/false, /*needSetActive=*/true);
}

void ResetWhenChangeMap() {
  CacheLuaVariable::BeforeChangeScene();
  AudioSys::Instance()->ResetGroupsVolume();
  AudioSys::Instance()->ClearPlayingMusic();
  CFightInfoSys::Instance()->resetFightType();
}

void SwitchObjGroup(const std::string& destName, const std::string& groupName) {
  const Ptr<SceneObject> owner = destName.empty() ? nullptr : SceneObject::find(destName);
  if (!owner) return;
  const Ptr<Transform> group = groupName.empty() ? owner->transform() : owner->transform()->find(groupName);
  if (group) group->object()->setActive(!group->object()->activeSelf());
}

void RefreshDamageCheckID(CardTeamType teamType) {
  const List<int> cards = CSCallLua::PlayTeamMgr_GetCurTeamCardIDList();
  const List<int> assists = CSCallLua::TacticalSystem_GetAssistCardsForCombine(teamType);
  BattleContextMgr::Instance()->RefreshDamageCheck(cards, assists, CacheLuaVariable::Shared().m_currentGamePlayID);
}

}  // namespace

void registerWrapScenes(WrapBuilder& wrapSys) {
  wrapSys.function("LoadScene", &ReplaceActiveScene)
      .function("ResetWhenChangeMap", &ResetWhenChangeMap)
      .function("IsLoadSceneComplete", &LoadingSys::m_loadSceneComplete)
      .function("SetLoadSceneComplete", &LoadingSys::SetLoadSceneComplete)
      .function("GetProgressFromScene", &LoadingSys::GetLoadingProgress)
      .function("GetProgressFromGameState", &BaseGameState::ProgressValue)
      .function("SwitchObjGroup", &SwitchObjGroup)
      .function("RefreshDamageCheckID", &RefreshDamageCheckID);
}

}  // namespace brelm
