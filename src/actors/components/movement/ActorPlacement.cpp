#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/collision/ActorCollider.h"
#include "actors/components/collision/ActorColliderHelper.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/collision/ColliderExportInfo.h"
#include "schema/wire/shared_basics.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

struct Placement {
  Vector3 position, eulerAngles;
};

/// A new player has his start once.
struct FirstLogin {
  std::optional<int64_t> placedRid;
};

/// New players start around the city's first player point, not on top of each other.
Placement placeAtFirstLogin() {
  constexpr Vector3 m_firstDefaultPosition{137.67f, 30.04f, 160.95f}, m_firstDefaultEulerAngles{0, 125.21f, 0};
  const Ptr<ReqMapItem> point = MapDatas::Instance()->GetFirstMapItemOfType(PointType::PT_Player);
  if (!point) return {m_firstDefaultPosition, m_firstDefaultEulerAngles};

  Vector3 scatter;
  Random::insideUnitSphere(scatter.x, scatter.y, scatter.z);
  scatter.y = 0;
  if (!point->m_customInts.empty()) scatter.x = Random::range(0.0f, static_cast<float>(point->m_customInts[0]));
  processState<FirstLogin>().placedRid = CAccMgr::Instance()->RID;
  EventSys::AddEvent(EEventType::NeedSendPlayerPosition);
  return {vectorOf(point->m_position) + scatter, vectorOf(point->m_rotation)};
}

/// In the main city the player's hero is where he was last.
Placement placementOf(const CreateActorParam& param) {
  Placement place{param.m_position, param.m_rotation};
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) || !GameActorMgrHelper::CheckIsHeroCard(param.m_SerialID))
    return place;

  CAccMgr& account = *CAccMgr::Instance();
  if (account.m_isPlayerFirstLogin && processState<FirstLogin>().placedRid != account.RID) return placeAtFirstLogin();
  if (account.LastPos) {
    place.position = account.LastPosition() / 100;
    account.LastPos = nullptr;
  } else if (GameActorMgr::Instance()->m_hasLastHeroMainCityPos) {
    place.position = GameActorMgr::Instance()->m_lastHeroMainCityPos();
  }
  return place;
}

/// A shape as it was exported, at the actor's size. Without a record it is a circle of 0.5.
class ShapePlan {
 public:
  ShapePlan(const ColliderExportInfo* record, const Vector3& scale) {
    m_isCapsule = record && record->m_colliderType == ActorColliderType::Capsule;
    if (m_isCapsule || (record && record->m_colliderType == ActorColliderType::Sphere)) {
      m_radius = VInt::Raw(record->m_param0) * scale.x;
    }
    if (!m_isCapsule) return;
    m_length = VInt::Raw(record->m_param1) * scale.z;
    if (!record->m_haveOffset) return;
    m_offsetX = VInt::Raw(record->m_offsetX) * scale.x;
    m_offsetZ = VInt::Raw(record->m_offsetZ) * scale.z;
  }

  VInt ActorRadius() const { return VInt::Max(m_radius, m_length / 2); }

  Ptr<ActorColliderBase> Build() const {
    if (!m_isCapsule) {
      const auto circle = ActorColliderBase::GetActorColliderFromPool<ActorColliderCircular>();
      circle->Init(m_radius);
      return circle;
    }
    const auto capsule = ActorColliderBase::GetActorColliderFromPool<ActorColliderCapsule>();
    capsule->Init(m_radius, m_length, m_offsetX, m_offsetZ);
    return capsule;
  }

 private:
  bool m_isCapsule;
  VInt m_radius = VInt::PointFive, m_length, m_offsetX, m_offsetZ;
};

}  // namespace

void ActorMoveComponent::InitData(const Ptr<CreateActorParam>& data) {
  const Placement place = placementOf(*data);
  PositionComponent->SetPostion(place.position, true);
  SetRotation(place.eulerAngles, true);
  InitColliderData(as<MonsterData>(data->m_creatureData).get(), data->m_scale);
  SceneActorCompositeComponent::InitData(data);
}

void ActorMoveComponent::InitColliderData(const MonsterData* monsterData, const Vector3& scale) {
  const auto* record =
      monsterData ? ActorColliderHelper::Instance()->GetMonsterColliderInfo(monsterData->m_ID) : nullptr;
  const ShapePlan plan(record, scale);
  m_isTrigger = record && record->m_isTrigger;
  SetRadius(plan.ActorRadius());

  const auto build = [&](const VInt3& position, const VInt3& forward) {
    const Ptr<ActorColliderBase> shape = plan.Build();
    shape->UpdateData(position, forward);
    shape->InitActorInfo(m_OwnerActor->GetSceneActorType(), GetOwner()->attrCompCamp());
    return shape;
  };
  StoreColliders();
  if (LockStep::IsOn()) m_colliderLogic = build(GetLogicPosition(), RotationComponent->GetLogicForword());
  const SharedLogic::ForTheView onlySeen;
  m_collider = build(PositionComponent->GetPositionVInt(), RotationComponent->GetViewForwordVInt());
}

void ActorMoveComponent::StoreColliders() {
  ActorColliderBase::StoreActorCollider(std::exchange(m_collider, nullptr));
  ActorColliderBase::StoreActorCollider(std::exchange(m_colliderLogic, nullptr));
}

}  // namespace brelm
