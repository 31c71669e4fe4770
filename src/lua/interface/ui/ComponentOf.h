#pragma once
#include "Ground.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

/// The first T on the node; none for a node that is missing.
template <class T>
Ptr<T> componentOf(const Ptr<Transform>& trans) {
  return trans ? trans->object()->component<T>() : nullptr;
}

}  // namespace brelm
