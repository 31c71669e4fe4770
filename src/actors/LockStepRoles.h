#pragma once

namespace brelm {

class BaseSceneActor;
class SceneActor;

/// What logic asks in place of "is this the hero?" and "is this ours?", whose answers differ between the clients of a
/// lockstep battle. The first two are false on other maps.
struct LockStepRoles {
  /// A card that its player steers, by hand or by auto battle. Its logic place and facing change only with his reports,
  /// and whom he aims at is known to his own client alone.
  static bool IsSteeredByPlayer(const SceneActor& actor);
  /// Players fight each other, and each client calls its own side green and the other red.
  static bool AreCampsRelative();

  /// The state that all clients agree on. A steered card stands and walks by its player's reports: on his own client it
  /// is ahead of them.
  static int StateOf(const SceneActor& actor);

  /// The hero of the player who sits here, on any map. Asked only for what he alone sees, hears or has counted, and for
  /// what his client alone tells the server: the battle must not come out differently by it.
  static bool IsHeroHere(const BaseSceneActor* actor);
  /// That hero, or another of this player's cards. For the same uses.
  static bool IsOwnHere(const BaseSceneActor* actor);
};

}  // namespace brelm
