/*
 * Checks the polygons of a mesh and brings them into one turning sense, on which the side tests of
 * NavigationArea rely.
 */
#include "engine/navigation/NavigationMesh.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/TextNode.h"
#include "engine/navigation/Plan.h"

namespace engine {
namespace {

/// Turns the corners into the common sense. Gives false for what is no convex polygon.
bool straighten(NavigationMesh::Polygon& polygon) {
  if (polygon.count() < 3) return false;
  // A negative area means that the corners turn left: the first polygon of yard.nav has -80 and is
  // reversed.
  if (areaSeenFromAbove(polygon) < 0) std::reverse(polygon.begin(), polygon.end());
  if (areaSeenFromAbove(polygon) < kTinyArea) return false;
  for (int i = 0; i < polygon.count(); ++i) {
    // Tests the corners against each edge, as a star that turns right at every corner would pass a
    // test of neighbours alone.
    for (const Vector3& corner : polygon) {
      if (sideOf(polygon[i], polygon[(i + 1) % polygon.count()], corner) < -kNear) return false;
    }
  }
  return true;
}

}  // namespace

NavigationMesh::NavigationMesh(List<Polygon> polygons) : polygons_(std::move(polygons)) {
  for (Polygon& polygon : polygons_) {
    if (!straighten(polygon)) throw InvalidArgument("a polygon of the navigation mesh is not convex");
  }
}

Ptr<NavigationMesh> NavigationMesh::read(const TextNode& text) {
  List<Polygon> polygons;
  for (const TextNode& item : text.at("polygons").items) {
    polygons.add(item.as<Polygon>());
    // Checked before the constructor does it again, so that the error names the item.
    if (!straighten(polygons.back())) item.fail("this polygon is not convex");
  }
  return make<NavigationMesh>(std::move(polygons));
}

}  // namespace engine
