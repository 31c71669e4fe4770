#include "battle/city/CRideNetSys.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "net/CNetSys.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/envelope.h"
#include "schema/wire/mounts.h"
#include "schema/wire/shared_items.h"

namespace brelm {

namespace {

bool isRefused(const SCPackage& reply) { return reply.head && reply.head->errno_ != 0; }

}  // namespace

void CRideNetSys::SendGetRideInfoReq() {
  CNetSys::SendNetMsg(CS_CMD::CS_LOGIC_CMD_MOUNT_CLIENT_INFO_PULL, nullptr, weakly(this, &CRideNetSys::OnRideInfo),
                      nullptr, /*canAbandon=*/true);
}

void CRideNetSys::OnRideInfo(const Ptr<SCPackage>& reply) {
  if (isRefused(*reply) || !reply->body || !reply->body->mountClientInfoRsp) return;
  m_netData = reply->body->mountClientInfoRsp;
  for (const auto& mount : m_netData->all) {
    if (m_netData->ridden && mount->seq == m_netData->city_mount) m_curRideMountID = mount->id;
  }
  // The hero may have come to the city before this answer, on foot, while the others see him ride.
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const Ptr<ActorMountComponent> saddle = hero ? hero->mountComponent : nullptr;
  const bool isOnFoot = saddle && !saddle->IsMounting() && !saddle->bLoadingMountModel();
  if (m_netData->ridden && !m_hasGotOff && isOnFoot) saddle->RideCurMount();
}

int CRideNetSys::m_curCanRideID() {
  if (!m_netData) SendGetRideInfoReq();
  return m_netData && !m_netData->all.empty() ? m_netData->all[0]->id : 0;
}

void CRideNetSys::SendRideEventToServer(int mountID, bool isRide) {
  if (isRide && mountID == m_curRideMountID && !m_hasGotOff) return;
  m_hasGotOff = !isRide;
  Ptr<CSPackageBody> body;
  if (isRide) {
    body = make<CSPackageBody>();
    body->mountRideReq = make<CSMountRideReq>();
    body->mountRideReq->seq = mountID;
  }
  const auto confirm = [this, ridden = isRide ? mountID : 0](const Ptr<SCPackage>& reply) {
    if (!isRefused(*reply)) m_curRideMountID = ridden;
  };
  CNetSys::SendNetMsg(isRide ? CS_CMD::CS_LOGIC_CMD_MOUNT_RIDE : CS_CMD::CS_LOGIC_CMD_MOUNT_STOP_RIDE, body,
                      weakly(this, confirm), nullptr, /*canAbandon=*/true);
}

void CRideNetSys::Logout() {
  m_curRideMountID = 0;
  m_hasGotOff = false;
  m_netData = nullptr;
}

}  // namespace brelm
