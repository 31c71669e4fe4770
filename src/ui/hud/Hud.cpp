#include "ui/hud/Hud.h"

#include "actors/SceneActor.h"
#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "ui/hud/HeadObjectSys.h"
#include "ui/hud/MinimapPointHelper.h"

namespace brelm {
namespace {

/// No route is nil to a script.
Value routeForScripts(SceneActor* actor, int glitterID) {
  const List<Vector3> route = MinimapPointHelper::GetMiniMapRoute(actor, glitterID);
  return route.empty() ? Value() : toValue(route);
}

}  // namespace

void registerHud() {
  RegisterSystem<HeadObjectSys>();
  TypeBuilder<EnemySoldierGroupData>("EnemySoldierGroupData")
      .field("centerPos", &EnemySoldierGroupData::centerPos)
      .field("enemyCount", &EnemySoldierGroupData::enemyCount);
  TypeBuilder<MinimapPointHelper>("MinimapPointHelper")
      .field("m_enemySoldierGroupData", &MinimapPointHelper::m_enemySoldierGroupData)
      .field("m_enemyBossList", &MinimapPointHelper::m_enemyBossList)
      .function("GetGlitterDestPos", &MinimapPointHelper::GetGlitterDestPos)
      .function("GetMiniMapRoute", &routeForScripts)
      .function("GetEnemyPointData", &MinimapPointHelper::GetEnemyPointData)
      .function("GetNearEnemyCount", &MinimapPointHelper::GetNearEnemyCount);
}

}  // namespace brelm
