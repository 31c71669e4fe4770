#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// A sphere of nearly equal triangles: an octahedron whose faces are divided again and again, then blown up.
class DrawOctahedronSphere : public Component {
 public:
  /// Into the mesh of the renderer beside it.
  void DrawSphere();

  int subdivisions = 4;
  /// Applied before the points are brought to length 1.
  int radius = 1;
};

}  // namespace brelm
