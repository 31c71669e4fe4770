#pragma once

namespace engine {
class SceneObject;
}

namespace brelm {

/// The radius of the object's character collider, 0 without one.
float characterRadius(const engine::SceneObject& object);

}  // namespace brelm
