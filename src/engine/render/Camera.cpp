/*
 * Answers where things lie for a camera and hands the drawing itself to RenderStep. Points go from
 * the world through the view matrix and the projection to the viewport and on to pixels; the way
 * back solves the projection at a given distance. Matrices and aspect are computed at each call
 * from the settings and the transform, unless one has been set, which then wins. Enabled cameras
 * stand in a list for the whole process, from which `main` and `all` choose.
 */
#include "engine/render/Camera.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/device/DeviceFacts.h"
#include "engine/math/Ray.h"
#include "engine/math/Vector4.h"
#include "engine/render/Active.h"
#include "engine/render/Painter.h"
#include "engine/render/RenderStep.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

struct Notices {
  Camera::Notice beforeCull, beforeRender, afterRender;
};

/// Where a point of the picture (-1 to 1) lies at that distance, seen from the camera, which looks along -z: two lines
/// of the projection solved for x and y. An inverse would lose the far points to rounding.
Vector3 placeAt(const Matrix4& projection, const Vector2& picture, float distance) {
  // A point shows at picture.x when row 0 times it equals picture.x times row 3 times it, so this
  // difference times the point is 0. With z = -distance and w = 1 known, x and y remain on one
  // side and `a` is the other.
  const Vector4 across = projection.row(0) - projection.row(3) * picture.x;
  const Vector4 up = projection.row(1) - projection.row(3) * picture.y;
  const float a = across.z * distance - across.w, b = up.z * distance - up.w;
  const float size = across.x * up.y - across.y * up.x;
  // The two lines are parallel and have no single crossing; the point straight ahead stands in.
  if (size == 0) return {0, 0, -distance};
  return {(a * up.y - across.y * b) / size, (across.x * b - a * up.x) / size, -distance};
}

float sign(float value) { return value > 0 ? 1.0f : value < 0 ? -1.0f : 0.0f; }

}  // namespace

// ---- All cameras

void Camera::onEnable() { Active<Camera>::add(this); }
void Camera::onDisable() { Active<Camera>::remove(this); }

Ptr<Camera> Camera::main() {
  for (const Ptr<Camera>& camera : Active<Camera>::all()) {
    if (camera && camera->object()->tag() == "MainCamera") return camera;
  }
  return nullptr;
}

Ptr<Camera> Camera::current() {
  const auto& drawing = DrawState::get().cameras;
  // A camera may draw in the middle of another's drawing, so the innermost is the last.
  return drawing.empty() ? Ptr<Camera>() : drawing.back();
}

List<Ptr<Camera>> Camera::all() {
  List<Ptr<Camera>> cameras = Active<Camera>::list();
  cameras.sort([](const Ptr<Camera>& a, const Ptr<Camera>& b) { return a->depth < b->depth; });
  return cameras;
}

Camera::Notice& Camera::beforeCullOfAny() { return processState<Notices>().beforeCull; }
Camera::Notice& Camera::beforeRenderOfAny() { return processState<Notices>().beforeRender; }
Camera::Notice& Camera::afterRenderOfAny() { return processState<Notices>().afterRender; }

// ---- Picture and matrices

Rect Camera::pixelRect() const {
  const auto& device = DeviceFacts::current();
  const Vector2 size(static_cast<float>(target ? target->width() : device.screenWidth),
                     static_cast<float>(target ? target->height() : device.screenHeight));
  // On a target of 1920 by 1080, the viewport {0.5, 0, 0.5, 1} gives x 960, y 0 and a size of 960
  // by 1080.
  return {Vector2::scale(viewport.min(), size), Vector2::scale(viewport.size(), size)};
}
int Camera::pixelWidth() const { return truncateTo<int>(pixelRect().width); }
int Camera::pixelHeight() const { return truncateTo<int>(pixelRect().height); }

float Camera::aspect() const {
  const Rect pixels = pixelRect();
  return aspect_.value_or(pixels.height > 0 ? pixels.width / pixels.height : 1);
}

Matrix4 Camera::cameraToWorld() const {
  // A view matrix that was set replaces the transform altogether. `worldToCamera` asks this method
  // only when none is set, so the two never call each other in a circle.
  if (worldToCamera_) return worldToCamera_->inverse();
  // Cameras look along -z, objects along z.
  Matrix4 place = Matrix4::placement(transform()->position(), transform()->rotation());
  // Only position and rotation went in, so the object's scale does not change the view.
  place.setColumn(2, -place.column(2));
  return place;
}

Matrix4 Camera::worldToCamera() const { return worldToCamera_ ? *worldToCamera_ : cameraToWorld().inverse(); }

Matrix4 Camera::projection() const {
  if (projection_) return *projection_;
  if (!orthographic) return Matrix4::perspective(fieldOfView, aspect(), near, far);
  const float up = orthographicSize, right = up * aspect();
  return Matrix4::orthographic(-right, right, -up, up, near, far);
}

