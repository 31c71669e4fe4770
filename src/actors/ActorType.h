#pragma once

namespace brelm {

/// The kinds of actors. Each has a container, a pool and a creator of its own.
enum class ActorType { None = -1, Player, NPC, Drop, Collection, Effect, Count };

/// Where an actor is in its life.
enum class EnumActorState {
  /// Waits for its destruction at the end of the update, and works as ever until then.
  EAS_PrepareDestory = -1,
  /// In its pool.
  EAS_HasDestory,
  /// Registered, without a model.
  EAS_CreateInstance,
  /// With its model.
  EAS_CreateGameObject,
};

/// How near the show rules let an actor come to being seen.
enum class ActorViewType { NotInSight, InSightButNotInView, InSight, InView };

/// The view list of an actor. Lists are updated, and get their share of the screen, in this order.
enum class EnumActorViewType { Boss, Elite, Friend, Effect, Drop, Monster, Collection, NUM };

enum class ActorControllerType { NPC_CONTROLLER, CARD_CONTROLLER };

}  // namespace brelm
