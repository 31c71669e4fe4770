#include "engine/ui/touch/UiCamera.h"

#include "engine/device/DeviceFacts.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/touch/UiTouchRouter.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

/// Less than this of a rectangle is nothing that could be touched.
constexpr float kLeastAlpha = 0.001f;

/// The widget that says where an object lies among others: its own, else the lowest one below it.
Ptr<UiWidget> widgetOf(const SceneObject& object) {
  if (const auto own = object.component<UiWidget>()) return own;
  Ptr<UiWidget> lowest;
  for (const Ptr<UiWidget>& widget : object.componentsInChildren<UiWidget>()) {
    if (!lowest || UiWidget::isDrawnBefore(*widget, *lowest)) lowest = widget;
  }
  return lowest;
}

/// Whether the point of the object can be seen: opaque enough, and not cut off.
bool isShown(const SceneObject& object, const Vector3& point) {
  const auto rect = object.componentInParents<UiRect>();
  if (!rect) return true;
  const Ptr<UiPanel> panel = rect->panel();
  return rect->finalAlpha() >= kLeastAlpha && (!panel || panel->contains(point));
}

}  // namespace

const Ptr<Camera>& UiCamera::camera() const {
  if (!camera_) camera_ = object()->component<Camera>();
  return camera_;
}

// ---- What lies under a touch

UiCamera::Hit UiCamera::hit(const Vector2& position) {
  for (const Ptr<UiCamera>& one : UiTouchRouter::current().cameras) {
    if (const Hit hit = one->find(position); hit.object) return hit;
  }
  return {};
}

UiCamera::Hit UiCamera::find(const Vector2& onScreen) const {
  const Ptr<Camera>& camera = this->camera();
  Vector2 position = onScreen;
  // The main camera's picture fills the screen, whatever size it is drawn at.
  if (camera && camera->target && camera == Camera::main()) {
    position.x *= static_cast<float>(camera->target->width()) / static_cast<float>(DeviceFacts::current().screenWidth);
    position.y *=
        static_cast<float>(camera->target->height()) / static_cast<float>(DeviceFacts::current().screenHeight);
  }
  if (!camera || !camera->isActive() || !camera->pixelRect().contains(position)) return {};
  const PhysicsFilter filter{receiverMask & camera->cullingMask & PhysicsFilter::kDefaultLayers};
  const List<PhysicsHit> hits = PhysicsQuery::rayAll(camera->screenRay(position), PhysicsQuery::kEndless, filter);
  Hit top;
  Ptr<UiWidget> topWidget;
  for (const PhysicsHit& hit : hits) {
    const Ptr<SceneObject>& object = hit.collider->object();
    if (kind == Kind::World) return {object, camera, hit.point};
    if (!isShown(*object, hit.point)) continue;
    // Without any widget it lies below all widgets.
    const Ptr<UiWidget> widget = widgetOf(*object);
    if (top.object && (!widget || (topWidget && !UiWidget::isDrawnBefore(*topWidget, *widget)))) continue;
    top = {object, camera, hit.point};
    topWidget = widget;
  }
  return top;
}

void UiCamera::onEnable() {
  auto& cameras = UiTouchRouter::current().cameras;
  cameras.add(this);
  cameras.sort([](const Ptr<UiCamera>& a, const Ptr<UiCamera>& b) {
    return a->camera() && b->camera() && a->camera()->depth > b->camera()->depth;
  });
}
void UiCamera::onDisable() { UiTouchRouter::current().cameras.remove(this); }

// ---- What all share

Ptr<UiCamera> UiCamera::main() {
  Ptr<UiCamera> last;
  for (const Ptr<UiCamera>& one : UiTouchRouter::current().cameras) {
    if (one->kind == Kind::Ui) last = one;
  }
  return last;
}

const Ptr<UiTouch>& UiCamera::currentTouch() { return UiTouchRouter::current().touch; }
const Ptr<SceneObject>& UiCamera::selected() { return UiTouchRouter::current().selected; }
void UiCamera::select(const Ptr<SceneObject>& object) { UiTouchRouter::current().select(object); }
UiHooks& UiCamera::hooks() { return UiTouchRouter::current().hooks; }
Delegate<void()>& UiCamera::pressNotice() { return UiTouchRouter::current().pressNotice; }
Delegate<void()>& UiCamera::resizeNotice() { return UiTouchRouter::current().resizeNotice; }

// ---- A picture of its own

void UiCamera::drawIntoTexture() {
  if (texture_) return;
  const DeviceFacts& device = DeviceFacts::current();
  texture_ = make<RenderTexture>(device.screenWidth, device.screenHeight, 24);
  camera()->target = texture_;
}

void UiCamera::releaseTexture() {
  if (!texture_) return;
  if (camera()->target == texture_) camera()->target = nullptr;
  std::exchange(texture_, nullptr)->release();
}

void UiCamera::fitTexture() {
  if (!texture_) return;
  releaseTexture();
  drawIntoTexture();
}

}  // namespace engine
