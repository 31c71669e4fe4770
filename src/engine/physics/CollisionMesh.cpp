/*
 * Builds a tree of boxes over a mesh's triangles and finds the nearest triangle that a line meets.
 * The constructor copies the triangles out of corners and indexes; `arrange` then reorders them in
 * place into ever smaller halves and records a part for each. Queries walk these parts from the
 * root and skip a whole branch when its box is out of the question.
 */
#include "engine/physics/CollisionMesh.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace engine {
namespace {

Bounds boundsOf(const CollisionMesh::Triangle& triangle) {
  Bounds bounds(triangle.corners[0], Vector3::zero);
  bounds.encapsulate(triangle.corners[1]);
  bounds.encapsulate(triangle.corners[2]);
  return bounds;
}

/// Its parts hold more digits than the corners have, so that neighbours agree about their common edge.
struct Way {
  double x, y, z;

  Way(double x, double y, double z) : x(x), y(y), z(z) {}
  explicit Way(const Vector3& way) : Way(way.x, way.y, way.z) {}
  Way(const Vector3& from, const Vector3& to) : Way(double{to.x} - from.x, double{to.y} - from.y, double{to.z} - from.z) {}

  static double dot(const Way& a, const Way& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static Way cross(const Way& a, const Way& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
};

/// Whether the line meets the triangle on its seen side, and at which part of `way`. The edges belong to it: nothing
/// falls through the seam between two triangles.
bool meets(const CollisionMesh::Triangle& triangle, const Vector3& origin, const Vector3& direction, float& part) {
  const Vector3& a = triangle.corners[0];
  const Way way(direction), ab(a, triangle.corners[1]), ac(a, triangle.corners[2]), cross = Way::cross(way, ac);
  // Positive only when the line runs towards the seen side; zero means a parallel line or a
  // triangle without area. u and v carry the same factor, so the edge tests need no division.
  const double facing = Way::dot(ab, cross), little = facing * 1e-9;
  if (facing <= 0) return false;
  const Way from(a, origin);
  const double u = Way::dot(from, cross);
  if (u < -little || u > facing + little) return false;
  const Way turned = Way::cross(from, ab);
  const double v = Way::dot(way, turned);
  if (v < -little || u + v > facing + little) return false;
  // Counted in lengths of `way`: with a at zero, ab (0, 1, 0), ac (1, 0, 0), way (0, 0, 2) and
  // origin (0.25, 0.25, -2), facing is 2, the product is 2 and the part is 1.
  part = static_cast<float>(Way::dot(ac, turned) / facing);
  return part > 0;
}

}  // namespace

CollisionMesh::CollisionMesh(const std::vector<Vector3>& corners, const std::vector<int>& indexes) {
  const auto corner = [&](size_t at) {
    const int index = indexes[at];
    if (index < 0 || static_cast<size_t>(index) >= corners.size())
      throw InvalidArgument("a triangle names a corner that the mesh does not have");
    return corners[index];
  };
  // One or two indexes left over at the end are ignored: 7 indexes make two triangles.
  for (size_t i = 0; i + 2 < indexes.size(); i += 3) triangles_.push_back({{corner(i), corner(i + 1), corner(i + 2)}});
  if (triangles_.empty()) return;
  arrange(0, static_cast<int>(triangles_.size()));
  bounds_ = parts_.front().bounds;
}

void CollisionMesh::arrange(int first, int count) {
  constexpr int kFew = 4;
  const auto begin = triangles_.begin() + first, end = begin + count;
  Bounds bounds = boundsOf(*begin);
  for (auto triangle = begin; triangle != end; ++triangle) bounds.encapsulate(boundsOf(*triangle));
  // Rounding must not leave the outermost corners outside.
  bounds.expand(Vector3::max(bounds.max(), -bounds.min()) * 2e-6f);
  // An index and not a reference, because the calls below grow `parts_` and may move it.
  const size_t at = parts_.size();
  parts_.push_back({bounds});
  if (count <= kFew) {
    parts_[at].first = first;
    parts_[at].count = count;
    return;
  }
  const Vector3 size = bounds.size();
  float Vector3::*const longest = size.x >= size.y && size.x >= size.z ? &Vector3::x
                                  : size.y >= size.z                   ? &Vector3::y
                                                                       : &Vector3::z;
  // Splitting by number and not by place keeps both halves filled even when all centres coincide,
  // so the depth stays far below the 64 entries that `walk` can hold.
  std::nth_element(begin, begin + count / 2, end, [&](const Triangle& a, const Triangle& b) {
    return boundsOf(a).center.*longest < boundsOf(b).center.*longest;
  });
  arrange(first, count / 2);
  // The first half has just filled the parts from at + 1 on, so the second begins here. For 10
  // triangles the root is 0, its first half takes parts 1 to 3, and `second` becomes 4. No second
  // part can be 0, which therefore marks a leaf.
  parts_[at].second = static_cast<int>(parts_.size());
  arrange(first + count / 2, count - count / 2);
}

const CollisionMesh::Triangle* CollisionMesh::raycast(const Vector3& origin, const Vector3& way, float& length) const {
  const Triangle* nearest = nullptr;
  const Ray ray(origin, way);
  const float speed = way.length();
  walk(
      [&](const Bounds& part) {
        float enter;
        return part.raycast(ray, enter) && enter <= length * speed;
      },
      [&](const Triangle& triangle) {
        float at;
        if (!meets(triangle, origin, way, at) || at > length) return;
        // The shorter length also rules out parts still waiting whose box begins farther away. On
        // a miss the caller's length stays as it was.
        length = at;
        nearest = &triangle;
      });
  return nearest;
}

}  // namespace engine
