#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Keeps a flat sector of a ring as the mesh of its object, for the markers that warn of a blow.
class SectorConstructor : public Component {
 public:
  /// Degrees.
  float m_angle = 0;
};

}  // namespace brelm
