#pragma once
#include "Ground.h"

namespace brelm {

class InstanceObject;

/// Loads the effect that tells the player "something can be done here", in the variant for the device's quality. With
/// `fallBack` the plain one follows if there is no such variant. Calls back only when one has arrived.
void loadHintEffect(const Delegate<void(const Ptr<InstanceObject>&)>& loaded, bool fallBack);

}  // namespace brelm
