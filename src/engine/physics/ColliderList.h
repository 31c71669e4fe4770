#pragma once
#include <vector>

#include "engine/base/ProcessState.h"
#include "engine/physics/Collider.h"

namespace engine {

/// The colliders that are switched on, by creation. Inner part of this folder.
///
/// A tree that is being switched off is off before its components hear of it: who reads the list asks `isActive` too.
struct ColliderList {
  static ColliderList& get() { return processState<ColliderList>(); }

  void add(Collider& collider);
  void remove(Collider& collider);

  uint64_t made = 0;
  std::vector<Ptr<Collider>> enabled;
};

}  // namespace engine
