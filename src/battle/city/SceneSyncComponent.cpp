#include "battle/city/SceneSyncComponent.h"

#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/Fight.h"
#include "core/events/EventArg.h"
#include "engine/scene/Clock.h"
#include "lua/calls/CityCalls.h"
#include "map/collision/MapHeightDataUtil.h"
#include "map/paths/AStarFindPath.h"
#include "net/CNetSys.h"
#include "schema/enums/CS_CMD.h"
#include "schema/tables/npcs.h"
#include "schema/tables/shared_records.h"
#include "schema/wire/envelope.h"
#include "schema/wire/main_city.h"

namespace brelm {

namespace {

constexpr float kSampleSeconds = 1, kSendSeconds = 3;
constexpr int kWireUnits = 100;
constexpr float kNearTarget = 0.1f;

std::optional<Vector3> dungeonEntrance() {
  const auto gate = Fight::Row<ResNPCList>(CSCallLua::GetMainCityTransfertID());
  if (!gate || gate->bornPos.empty()) return std::nullopt;
  return Vector3(gate->bornPos[0]->x, gate->bornPos[0]->y, gate->bornPos[0]->z);
}

template <class Message>
Ptr<Message> onWire(const Vector3& place) {
  const auto message = make<Message>();
  message->x = truncateTo<int>(place.x);
  message->y = truncateTo<int>(place.y);
  message->z = truncateTo<int>(place.z);
  return message;
}

/// In whole units.
template <class Message>
Vector3 offWire(const Message& place) {
  const auto whole = [](int hundredths) { return static_cast<float>(hundredths / kWireUnits); };
  return {whole(place.x), whole(place.y), whole(place.z)};
}

/// Another player, if he may be seen both where he is and where he goes.
SceneActor* visibleWalker(int64_t id, const Vector3& target) {
  SceneActor* actor = Fight::ActorByID(id);
  if (!actor || actor->m_isHero()) return nullptr;
  const auto isShown = [](const Vector3& place) {
    return CSCallLua::CheckShowActorByAreaType(MapHeightDataUtil::Instance()->GetPosAreaType(VInt3(place)));
  };
  return !isOnMap(MapKind::MAINCITY) || (isShown(actor->GetPosition()) && isShown(target)) ? actor : nullptr;
}

void runAlong(SceneActor& actor, const List<VInt3>& way) {
  // While his mount loads he cannot walk, and would stay behind.
  if (actor.mountComponent && actor.mountComponent->bLoadingMountModel()) return actor.SetPosition(way.back().vec3());
  NavEvent& order = NavEvent::Default();
  order.m_IsMutiPos = order.m_isAStarNav = true;
  order.m_desPosList = way;
  order.m_moveType = EMoveType::Run;
  order.m_stopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;
  actor.TryChangeState(order);
}

}  // namespace

// ---- Life

void SceneSyncComponent::Init() {
  BaseSceneComponent::Init();
  CNetSys::RegisterMsgHandler(CS_CMD::SC_LOGIC_CMD_VIEW_MOVE_NOTIFY, weakly(this, &SceneSyncComponent::OnPlayerMove));
  EventSys::AddHandler(EEventType::NeedSendPlayerPosition, weakly(this, [this](EventArg, EventArg) { SendNow(); }));
  EventSys::AddHandler(EEventType::MapPlayer_Leave_Enter_Move,
                       weakly(this, &SceneSyncComponent::OnPlayer_Leave_Enter_Move));
}

void SceneSyncComponent::Release() {
  CNetSys::UnRegisterMsgHandler(CS_CMD::SC_LOGIC_CMD_VIEW_MOVE_NOTIFY, weakly(this, &SceneSyncComponent::OnPlayerMove));
  EventSys::RemoveHander(this);
}

void SceneSyncComponent::Enter() {
  m_syncMoveTimer = 0;
  m_lastPos = Vector3::zero;
  m_needSyncHeroPos = true;
  m_hasLeft = false;
}

void SceneSyncComponent::Leave() {
  if (m_needSyncHeroPos && isOnMap(MapKind::MAINCITY)) SendNow();
  SetNeedSyncHeroPos(false);
  m_hasLeft = true;
}

void SceneSyncComponent::SetNeedSyncHeroPos(bool isNeeded) {
  m_needSyncHeroPos = isNeeded;
  if (!isNeeded) m_lastPosList.clear();
}

// ---- The hero

void SceneSyncComponent::Update() {
  if (!m_needSyncHeroPos) return;
  CollectionPos();
  SyncMove();
}

void SceneSyncComponent::SendNow() {
  SetNeedSend();
  Update();
}

void SceneSyncComponent::CollectionPos() {
  m_posTimer += Clock::delta();
  if (m_posTimer < kSampleSeconds && !m_justNeedSend) return;
  m_posTimer = 0;
  const SceneActor* hero = Fight::Hero();
  if (!hero || !hero->moveComponent) return;
  Vector3 place = hero->GetPosition();
  // The server puts him back where he was last: in the way out, he would leave the city again at once.
  const float zone = ConstantsData::GetValue(EnumConstants::Near_NpcOrCityExit);
  if (const auto entrance = dungeonEntrance(); entrance && (place - *entrance).lengthSquared() <= zone) {
    if (!m_justNeedSend) return;
    place = *entrance + Vector3::forward * zone;
  }
  m_lastPosList.add(place * kWireUnits);
}

void SceneSyncComponent::SyncMove() {
  if (Fight::IsLockStep()) return m_lastPosList.clear();
  m_syncMoveTimer += Clock::delta();
  if (m_syncMoveTimer < kSendSeconds && !m_justNeedSend) return;
  m_syncMoveTimer = 0;
  const List<Vector3> path = std::exchange(m_lastPosList, {});
  const bool hasMoved =
      std::ranges::any_of(path, [this](const Vector3& place) { return (place - m_lastPos).lengthSquared() > 0.01f; });
  if ((!std::exchange(m_justNeedSend, false) && !hasMoved) || path.empty()) return;

  const auto body = make<CSPackageBody>();
  body->viewMoveReq = onWire<CSActivityViewMove>(m_lastPos = path.back());
  for (const Vector3& place : path) body->viewMoveReq->path.add(onWire<ViewPosition>(place));
  CNetSys::SendNetMsg(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE, body, nullptr, nullptr, /*canAbandon=*/true);
}

// ---- The others

void SceneSyncComponent::OnPlayerMove(const Ptr<SCPackage>& push) {
  const Ptr<SCActivityViewMove> move = push->body ? push->body->viewMoveRsp : nullptr;
  if (m_hasLeft || !move || (push->head && push->head->errno_ != 0)) return;
  SceneActor* actor = visibleWalker(move->rid, offWire(*move));
  if (!actor) return;
  if (!actor->IsInSight()) actor->SetPosition(offWire(*move));
  if (move->path.empty()) return;
  runAlong(*actor,
           AStarFindPath::Instance()->FindPath(VInt3(actor->GetPosition()), VInt3(offWire(*move->path.back()))));
}

void SceneSyncComponent::OnPlayer_Leave_Enter_Move(const Ptr<Object>& actorID, const Ptr<Object>& position) {
  const auto id = argNumber(actorID);
  if (m_hasLeft || !isOnMap(MapKind::MAINCITY) || !id || !holds<Vector3>(position)) return;
  const Vector3 target = unbox<Vector3>(position) / kWireUnits;
  SceneActor* actor = visibleWalker(*id, target);
  if (!actor || !actor->moveComponent) return;
  const Vector3 way = target - actor->GetPosition();
  if (std::max(std::abs(way.x), std::abs(way.z)) >= kNearTarget) runAlong(*actor, {VInt3(target)});
}

}  // namespace brelm
