#include "actors/containers/LockStepActorContainer.h"

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "core/time/LockStep.h"

namespace brelm {

void LockStepActorContainer::AddFrameActor(BaseSceneActor* actor) {
  if (LockStep::IsOn() && actor->m_uniqueID != 0 && !m_frameActors.contains(actor->m_uniqueID))
    m_frameActors[actor->m_uniqueID] = actor;
}

void LockStepActorContainer::RemoveFrameActor(const BaseSceneActor* actor) {
  if (m_frameActors.valueOr(actor->m_uniqueID, nullptr) == actor) m_frameActors.remove(actor->m_uniqueID);
}

BaseSceneActor* LockStepActorContainer::GetLockStepActorByUniqueID(int64_t uniqueID) const {
  if (LockStep::IsOn()) return m_frameActors.valueOr(uniqueID, nullptr);
  BaseSceneActor* hero = GameActorMgr::Instance()->GetBaseControlActor();
  return hero && hero->m_uniqueID == uniqueID ? hero : m_frameActors.valueOr(uniqueID, nullptr);
}

}  // namespace brelm
