/*
 * An endless routine makes a lantern, sets its end in advance, starts a second routine that lifts
 * it, and waits before the next.
 */
#include "engine/room/dwellers/LanternMaker.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace room {

Routine LanternMaker::work() {
  while (true) {
    const Ptr<SceneObject> one = lantern->create(transform());
    destroy(one, life);
    startRoutine(rise(one->transform()));
    co_yield seconds(pause);
  }
}

Routine LanternMaker::rise(Ptr<Transform> one) {
  // Runs on the maker, not on the lantern, so it must end itself: the pointer turns none when the
  // lantern is destroyed.
  while (one) {
    one->setLocalPosition(one->localPosition() + Vector3(0.05f, 0.75f, 0) * Clock::delta());
    co_yield nextFrame;
  }
}

}  // namespace room
