#include "actors/GameActorMgr.h"

#include "core/start/GameRoot.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

void GameActorMgr::Update() {
  if (!LockStepManager::isLockStepServer()) m_fActorTime() = VInt(GameRoot::Time().m_gameTime);
}

}  // namespace brelm
