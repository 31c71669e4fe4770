#include "battle/Battle.h"
#include "battle/city/SceneSyncComponent.h"
#include "battle/idle/IdleBattleConfig.h"
#include "battle/idle/IdleBattleEnemyController.h"
#include "battle/idle/IdleBattlePlayerController.h"
#include "battle/idle/IdleBattleSceneManager.h"
#include "battle/sandtable/SkipPlayableTrack.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

namespace {

/// Marks where the sand table's grid is projected from.
class HexgonProjectorRender : public Component {};

void registerIdleBattle() {
  using Hero = IdleBattlePlayerConfig;
  using Enemy = IdleBattleEnemyConfig;
  TypeBuilder<Hero>("IdleBattlePlayerConfig")
      .field("m_idleTimeRange", &Hero::m_idleTimeRange)
      .field("m_pos", &Hero::m_pos)
      .field("m_euler", &Hero::m_euler);
  TypeBuilder<Enemy>("IdleBattleEnemyConfig")
      .field("m_monsterID", &Enemy::m_monsterID)
      .field("m_waitTimeRange", &Enemy::m_waitTimeRange)
      .field("m_startDelay", &Enemy::m_startDelay)
      .field("m_maxHitCnt", &Enemy::m_maxHitCnt)
      .field("m_posList", &Enemy::m_posList);
  registerComponent<IdleBattleConfig>("IdleBattleConfig")
      .field("m_playerConfigList", &IdleBattleConfig::m_playerConfigList)
      .field("m_enemyConfigList", &IdleBattleConfig::m_enemyConfigList);
  registerComponent<IdleBattleSceneObserveMono>("IdleBattleSceneObserveMono");
  registerComponent<IdleBattlePlayerController>("IdleBattlePlayerController")
      .readOnly("m_cardID", &IdleBattlePlayerController::m_cardID);
  registerComponent<IdleBattleEnemyController>("IdleBattleEnemyController")
      .property("m_curState", &IdleBattleEnemyController::m_curState);
}

}  // namespace

void registerSideModes() {
  registerComponent<HexgonProjectorRender>("HexgonProjectorRender");
  TypeBuilder<SkipPlayableTrack>("SkipPlayableTrack").base<TimelineTrack>();
  TypeBuilder<SkipPlayableAsset>("SkipPlayableAsset").base<TimelineClip>();
  TypeBuilder<SceneSyncComponent>("SceneSyncComponent")
      .base<BaseSceneComponent>()
      .property("needSyncHeroPos", &SceneSyncComponent::needSyncHeroPos, &SceneSyncComponent::SetNeedSyncHeroPos)
      .method("SetNeedSend", &SceneSyncComponent::SetNeedSend);
  registerIdleBattle();
}

}  // namespace brelm
