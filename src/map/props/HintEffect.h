#pragma once
#include "Ground.h"
#include "engine/scene/Transform.h"

namespace brelm {

class InstanceObject;

/// Loads the effect that tells the player "something can be done here", in the variant for the device's quality. With
/// `fallBack` the plain one follows if there is no such variant. Calls back only when one has arrived.
void loadHintEffect(const Delegate<void(const Ptr<InstanceObject>&)>& loaded, bool fallBack);

/// Below the parent, at a position in the world.
void placeHintEffect(const InstanceObject& effect, const Ptr<Transform>& parent, const Vector3& position);

}  // namespace brelm
