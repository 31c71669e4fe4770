/*
 * Answers where characters can walk, from the surfaces and obstacles that are switched on when the
 * question comes. Components enter and leave the lists of one process-wide Ground in onEnable and
 * onDisable. Each question goes through Ground::present, which gathers the meshes, turns carving
 * boxes into holes, and builds a new NavigationArea only when either list differs from the last
 * one. The search itself is the area's work.
 */
#include "engine/navigation/Navigation.h"

#include <algorithm>
#include <optional>

#include "engine/assets/AssetKind.h"
#include "engine/base/ProcessState.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationArea.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/Plan.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

using Hole = NavigationArea::Hole;

/// The convex outline of the points, seen from above. Each chain runs from one end to the other along one side.
std::vector<Vector3> outlineOf(std::vector<Vector3> points) {
  // Sorted by x and then z, the first and last points are sure to be ends of the outline, and the
  // two chains run between them.
  std::sort(points.begin(), points.end(),
            [](const Vector3& a, const Vector3& b) { return a.x != b.x ? a.x < b.x : a.z < b.z; });
  std::vector<Vector3> outline;
  const auto addChain = [&](auto next, auto end) {
    const size_t first = outline.size();
    for (; next != end; ++next) {
      // Drops the last point unless the way turns right there by more than kNear, so points in a
      // line go too. The bound first + 2 keeps the second chain from eating into the first.
      while (outline.size() >= first + 2 && sideOf(outline.end()[-2], outline.back(), *next) < kNear)
        outline.pop_back();
      outline.push_back(*next);
    }
    // The last point of a chain opens the other one, so it is left out here. Points in one line
    // end up as two corners, a single point as none.
    outline.pop_back();
  };
  addChain(points.begin(), points.end());
  addChain(points.rbegin(), points.rend());
  return outline;
}

/// However the box is turned, tilted or mirrored.
Hole holeOf(const NavigationObstacle& obstacle) {
  std::vector<Vector3> corners;
  float bottom = HUGE_VALF, top = -HUGE_VALF;
  for (int i = 0; i < 8; ++i) {
    // The three bits of i choose the corner: 5 is binary 101 and gives 0.5, -0.5, 0.5.
    const Vector3 way(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    const Vector3 corner = obstacle.transform()->toWorldPoint(obstacle.center + Vector3::scale(obstacle.size, way));
    bottom = std::min(bottom, corner.y);
    top = std::max(top, corner.y);
    const auto isSame = [&](const Vector3& other) { return lengthOnPlan(other, corner) < kNear; };
    // An upright box has its corners in pairs above each other, so four of the eight are left.
    if (std::none_of(corners.begin(), corners.end(), isSame)) corners.push_back(corner);
  }
  return {outlineOf(std::move(corners)), bottom, top};
}

/// Everything that makes up the ground, and what was last computed from it.
struct Ground {
  std::vector<Ptr<NavigationSurface>> surfaces;
  std::vector<Ptr<NavigationObstacle>> obstacles;
  List<Ptr<NavigationMesh>> meshes;
  std::vector<Hole> holes;
  std::optional<NavigationArea> area;

  /// The area as it is now: whatever was moved or switched a line earlier counts.
  const NavigationArea& present() {
    List<Ptr<NavigationMesh>> meshesNow;
    for (const auto& surface : surfaces) {
      if (surface.raw()->isActive() && surface->mesh) meshesNow.add(surface->mesh);
    }
    std::vector<Hole> holesNow;
    for (const auto& obstacle : obstacles) {
      if (obstacle.raw()->isActive() && obstacle->carving) holesNow.push_back(holeOf(*obstacle));
    }
    // Without corners no side would trim the polygon in cutOut, and the whole of it would count as
    // the hole.
    std::erase_if(holesNow, [](const Hole& hole) { return hole.corners.size() < 3; });
    if (!area || meshesNow != meshes || holesNow != holes) {
      meshes = std::move(meshesNow);
      holes = std::move(holesNow);
      area.emplace(meshes, holes);
    }
    return *area;
  }
};

Ground& ground() { return processState<Ground>(); }

}  // namespace

void NavigationSurface::onEnable() { ground().surfaces.push_back(this); }
void NavigationSurface::onDisable() { std::erase(ground().surfaces, this); }
void NavigationObstacle::onEnable() { ground().obstacles.push_back(this); }
void NavigationObstacle::onDisable() { std::erase(ground().obstacles, this); }

bool Navigation::nearestPoint(const Vector3& position, float radius, Vector3& found) {
  const NavigationArea::Spot spot = ground().present().nearest(position, radius);
  if (spot.polygon < 0) return false;
  found = spot.point;
  return true;
}

NavigationPath Navigation::path(const Vector3& from, const Vector3& to) {
  // One reference for all steps, because the spots hold polygon numbers that mean something only
  // in this area.
  const NavigationArea& area = ground().present();
  const auto start = area.nearest(from, kReach), end = area.nearest(to, kReach);
  // An end farther than kReach from the mesh gives status None and no corners.
  if (start.polygon < 0 || end.polygon < 0) return {};
  return area.path(start, end);
}

void registerNavigation() {
  AssetKind::add<NavigationMesh>({"nav"});
  registerComponent<NavigationSurface>("NavigationSurface").field("mesh", &NavigationSurface::mesh);
  registerComponent<NavigationObstacle>("NavigationObstacle")
      .field("center", &NavigationObstacle::center)
      .field("size", &NavigationObstacle::size)
      .field("carving", &NavigationObstacle::carving);
  registerComponent<NavigationAgent>("NavigationAgent")
      .field("radius", &NavigationAgent::radius)
      .field("avoidsObstacles", &NavigationAgent::avoidsObstacles);
}

}  // namespace engine
