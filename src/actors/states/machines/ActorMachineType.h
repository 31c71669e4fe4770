#pragma once

namespace brelm {

/// Which states an actor has.
enum class ActorMachineType { NONE, MONSTER_MACHINE, CARDACTOR_MACHINE, STATIC_MONSTER_MACHINE, NPC_STAND_MACHINE };

}  // namespace brelm
