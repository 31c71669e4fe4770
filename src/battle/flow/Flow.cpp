/*
 * Describes the battle flow components to the type registry under text names, together with their
 * base types and chosen members. registerFlow runs the two helpers and then adds the remaining
 * components. An entry for a member pairs a text name with a member pointer: the compiler checks
 * the pointer but not the text, so renaming a member leaves the registered name as it was until
 * the text is changed too.
 */
#include "battle/Battle.h"
#include "battle/flow/SceneBattleGuideComponent.h"
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/flow/SceneCardCompeteComponent.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "battle/flow/SceneMultiPlayerComponent.h"
#include "battle/flow/SceneSinglePlayerComponent.h"
#include "battle/flow/SceneTimeCountDownComponent.h"
#include "engine/base/TypeRegistry.h"
#include "schema/map/map_file.h"

namespace brelm {

namespace {

// The shared bases go in before the modes that name them as base. Members listed here belong to
// the common flow and are not repeated for the modes below.
void registerFlowBases() {
  using Flow = SceneBaseMonsterComponent;
  TypeBuilder<Flow>("SceneBaseMonsterComponent")
      .base<BaseSceneComponent>()
      .field("m_state", &Flow::m_state)
      .property("loadingProgress", &Flow::loadingProgress)
      .property("m_reqmap", &Flow::m_reqmap)
      .method("UpdateLoadingProgress", &Flow::UpdateLoadingProgress)
      .method("getCurrentState", &Flow::getCurrentState)
      .method("NextState", &Flow::NextState)
      .method("NextPass", &Flow::NextPass)
      .method("SkipState", &Flow::SkipState)
      .method("MapItemsAtState", &Flow::MapItemsAtState)
      .method("ArrowTarget", &Flow::ArrowTarget)
      .method("GetRandomBossItems", &Flow::GetRandomBossItems)
      .method("SetBossRandomIDlist", &Flow::SetBossRandomIDlist)
      .method("InitGameData", &Flow::InitGameData)
      .method("InitGameScene", &Flow::InitGameScene)
      .method("InSceneOver", &Flow::InSceneOver)
      .method("InitCamera", &Flow::InitCamera);
  TypeBuilder<SceneModeComponent>("SceneModeComponent")
      .base<Flow>()
      .method("UpdateLogic", &SceneModeComponent::UpdateLogic)
      .method("CheckGameState", &SceneModeComponent::CheckGameState);
}

void registerFlowModes() {
  using Single = SceneSinglePlayerComponent;
  using GuildBoss = SceneGuildBossBattleComponent;
  TypeBuilder<Single>("SceneSinglePlayerComponent")
      .base<SceneModeComponent>()
      .field("m_curLevelMonsterList", &Single::m_curLevelMonsterList)
      .property("EnemyCount", &Single::EnemyCount)
      .method("GetEnemyCount", &Single::GetEnemyCount)
      .method("HandleSceneFinish", &Single::HandleSceneFinish);
  // It registers no members of its own, only its place under SceneModeComponent.
  TypeBuilder<SceneMultiPlayerComponent>("SceneMultiPlayerComponent").base<SceneModeComponent>();
  TypeBuilder<GuildBoss>("SceneGuildBossBattleComponent")
      .base<SceneModeComponent>()
      .field("InScene", &GuildBoss::InScene)
      .method("AddBuffItem", &GuildBoss::AddBuffItem)
      .method("UpdateBossHp", &GuildBoss::UpdateBossHp);
  // InScene is registered per mode, here and for the guild boss, since neither shared base lists
  // it.
  TypeBuilder<SceneCardCompeteComponent>("SceneCardCompeteComponent")
      .base<SceneModeComponent>()
      .field("InScene", &SceneCardCompeteComponent::InScene);
  TypeBuilder<SceneBattlePvPComponent>("SceneBattlePvPComponent")
      .base<SceneModeComponent>()
      .method("GetResourceScoreByCamp", &SceneBattlePvPComponent::GetResourceScoreByCamp);
  // A record without a base type: only its fields are described.
  TypeBuilder<StrongHoldUpdateData>("StrongHoldUpdateData")
      .field("m_occupiesProgress", &StrongHoldUpdateData::m_occupiesProgress)
      .field("m_holdOwner", &StrongHoldUpdateData::m_holdOwner)
      .field("m_curHoldResource", &StrongHoldUpdateData::m_curHoldResource)
      .field("m_bluePlayerEnterCnt", &StrongHoldUpdateData::m_bluePlayerEnterCnt)
      .field("m_redPlayerEnterCnt", &StrongHoldUpdateData::m_redPlayerEnterCnt);
}

}  // namespace

void registerFlow() {
  registerFlowBases();
  registerFlowModes();
  // These two name BaseSceneComponent as their base directly, bypassing the flow bases, so the
  // state and loading members above are not registered for them.
  TypeBuilder<SceneTimeCountDownComponent>("SceneTimeCountDownComponent").base<BaseSceneComponent>();
  TypeBuilder<SceneBattleGuideComponent>("SceneBattleGuideComponent").base<BaseSceneComponent>();
}

}  // namespace brelm
