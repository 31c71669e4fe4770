#include "combat/damage/specials/TroopAttributes.h"

#include <ranges>

#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/MoveTypes.h"
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/NoPlayerDamageTrick.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "engine/math/Vector3.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/random/RandomMgr.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"

namespace brelm {
namespace {

struct CavalryTuning {
  int m_rushHitQuality = ConstantsData::GetIntValue(2008095), m_rushHitDamageID = ConstantsData::GetIntValue(2008096);
  VInt m_rushHitInterval = ConstantsData::GetThousandthsVInt(2008097);
  int m_intoScareHitTimes = ConstantsData::GetIntValue(2008098),
      m_intoScareDamageID = ConstantsData::GetIntValue(2008099);
};

constexpr char kEliteMarker[] = "fx_zengyuan";

Ptr<ReqVector3> pointVector(const Vector3& vector) {
  const Ptr<ReqVector3> record = make<ReqVector3>();
  record->x = vector.x;
  record->y = vector.y;
  record->z = vector.z;
  return record;
}

}  // namespace

void CavalryAttribute::AttrInit() {
  const CavalryTuning& tuning = processState<CavalryTuning>();
  m_rushHitCount = 0;
  m_damageTrick = make<NoPlayerDamageTrick>();
  m_damageTrick->OnEnable();
  m_damageTrick->Init(
      m_actor, tuning.m_rushHitDamageID, tuning.m_rushHitInterval, tuning.m_rushHitQuality, -1,
      [rider = m_actor] { return rider && rider->attributeComponent->m_moveData.m_moveType() == EMoveType::Run; },
      weakly(this, &CavalryAttribute::OnHitActors));
}

void CavalryAttribute::Update(VInt deltaTime) { Ptr<NoPlayerDamageTrick>(m_damageTrick)->Update(deltaTime); }

void CavalryAttribute::OnHitActors(const List<SceneActor*>& victims) {
  const CavalryTuning& tuning = processState<CavalryTuning>();
  m_rushHitCount += victims.count();
  if (m_rushHitCount < tuning.m_intoScareHitTimes) return;
  m_rushHitCount = 0;
  m_actor->TryChangeState(DamageEvent(HurtInfo::Between(
      m_actor, m_actor, CAttackedInfo::OfDamageRow(tuning.m_intoScareDamageID, m_actor->attributeComponent.get()))));
}

void AddMemberEliteAttribute::AttrInit() {
  m_point = m_actor->m_reqMapItem;
  m_lastAddTime = VInt::negativeOne;
  m_memActors.clear();
  EventSys::AddHandler(EEventType::SceneMonsterDeath, bind(this, &AddMemberEliteAttribute::OnMemberDeath));
}

void AddMemberEliteAttribute::OnInst() {
  if (!ModelRoot()) return;
  m_headFx = ModelRoot()->find(kEliteMarker);
  if (m_headFx) return m_headFx->object()->setActive(true);

  const InitializeInstanceCallback arrive = [self = LifePtr<AddMemberEliteAttribute>(this)](
                                                const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!instance || !instance->m_GameObject) return;
    if (!self || !self->ModelRoot() || self->m_headFx) return ResourceMgr::DestroyInstance(instance);
    const Ptr<Transform> marker = self->m_headFx = instance->m_GameObject->transform();
    marker->object()->setName(kEliteMarker);
    marker->setParent(self->ModelRoot());
    marker->setLocalPosition({0, 2, 0});
    marker->setLocalRotation({});
    marker->setLocalScale(Vector3::one);
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_MapElement, kEliteMarker, arrive);
}

void AddMemberEliteAttribute::Update(VInt) {
  const int missing = m_point->AddMemNum - m_memActors.count();
  if (missing > 0 && !m_point->m_customInts.empty() &&
      ActorClock::Now() - m_lastAddTime >= VInt(m_point->AddMemInterval))
    AddMembers(missing);
}

void AddMemberEliteAttribute::AddMembers(int count) {
  const VInt3 forward = m_actor->GetLogicForward();
  List<VInt3> places;
  SceneRendezvousTrigger::CalcPos(forward, m_actor->GetLogicPosition(), m_actor->moveComponent->radius() * 2, count,
                                  places);
  for (const VInt3& place : places | std::views::take(count)) {
    const Ptr<ReqMapItem> point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Monster);
    point->m_id = m_point->m_customInts[RandomMgr::Instance()->GetRandom(0, m_point->m_customInts.count(), true)];
    point->m_miniMapGroup = m_point->m_miniMapGroup;
    point->m_scale = pointVector(Vector3::one);
    point->m_position = pointVector(place.vec3());
    point->m_rotation = pointVector(forward.vec3());
    if (const SceneActor* member = GameActorMgrHelper::Instance()->InitNewMonster(point))
      m_memActors.add(member->m_SerialID);
  }
  m_lastAddTime = ActorClock::Now();
}

void AddMemberEliteAttribute::OnMemberDeath(const Ptr<Object>& actor, const Ptr<Object>&) {
  if (const auto member = as<SceneActor>(actor)) m_memActors.remove(member->m_SerialID);
}

void AddMemberEliteAttribute::OnRelease() {
  if (m_headFx) ResourceMgr::DestroyInstance(m_headFx->object());
  m_headFx = nullptr;
  m_point = nullptr;
  EventSys::RemoveHander(this);
}

}  // namespace brelm
