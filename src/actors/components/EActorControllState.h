#pragma once

namespace brelm {

/// What can take an actor's control away. The last two are masks with a bit for each of several single states.
enum class EActorControllState {
  C_None = 0,
  /// Staggered by a hit.
  C_Hard = 1,
  C_Slience = 2,
  C_Dizziness = 3,
  C_Frozen = 4,
  /// Slowed by cold.
  C_Freezing = 5,
  C_Chaos = 6,
  C_Invincible = 7,
  C_Max = 8,
  C_BuffUnControl = 1 << C_Dizziness | 1 << C_Frozen,
  C_UnControl = 1 << C_Hard | C_BuffUnControl,
};

}  // namespace brelm
