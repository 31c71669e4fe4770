#pragma once
#include <vector>

#include "engine/base/Containers.h"
#include "engine/math/Bounds.h"
#include "engine/physics/CollisionSource.h"

namespace engine {

/// Triangles arranged for quick answers. They are seen from the side on which their corners run clockwise.
class CollisionMesh : public Object, public CollisionSource {
 public:
  struct Triangle {
    Vector3 corners[3];
  };

  /// Three indexes for each triangle. Throws InvalidArgument for an index outside the corners.
  CollisionMesh(const std::vector<Vector3>& corners, const std::vector<int>& indexes);

  Ptr<CollisionMesh> collisionMesh() override { return this; }

  const Bounds& bounds() const { return bounds_; }
  /// Calls `visit(const Triangle&)` for every triangle near the box.
  template <class Visit>
  void near(const Bounds& box, Visit visit) const {
    walk([&](const Bounds& part) { return part.intersects(box); }, visit);
  }
  /// The nearest triangle that the line from `origin` by at most `length` times `way` meets from its seen side.
  const Triangle* raycast(const Vector3& origin, const Vector3& way, float& length) const;

 private:
  /// Half of the triangles below a part are in the next part, the others in `second`; a part without a second has its
  /// triangles itself.
  struct Part {
    Bounds bounds;
    int second = 0;
    int first = 0, count = 0;
  };
  void arrange(int first, int count);
  template <class Enters, class Visit>
  void walk(Enters enters, Visit visit) const {
    int waiting[64], depth = 0;
    if (!parts_.empty()) waiting[depth++] = 0;
    while (depth > 0) {
      const int at = waiting[--depth];
      const Part& part = parts_[at];
      if (!enters(part.bounds)) continue;
      if (part.second > 0) {
        waiting[depth++] = part.second;
        waiting[depth++] = at + 1;
      }
      for (int i = 0; i < part.count; ++i) visit(triangles_[part.first + i]);
    }
  }

  Bounds bounds_;
  std::vector<Triangle> triangles_;
  std::vector<Part> parts_;
};

}  // namespace engine
