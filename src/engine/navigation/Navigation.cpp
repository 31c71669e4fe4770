#include "engine/navigation/Navigation.h"

#include <algorithm>
#include <optional>

#include "engine/assets/AssetKind.h"
#include "engine/base/ProcessState.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationArea.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

using Hole = NavigationArea::Hole;

Hole holeOf(const NavigationObstacle& obstacle) {
  const Transform& place = *obstacle.transform();
  const Vector3 half = obstacle.size / 2;
  Hole hole;
  const float sides[4][2] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  for (int i = 0; i < 4; ++i)
    hole.corners[i] = place.toWorldPoint(obstacle.center + Vector3(sides[i][0] * half.x, 0, sides[i][1] * half.z));
  const float heights[] = {place.toWorldPoint(obstacle.center - Vector3(0, half.y, 0)).y,
                           place.toWorldPoint(obstacle.center + Vector3(0, half.y, 0)).y};
  hole.bottom = std::min(heights[0], heights[1]);
  hole.top = std::max(heights[0], heights[1]);
  return hole;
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
  const NavigationArea& area = ground().present();
  const auto start = area.nearest(from, kReach), end = area.nearest(to, kReach);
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
