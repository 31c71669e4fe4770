/*
 * Counts who enters and leaves the trigger and keeps the animator's "Open" true while the count is
 * above zero: when one of two leaves, near_ goes from 2 to 1 and the door stays open.
 */
#include "engine/room/dwellers/Door.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace room {

void Door::onTriggerEnter(const Ptr<Collider>&) { count(1); }
void Door::onTriggerExit(const Ptr<Collider>&) { count(-1); }

void Door::count(int comers) {
  near_ += comers;
  object()->component<Animator>()->setBool("Open", near_ > 0);
}

}  // namespace room
