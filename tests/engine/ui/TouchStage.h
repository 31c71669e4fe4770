#pragma once
#include "engine/device/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiStage.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"

namespace engine {

/// A stage whose root is seen by a camera for touches. Places count in units from the middle of the screen, which are
/// pixels at this size.
class TouchStage : public UiStage {
 public:
  TouchStage() {
    const auto object = SceneObject::create("camera");
    object->transform()->setPosition({0, 0, -10});
    view = object->addComponent<Camera>();
    view->orthographic = true;
    view->orthographicSize = 1;
    camera = object->addComponent<UiCamera>();
  }

  static Vector2 pixel(const Vector2& place) { return place + Vector2(667, 375); }
  void touch(TouchPhase phase, const Vector2& place, int finger = 0) {
    Input::touch(finger, phase, pixel(place));
    frame();
  }
  void press(const Vector2& place, int finger = 0) { touch(TouchPhase::Began, place, finger); }
  void move(const Vector2& place, int finger = 0) { touch(TouchPhase::Moved, place, finger); }
  void release(const Vector2& place, int finger = 0) { touch(TouchPhase::Ended, place, finger); }
  void tap(const Vector2& place) {
    press(place);
    release(place);
  }

  /// A widget with a collider of the same size.
  template <class T = UiWidget>
  Ptr<T> addTouchable(const std::string& name, const Vector2& place = {}, const Vector2& size = {100, 100},
                      const Ptr<Transform>& parent = nullptr) {
    const auto widget = add<T>(name, parent);
    widget->transform()->setLocalPosition(Vector3(place));
    widget->setSize(static_cast<int>(size.x), static_cast<int>(size.y));
    widget->object()->template addComponent<BoxCollider>();
    widget->setResizesCollider(true);
    return widget;
  }

  Ptr<Camera> view;
  Ptr<UiCamera> camera;
};

}  // namespace engine
