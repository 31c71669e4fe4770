#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// A red, see-through cube by which developers see a blocked cell. It stands in nobody's way.
Ptr<SceneObject> makeDebugCube(const std::string& name, const Vector3& position);

}  // namespace brelm
