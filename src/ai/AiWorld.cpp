#include "ai/AiWorld.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorComponent.h"
#include "core/settings/Constants.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

GameActorMgr& AiWorld::Actors() { return *GameActorMgr::Instance(); }

VInt AiWorld::Now() { return GameActorMgr::m_fActorTime(); }

bool AiWorld::IsLockStep() { return CacheLuaVariable::Shared().m_isLockStepServer; }

int AiWorld::Frame() { return IsLockStep() ? LockStepNetMsgLogic::GetCurServerFrame() : Actors().m_gameFrame; }

BrBehaviorTree* AiWorld::AgentOf(const SceneActor* actor) {
  return actor && actor->behaviorComponent ? actor->behaviorComponent->AIAgent() : nullptr;
}

int AiWorld::QualityOf(const SceneActor& actor) {
  return actor.GetMonsterData() ? actor.GetMonsterData()->m_quality : 0;
}

void AiWorld::NoteLocalHero(std::string_view where) {
  if (IsLockStep() && !Constants::RELEASE())
    Log::warning(concat("[AI] ", where, " depends on the local hero in a lockstep battle"));
}

}  // namespace brelm
