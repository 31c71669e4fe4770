/*
 * Lets the stiffness sink from 1 to its set value within half a second after `smooth`.
 */
#include "engine/effects/SpringManager.h"

#include "engine/math/Scalars.h"
#include "engine/scene/Clock.h"

namespace engine {

void SpringManager::smooth() { smoothUntil_ = Clock::time() + kRelaxTime; }

float SpringManager::presentStiffness() const {
  // With 0.25 seconds left, a stiffness of 0.1 counts as 0.55.
  return lerp(stiffness, 1, static_cast<float>(smoothUntil_ - Clock::time()) / kRelaxTime);
}

}  // namespace engine
