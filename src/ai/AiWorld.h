#pragma once
#include <string_view>

#include "core/time/LockStep.h"
#include "math/VInt3.h"

namespace brelm {

class BrBehaviorTree;
class GameActorMgr;
class SceneActor;

/// What all parts of the AI keep asking about the game around them.
struct AiWorld {
  static GameActorMgr& Actors();
  /// The actors' clock.
  static VInt Now();
  /// None for no actor, and for one without AI.
  static BrBehaviorTree* AgentOf(const SceneActor* actor);
  /// Those that the map finds within about that radius.
  static List<SceneActor*> ActorsAround(const VInt3& centre, VInt radius);
  /// 0 for an actor without monster data.
  static int QualityOf(const SceneActor& actor);

  /// A line of the lockstep log behind the actor's id; none about the local hero while it plays by itself.
  template <class... Pieces>
  static void LogFor(SceneActor& actor, const Pieces&... pieces) {
    if (LockStep::IsLogging()) WriteLogFor(actor, concat(pieces...));
  }

 private:
  static void WriteLogFor(SceneActor& actor, const std::string& text);
};

}  // namespace brelm