Matrix4 Camera::obliqueProjection(const Vector4& plane) const {
  Matrix4 matrix = projection();
  // The corner of the far side towards which the plane's normal points, taken back into the
  // camera's space.
  const Vector4 corner = matrix.inverse() * Vector4(sign(plane.x), sign(plane.y), 1, 1);
  // Depth plus w becomes a multiple of the plane: 0 on the plane, which makes depth -w, the near
  // limit, and 2 at the corner, where w is 1 and depth thus 1, the far limit. Rows 0, 1 and 3
  // stay, so nothing moves in the picture, but the depths in between are spread differently.
  matrix.setRow(2, plane * (2 / Vector4::dot(plane, corner)) - matrix.row(3));
  return matrix;
}

// ---- Conversions

Vector3 Camera::worldToViewport(const Vector3& point) const {
  const Vector3 seen = worldToCamera().point(point);
  const Vector4 place = projection() * Vector4(seen.x, seen.y, seen.z, 1);
  // Halves and divides in one step: x = 2 with w = 4 gives 2 * 0.125 + 0.5 = 0.75. A w of 0 has no
  // place in the picture and yields the middle. Points behind the camera get a result too; their
  // negative z tells them apart.
  const float scale = place.w == 0 ? 0 : 0.5f / place.w;
  return {place.x * scale + 0.5f, place.y * scale + 0.5f, -seen.z};
}

Vector3 Camera::viewportToWorld(const Vector3& point) const {
  // z counts along the camera's axis, not along the line to the point, so equal z means a plane
  // parallel to the picture.
  return cameraToWorld().point(placeAt(projection(), point.xy() * 2 - Vector2(1, 1), point.z));
}

Vector3 Camera::viewportToScreen(const Vector3& point) const {
  const Rect pixels = pixelRect();
  return Vector3(pixels.min() + Vector2::scale(point.xy(), pixels.size()), point.z);
}
Vector3 Camera::screenToViewport(const Vector3& point) const {
  const Rect pixels = pixelRect();
  return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}
Vector3 Camera::worldToScreen(const Vector3& point) const { return viewportToScreen(worldToViewport(point)); }
Vector3 Camera::screenToWorld(const Vector3& point) const { return viewportToWorld(screenToViewport(point)); }

Ray Camera::viewportRay(const Vector2& point) const {
  const Vector3 begin = viewportToWorld(Vector3(point, near));
  // Two places behind the same picture point, one unit of depth apart, give the direction. That
  // holds for an orthographic lens too, where the rays run parallel from different beginnings.
  return {begin, viewportToWorld(Vector3(point, near + 1)) - begin};
}
Ray Camera::screenRay(const Vector2& point) const { return viewportRay(screenToViewport(Vector3(point)).xy()); }

List<Vector3> Camera::frustumCorners(const Rect& part, float distance) const {
  const Matrix4 lens = projection();
  List<Vector3> corners;
  for (const Vector2& share : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    const Vector2 picture = (part.min() + Vector2::scale(part.size(), share)) * 2 - Vector2(1, 1);
    const Vector3 place = placeAt(lens, picture, distance);
    // `placeAt` looks along -z, but the object's own space has forward along z, hence the positive
    // distance.
    corners.add({place.x, place.y, distance});
  }
  return corners;
}

// ---- Drawing

void Camera::render() { RenderStep::draw(this, replacement_, replacementTag_); }
// Leaves the replacement that was set as it is; only this drawing uses the given shader.
void Camera::renderWith(const Ptr<Shader>& shader, const std::string& tag) { RenderStep::draw(this, shader, tag); }
void Camera::setReplacement(const Ptr<Shader>& shader, const std::string& tag) {
  replacement_ = shader;
  replacementTag_ = tag;
}

void Camera::copySettings(const Camera& other) {
  // This takes along an aspect and matrices that were set, so a view matrix of the other still
  // overrules the place copied below. Replacement shader, buffers and enabled state are not part
  // of it.
  CameraSettings::operator=(other);
  transform()->setPosition(other.transform()->position());
  transform()->setRotation(other.transform()->rotation());
}

void Camera::addBuffer(Event event, const Ptr<CommandBuffer>& buffer) {
  // The event's number is the index, so `buffers_` needs as many lists as there are events. An
  // empty pointer is ignored; the same buffer may stand there more than once.
  if (buffer) buffers_[static_cast<int>(event)].add(buffer);
}
void Camera::removeBuffer(Event event, const Ptr<CommandBuffer>& buffer) {
  buffers_[static_cast<int>(event)].removeIf([&](const auto& one) { return one.raw() == buffer.raw(); });
}

}  // namespace engine
