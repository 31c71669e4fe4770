#pragma once
#include <optional>
#include <vector>

#include "engine/math/Bounds.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"

namespace engine {

/// What is left of the meshes when all obstacles are cut out, ready for questions. Inner part of this folder.
///
/// A shortest way only turns at corners of the border. So the corners that see each other make a graph, in which the
/// search runs; who sees whom is found when it is first needed.
class NavigationArea {
 public:
  /// The height of a step that characters take.
  static constexpr float kStep = 0.4f;

  /// A box that is cut out: its outline seen from above, in the turning sense of the polygons.
  struct Hole {
    std::vector<Vector3> corners;
    float bottom = 0, top = 0;
    friend bool operator==(const Hole&, const Hole&) = default;
  };
  NavigationArea(const List<Ptr<NavigationMesh>>& meshes, const std::vector<Hole>& holes);

  /// A point on one of the polygons; -1 for none.
  struct Spot {
    Vector3 point;
    int polygon = -1;
  };
  Spot nearest(const Vector3& position, float radius) const;
  NavigationPath path(const Spot& from, const Spot& to) const;

 private:
  /// Where one can walk from a polygon into another.
  struct Passage {
    int polygon, edge;
    Vector3 from, to;
  };
  struct Polygon {
    NavigationMesh::Polygon corners;
    std::vector<Passage> passages;
    /// Holds everything that it can be a neighbour of.
    Bounds surroundings;
  };
  void cutOut(const Hole& hole);
  void connect(int a, int b);
  struct Border {
    Vector3 from, to;
    int polygon;
  };
  std::vector<Border> borders() const;
  void findCorners();
  void addCorner(const Spot& corner);

  template <class Enters>
  bool reaches(int from, int to, Enters enters) const;
  /// Whether the straight line between the two never leaves the area.
  bool sees(const Spot& from, const Spot& to) const;
  const std::vector<int>& seenFrom(int corner) const;
  Spot nearestReachable(const Spot& from, const Vector3& position) const;
  List<Vector3> shortest(const Spot& from, const Spot& to) const;

  std::vector<Polygon> polygons_;
  std::vector<Spot> corners_;
  /// For each corner the others in its sight, once somebody has asked.
  mutable std::vector<std::optional<std::vector<int>>> seen_;
  mutable std::vector<int> visited_;
  mutable int visit_ = 0;
};

}  // namespace engine
