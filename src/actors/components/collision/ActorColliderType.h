#pragma once

namespace brelm {

/// A sphere is a circle on the ground. No actor is a box.
enum class ActorColliderType { Unknow, Sphere, Capsule, Box };

}  // namespace brelm
