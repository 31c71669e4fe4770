/*
 * Turns a map point into the prop that plays its part, chosen by the point's type alone. Several
 * types share one class, and that class gets nothing but the item, so whatever sets them apart
 * must be read from there. A type that is not listed gives nullptr, so callers have to test the
 * result before using it. The item itself is dereferenced at once and must not be null.
 */
#include "map/props/ScenePropFactory.h"

#include "map/MapPoint.h"
#include "map/props/climbing/SceneClimbPoint.h"
#include "map/props/climbing/SceneJumpPoint.h"
#include "map/props/kinds/SceneArea.h"
#include "map/props/kinds/SceneCollider.h"
#include "map/props/kinds/SceneDoor.h"
#include "map/props/kinds/SceneMark.h"
#include "map/props/kinds/SceneNavgationBlock.h"
#include "map/props/kinds/SceneParentNode.h"
#include "map/props/kinds/SceneRanges.h"
#include "view/camera/effects/SceneCameraEffectProp.h"

namespace brelm {

Ptr<SceneProp> ScenePropFactory::GetSceneProp(const Ptr<ReqMapItem>& item) {
  switch (typeOf(*item)) {
    case PointType::PT_Door:
      return make<SceneDoor>(item);
    case PointType::SceneTriggerCollider:
      return make<SceneCollider>(item);
    case PointType::PT_RTQiecuoBattleArea:
    case PointType::PT_RTPVPSafeArea:
    case PointType::PT_WeaponKinggPVPArea:
    case PointType::PT_CantRideRange:
    case PointType::PT_StopRideRange:
    case PointType::PT_PvpBattleField:
    case PointType::PT_AudioSource:
      return make<SceneArea>(item);
    case PointType::PT_StopRangeTrigger:
      return make<SceneStopRange>(item);
    // Such a prop names no asset and has no trigger of its own. SceneClimbComponent makes its
    // areas straight from the items and gives each its box.
    case PointType::PT_Climb:
      return make<SceneClimbPoint>(item);
    case PointType::PT_RANGE_BUFF:
    case PointType::PT_EditBuilding:
      return make<SceneRangeAreaBuff>(item);
    case PointType::PT_JumpPoint:
      return make<SceneJumpPoint>(item);
    case PointType::PT_ActorParentPoint:
      return make<SceneParentNode>(item);
    case PointType::PT_NavgationBlock:
      return make<SceneNavgationBlock>(item);
    case PointType::PT_SceneMark:
      return make<SceneMark>(item);
    case PointType::PT_RANGE_CAMERAEFFECT:
    case PointType::PT_RANGE_CAMERAEFFECT_SPHERE:
      return make<SceneCameraEffectProp>(item);
    default:
      return nullptr;
  }
}

}  // namespace brelm
