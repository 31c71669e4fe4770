#pragma once
#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace engine {

class TextNode;

/// The ground that can be walked on, as convex polygons in the world. Its file, "yard.nav":
///
///   navigation: yard
///   polygons:
///     - [[0, 0, 0], [10, 0, 0], [10, 0, 8], [0, 0, 8]]
///     - [[10, 0, 2], [14, 1, 2], [14, 1, 6], [10, 0, 6]]
///
/// Polygons lead into each other where their edges meet, also in part, and over steps of up to NavigationArea::kStep.
class NavigationMesh : public Asset {
 public:
  /// Seen from above, in one turning sense.
  using Polygon = List<Vector3>;

  /// Throws FormatError with file, line and cause.
  static Ptr<NavigationMesh> read(const TextNode& text);
  NavigationMesh() = default;
  /// Throws InvalidArgument for a polygon that is not convex or has no area.
  explicit NavigationMesh(List<Polygon> polygons);

  const List<Polygon>& polygons() const { return polygons_; }

 private:
  void readText(const TextNode& text) override { polygons_ = read(text)->polygons_; }

  List<Polygon> polygons_;
};

}  // namespace engine
