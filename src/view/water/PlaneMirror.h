#pragma once
#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Matrix4.h"

namespace engine {
class Camera;
class RenderTexture;
class Transform;
}  // namespace engine

/// What water and shining floors have in common: a second camera that sees the scene mirrored in a plane.
namespace brelm::PlaneMirror {

/// Takes a point to its image behind the plane, which is a normal of length 1 and a distance.
Matrix4 CalculateReflectionMatrix(const Vector4& plane);
/// The plane through the point, as the camera sees it. `sideSign` -1 turns it over.
Vector4 CameraSpacePlane(const Camera& camera, const Vector3& point, const Vector3& normal, float sideSign);

/// A disabled camera, on an object of its own that stands where the plane does.
Ptr<Camera> CreateCamera(const std::string& name, const Transform& plane);
void DestroyCamera(Ptr<Camera>& camera);
/// Back to the pool, if there is one.
void ReleaseTexture(Ptr<RenderTexture>& texture);

/// Lets `mirror` see what `viewer` would in a mirror that lies `offset` above the plane. Its near plane is the mirror
/// itself, so nothing below the surface shows.
void Aim(Camera& mirror, const Camera& viewer, const Transform& plane, float offset);

/// While one lives, triangles are seen from their other side, and pixel lights are off if wanted.
class Drawing {
 public:
  explicit Drawing(bool disablesPixelLights);
  ~Drawing();
  Drawing(const Drawing&) = delete;

 private:
  int m_pixelLights;
  bool m_invertedCulling;
};

}  // namespace brelm::PlaneMirror
