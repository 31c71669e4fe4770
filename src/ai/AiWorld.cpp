/*
 * Answers the AI's common questions from the singletons that hold actors, map and log, and keeps
 * no state of its own.
 */
#include "ai/AiWorld.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorComponent.h"
#include "core/settings/Constants.h"
#include "map/MapDatas.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

GameActorMgr& AiWorld::Actors() { return *GameActorMgr::Instance(); }

VInt AiWorld::Now() { return GameActorMgr::m_fActorTime(); }

BrBehaviorTree* AiWorld::AgentOf(const SceneActor* actor) {
  return actor && actor->behaviorComponent ? actor->behaviorComponent->AIAgent() : nullptr;
}

List<SceneActor*> AiWorld::ActorsAround(const VInt3& centre, VInt radius) {
  List<SceneActor*> actors;
  // The map deals in BaseSceneActor; whatever is no SceneActor fails the cast and is left out.
  for (BaseSceneActor* found : MapDatas::Instance()->QueryMapActors(centre, radius)) {
    if (auto* actor = dynamic_cast<SceneActor*>(found)) actors.add(actor);
  }
  return actors;
}

int AiWorld::QualityOf(const SceneActor& actor) {
  return actor.GetMonsterData() ? actor.GetMonsterData()->m_quality : 0;
}

// LogFor asks whether logging is on before it joins the pieces, so the text costs nothing
// otherwise.
void AiWorld::WriteLogFor(SceneActor& actor, const std::string& text) {
  LockStepManager::Instance()->WriteFile(LockStep::LOG_NAME, concat(actor.m_uniqueID, text), &actor);
}

}  // namespace brelm
