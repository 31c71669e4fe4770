#include "view/quality/DrawOctahedronSphere.h"

#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace brelm {
namespace {

constexpr Vector3 directions[] = {Vector3::left, Vector3::back, Vector3::right, Vector3::forward};

/// Points round the axis, `steps` for each quarter; the last lies on the first. A pole is a ring of 0 steps.
struct SphereRing {
  int first, steps;
};

SphereRing addRing(std::vector<Vector3>& points, const Vector3& pole, int steps, int resolution) {
  const SphereRing ring{static_cast<int>(points.size()), steps};
  const float share = static_cast<float>(steps) / static_cast<float>(resolution);
  Vector3 from = Vector3::lerp(pole, Vector3::forward, share);
  points.push_back(from);
  for (const Vector3& direction : directions) {
    const Vector3 to = Vector3::lerp(pole, direction, share);
    for (int i = 1; i <= steps; ++i)
      points.push_back(Vector3::lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
    from = to;
  }
  return ring;
}

/// The rings differ by one step, so each quarter begins and ends with a triangle that stands on the longer one.
void addBand(std::vector<int>& triangles, SphereRing lower, SphereRing upper) {
  int below = lower.first, above = upper.first;
  for (int quarter = 0; quarter < 4; ++quarter) {
    for (int i = 0; i < lower.steps + upper.steps; ++i) {
      const bool standsAbove = (i % 2 == 0) == (upper.steps > lower.steps);
      triangles.insert(triangles.end(), {below, above, standsAbove ? above + 1 : below + 1});
      ++(standsAbove ? above : below);
    }
  }
}

}  // namespace

void DrawOctahedronSphere::DrawSphere() {
  const int resolution = 1 << std::clamp(subdivisions, 0, 6);
  std::vector<Vector3> points;
  std::vector<int> triangles;
  SphereRing lower = addRing(points, Vector3::down, 0, resolution);
  for (int level = 1; level <= 2 * resolution; ++level) {
    const SphereRing upper = level <= resolution ? addRing(points, Vector3::down, level, resolution)
                                                 : addRing(points, Vector3::up, 2 * resolution - level, resolution);
    addBand(triangles, std::exchange(lower, upper), upper);
  }
  for (Vector3& point : points) point = (point * static_cast<float>(radius)).normalized();

  const Ptr<Mesh>& mesh = object()->component<MeshRenderer>()->mesh();
  mesh->clear();
  mesh->setVertices(points);
  mesh->setTriangles(std::move(triangles));
  mesh->setNormals(std::move(points));
}

}  // namespace brelm
