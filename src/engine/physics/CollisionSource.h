#pragma once
#include "engine/base/Ptr.h"

namespace engine {

class CollisionMesh;

/// What a mesh collider can take its surface from.
class CollisionSource {
 public:
  virtual ~CollisionSource() = default;
  virtual Ptr<CollisionMesh> collisionMesh() = 0;
};

}  // namespace engine
