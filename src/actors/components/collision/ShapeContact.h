#pragma once
#include "actors/components/collision/ActorColliderHelper.h"

namespace brelm {

/// The normal and the gap of two shapes. Every step is part of the rules of lockstep battles.
ActorCollisionPair contactOf(const ActorColliderBase& mover, const ActorColliderBase& other, bool isPlayerToPlayer);

}  // namespace brelm
