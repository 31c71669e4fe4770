/*
 * Provides the geometry and the global drawing state for rendering a scene mirrored in a plane.
 * `Aim` builds the reflection, puts it in front of the viewer's own view and cuts the projection
 * off at the surface. A `Drawing` must then live around the rendering, since a mirrored view turns
 * the winding of triangles round. Cameras and textures belong to the caller, whose pointers are
 * set to null on release.
 */
#include "view/water/PlaneMirror.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm::PlaneMirror {

// Subtracts twice the distance from the plane along its normal, starting from the identity. For
// the plane y = 1, which is (0, 1, 0, -1), row 1 becomes (0, -1, 0, 2), so a point at height 3
// goes to -1.
Matrix4 CalculateReflectionMatrix(const Vector4& plane) {
  Matrix4 reflection;
  reflection.setRow(0, reflection.row(0) - plane * (2 * plane.x));
  reflection.setRow(1, reflection.row(1) - plane * (2 * plane.y));
  reflection.setRow(2, reflection.row(2) - plane * (2 * plane.z));
  return reflection;
}

Vector4 CameraSpacePlane(const Camera& camera, const Vector3& point, const Vector3& normal, float sideSign) {
  const Matrix4 toCamera = camera.worldToCamera();
  const Vector3 seenNormal = toCamera.direction(normal).normalized() * sideSign;
  return Vector4(seenNormal, -Vector3::dot(toCamera.point(point), seenNormal));
}

Ptr<Camera> CreateCamera(const std::string& name, const Transform& plane) {
  const Ptr<Camera> camera = SceneObject::create(name)->addComponent<Camera>();
  // Disabled, so that it draws only when its owner calls for it.
  camera->setEnabled(false);
  camera->transform()->setPosition(plane.position());
  camera->transform()->setRotation(plane.rotation());
  return camera;
}

void DestroyCamera(Ptr<Camera>& camera) {
  if (camera) {
    camera->target = nullptr;
    destroy(camera->object());
  }
  camera = nullptr;
}

void ReleaseTexture(Ptr<RenderTexture>& texture) {
  if (texture) RenderTexture::giveBack(std::exchange(texture, nullptr));
}

void Aim(Camera& mirror, const Camera& viewer, const Transform& plane, float offset) {
  const Vector3 normal = plane.up(), surface = plane.position() + normal * offset;
  const Matrix4 reflection = CalculateReflectionMatrix(Vector4(normal, -Vector3::dot(normal, surface)));
  // A point is mirrored first and then seen by the viewer. This must be set before the next line,
  // where `CameraSpacePlane` reads the mirror's view matrix.
  mirror.setWorldToCamera(viewer.worldToCamera() * reflection);
  mirror.setProjection(viewer.obliqueProjection(CameraSpacePlane(mirror, surface, normal, 1)));

  // The matrices decide what it sees; shaders and sorting ask for its place.
  const Vector3 angles = viewer.transform()->eulerAngles();
  mirror.transform()->setPosition(reflection.point(viewer.transform()->position()));
  mirror.transform()->setEulerAngles({0, angles.y, angles.z});
}

Drawing::Drawing(bool disablesPixelLights)
    : m_pixelLights(QualitySettings::current().pixelLights), m_invertedCulling(Graphics::invertsCulling()) {
  // The former values were already saved by the initializers, so the destructor can restore them
  // even when one `Drawing` lives inside another.
  if (disablesPixelLights) QualitySettings::current().pixelLights = 0;
  Graphics::setInvertsCulling(true);
}

Drawing::~Drawing() {
  QualitySettings::current().pixelLights = m_pixelLights;
  Graphics::setInvertsCulling(m_invertedCulling);
}

}  // namespace brelm::PlaneMirror
