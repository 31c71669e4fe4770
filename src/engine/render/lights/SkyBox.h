#pragma once
#include "engine/scene/Component.h"

namespace engine {

class Material;

/// Gives the camera on its object a sky of its own in place of the scene's.
class SkyBox : public Component {
 public:
  Ptr<Material> material;
};

}  // namespace engine
