#include "actors/GameActorMgr.h"

#include "core/start/GameRoot.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {
namespace {
struct ActorClock {
  VInt time;
};
}  // namespace

GameActorMgr::GameActorMgr() = default;
GameActorMgr::~GameActorMgr() = default;
VInt GameActorMgr::m_fActorTime() { return processState<ActorClock>().time; }
void GameActorMgr::SetActorTime(VInt time) { processState<ActorClock>().time = time; }

void GameActorMgr::Update() {
  if (!CacheLuaVariable::Shared().m_isLockStepServer) SetActorTime(VInt(GameRoot::Time().m_gameTime));
}

}  // namespace brelm
