#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/CollisionMesh.h"

namespace engine {

/// The surface of a mesh: ground, buildings. Without a mesh there is nothing to touch.
class MeshCollider : public Collider {
 public:
  Ptr<CollisionMesh> mesh;
  /// The same, as files give it: any mesh that has a surface.
  CollisionSource* source() const { return mesh.get(); }
  void setSource(CollisionSource* source) { mesh = source ? source->collisionMesh() : nullptr; }

  Bounds bounds() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;
  bool sweptBy(const Convex& moving, const Vector3& direction, float length, FirstTouch& touch) const override;
  bool overlaps(const Convex& solid) const override;
  bool overlaps(const Collider& other) const override;

 private:
  /// Calls `visit(const Convex& triangle)` in the world for triangles near the box.
  template <class Visit>
  void near(const Bounds& box, Visit visit) const;
};

}  // namespace engine
