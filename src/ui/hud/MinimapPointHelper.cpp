#include "ui/hud/MinimapPointHelper.h"

#include <algorithm>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/GameTime.h"
#include "engine/math/Bounds.h"
#include "engine/navigation/Navigation.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"

namespace brelm {
namespace {

constexpr int kRouteSpacingConstant = 2000169;
constexpr float kShortestRoute = 8;
/// Which of a guiding point's numbers names its monster.
constexpr int kGlitterMonsterIndex = 5;

struct MinimapEnemies {
  Ptr<MinimapPointHelper> mapPointHelper = make<MinimapPointHelper>();
  int lastFetchEnemyDataFrameCount = 0;
};

}  // namespace

Vector3 MinimapPointHelper::GetGlitterDestPos(int glitterID) {
  const Ptr<ReqMapItem> point = MapDatas::Instance()->GetMiniPointByID(glitterID);
  if (!point) return Vector3::zero;
  if (point->m_customInts.count() > kGlitterMonsterIndex) {
    for (SceneActor* monster :
         GameActorMgr::Instance()->GetActorsByMonsterID(point->m_customInts[kGlitterMonsterIndex])) {
      if (monster->IsInSight() && monster->viewComponent && monster->viewComponent->layer() == LayerConstants::Enemy())
        return monster->GetPosition();
    }
  }
  return vectorOf(point->m_position);
}

List<Vector3> MinimapPointHelper::GetMiniMapRoute(SceneActor* actor, int glitterID) {
  if (!actor || !actor->viewComponent) return {};
  const Vector3 source = actor->GetPosition(), target = GetGlitterDestPos(glitterID);
  if (Vector3::distance(source, target) < kShortestRoute) return {};
  const float spacing = ConstantsData::GetThousandths(kRouteSpacingConstant);
  List<Vector3> corners = Navigation::path(source, target).corners;
  corners.add(target);
  List<Vector3> route{source};
  for (const Vector3& corner : corners) {
    const Vector3 from = route.back(), way = corner - from;
    for (float steps = 1; spacing > 0 && steps * spacing < way.length(); ++steps)
      route.add(from + way.normalized() * (steps * spacing));
    route.add(corner);
  }
  return route;
}

Ptr<MinimapPointHelper> MinimapPointHelper::GetEnemyPointData(CampType campType) {
  MinimapEnemies& found = processState<MinimapEnemies>();
  const int frame = GameTime::Shared().m_frameCount;
  if (std::exchange(found.lastFetchEnemyDataFrameCount, frame) == frame) return found.mapPointHelper;
  found.mapPointHelper->m_enemySoldierGroupData.clear();
  found.mapPointHelper->m_enemyBossList.clear();
  const auto& actors = GameActorMgr::InstanceIfExists();
  if (!actors) return nullptr;
  found.mapPointHelper->Gather(actors->GetEnemys(campType));
  return found.mapPointHelper;
}

void MinimapPointHelper::Gather(const List<SceneActor*>& enemies) {
  constexpr MonsterTypeEnum kChests[] = {MonsterTypeEnum::Item, MonsterTypeEnum::RewardBox, MonsterTypeEnum::Drop};
  struct Group {
    Bounds ground;
    int count;
  };
  OrderedMap<int, Group> groups;
  for (SceneActor* enemy : enemies) {
    const MonsterData* data = enemy->GetMonsterData().get();
    if (!data) continue;
    if (data->m_quality == Constants::BOSS_MIN_QUALITY || data->m_quality == Constants::ELITE_MIN_QULITY) {
      m_enemyBossList.add(enemy);
    } else if (data->m_miniMapGroup >= 0 && !enemy->IsDead() && std::ranges::count(kChests, data->m_type) == 0) {
      const Vector3 place(enemy->GetPosition().x, 0, enemy->GetPosition().z);
      groups.add(data->m_miniMapGroup, {{place, Vector3::zero}, 0});
      Group& group = groups.at(data->m_miniMapGroup);
      group.ground.encapsulate(place);
      ++group.count;
    }
  }
  for (const auto& [id, group] : groups) m_enemySoldierGroupData.add({group.ground.center, group.count});
}

int MinimapPointHelper::GetNearEnemyCount(float x, float, float z, float radius) {
  int count = 0;
  for (const auto& [centre, enemies] : processState<MinimapEnemies>().mapPointHelper->m_enemySoldierGroupData) {
    if (Vector2(centre.x - x, centre.z - z).lengthSquared() <= radius * radius) count += enemies;
  }
  return count;
}

}  // namespace brelm
