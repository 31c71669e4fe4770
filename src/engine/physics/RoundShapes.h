#pragma once
#include "engine/math/Ray.h"

namespace engine {

class Transform;
struct Convex;
struct FirstTouch;

/// A capsule along an axis (0 to 2) of the object. Its radius takes the larger scale across, its height that along.
Convex capsuleSolid(const Transform& place, const Vector3& center, float radius, float height, int axis);

/// Where the ray meets a sphere or capsule from outside.
bool raycastRound(const Ray& ray, float length, const Convex& solid, FirstTouch& touch);

}  // namespace engine
