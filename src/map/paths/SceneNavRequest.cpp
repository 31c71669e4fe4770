#include "map/paths/SceneNavRequest.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"

namespace brelm {

SceneNavRequest::SceneNavRequest(const VInt3& position, SceneActor* actor, Callback callback, float stopDistance,
                                 SceneNavType type, EMoveType moveType)
    : desPos(position),
      navActor(actor),
      stopDis(stopDistance),
      navCallback(std::move(callback)),
      type(type),
      moveType(moveType),
      m_isForHero(!actor) {}

Ptr<SceneNavRequest> SceneNavRequest::CreateSceneNavRequest(float x, float y, float z, SceneActor* actor,
                                                            Callback callback, float stopDistance, SceneNavType type,
                                                            EMoveType moveType) {
  return make<SceneNavRequest>(VInt3(x, y, z), actor, std::move(callback), stopDistance, type, moveType);
}

SceneActor* SceneNavRequest::Walker() const {
  return !navActor && m_isForHero ? GameActorMgr::Instance()->GetHero() : navActor.get();
}

}  // namespace brelm
