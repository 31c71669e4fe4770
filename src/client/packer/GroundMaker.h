#pragma once
#include <set>

#include "Ground.h"

namespace engine {
class TextNode;
}

namespace brelm {

struct ReqMap;

/// Makes the ground of a scene from a drawing, so that what battle logic, the colliders and the eye take for a wall is
/// one thing. A sign is a cell of one metre around whole coordinates; north is up.
///
///   origin: [0, 0]                      # the cell at the lower left
///   plain: {height: 1, color: "#7A9B55"}  # what a sign does not say otherwise
///   signs:
///     ".": {paved: true, area: 2}       # `area` is the type that the scripts and footsteps ask for
///     "#": {wall: 3, shows: wall.mesh}  # blocked by a collider so high; the mesh is stretched over each rectangle
///     T: {wall: 5, shows: tree.mesh, seeThrough: true}  # the camera passes, and sees the hero through it
///     "1": {door: 101}                  # the cells of the door point with that uid
///     " ": {hole: true}                 # no ground, and blocked
///   drawing: |
///     ###1###
///     #.....#
class GroundMaker {
 public:
  /// Throws FormatError with file and line.
  GroundMaker(std::string scene, const TextNode& text);

  /// Heights, areas and blocked cells, as the map reads them.
  void WriteGrids(const std::string& package) const;
  /// "<scene>Ground.prefab" with floor, walls and the mesh for path finding, for the scene to hold.
  void WriteAssets(const std::string& folder) const;
  /// Gives a map that is played here its blocked cells and those of its doors.
  void Complete(ReqMap& map) const;

 private:
  struct Sign {
    float height = 0, wall = 0;
    int area = 0, door = 0;
    bool isHole = false, isPaved = false;
    std::string color, shows;
    bool isSeenThrough = false;

    bool IsBlocked() const { return isHole || wall > 0; }
  };
  /// A rectangle of cells that are all like its first.
  struct Patch {
    int x, z, width, depth;
  };

  struct Side;
  class FloorText;

  int Width() const { return static_cast<int>(m_rows.front().size()); }
  int Depth() const { return m_rows.count(); }
  /// Beyond the edge, the cell at the edge.
  const Sign& At(int x, int z) const;
  bool IsNearBlocked(int x, int z) const;
  template <class KindOf>
  List<Patch> Patches(KindOf kindOf, int parts = 1) const;
  std::string BlockedBits() const;
  std::string FloorMesh() const;
  void AddFloor(FloorText& text, const Patch& patch, const std::set<std::pair<int, int>>& corners) const;
  void AddWall(FloorText& text, const Sign& sign, const Side& side) const;
  std::string WalkableMesh() const;
  std::string Template() const;

  std::string m_scene;
  int m_originX = 0, m_originZ = 0;
  OrderedMap<char, Sign> m_signs;
  /// From south to north.
  List<std::string> m_rows;
};

}  // namespace brelm
