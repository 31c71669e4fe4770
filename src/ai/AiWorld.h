#pragma once
#include <string_view>

#include "math/VInt.h"

namespace brelm {

class BrBehaviorTree;
class GameActorMgr;
class SceneActor;

/// What all parts of the AI keep asking about the game around them.
struct AiWorld {
  static GameActorMgr& Actors();
  /// The actors' clock.
  static VInt Now();
  static bool IsLockStep();
  /// What per-frame caches count in: the server's frame in a lockstep battle.
  static int Frame();
  /// None for no actor, and for one without AI.
  static BrBehaviorTree* AgentOf(const SceneActor* actor);
  /// 0 for an actor without monster data.
  static int QualityOf(const SceneActor& actor);
  /// A decision hangs on this client's own hero. In a lockstep battle the other clients decide otherwise, so internal
  /// builds tell the designers.
  static void NoteLocalHero(std::string_view where);
};

}  // namespace brelm
