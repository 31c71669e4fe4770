#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
}

namespace brelm {

/// Keeps a flat sector of a ring as the mesh of its object, for the markers that warn of a blow. It follows its fields
/// at the end of the frame. An object that has a mesh already goes on showing that.
class SectorConstructor : public Component {
 public:
  void onStart() override;
  void onLateFrame() override;

  /// Segments; with none nothing is drawn.
  int m_subSectorCnt = 10;
  /// Degrees, half of them on each side of the object's forward.
  float m_angle = 45;
  float m_outerRadius = 5, m_innerRadius = 0.5f;

 private:
  void BuildSegments();
  void PlaceVertices();

  Ptr<Mesh> m_mesh;
  /// What the mesh was made with.
  int m_curSubSectorCnt = 0;
  float m_curAngle = 0, m_curOuterRadius = 0, m_curInnerRadius = 0;
};

}  // namespace brelm
