#pragma once
#include "engine/base/Ptr.h"
#include "engine/device/Input.h"

namespace engine {

class SceneObject;

/// What a component implements besides, to hear what touches, mouse and keys do to its object. All components of the
/// object are told, in their order.
///
/// Mouse buttons count as touches. While one of these runs, `UiCamera::currentTouch` knows the rest.
class UiEventReceiver {
 public:
  virtual ~UiEventReceiver() = default;

  /// A touch has come down on the object, or has let it go, wherever that was.
  virtual void onPress(bool /*pressed*/) {}
  /// Let go on the same object without a drag; the second of two quick ones is a double click as well.
  virtual void onClick() {}
  virtual void onDoubleClick() {}

  // ---- A drag belongs to the object on which it began, wherever it leads.
  virtual void onDragStart() {}
  /// The way in pixels; comes only when there is one.
  virtual void onDrag(const Vector2& /*way*/) {}
  virtual void onDragEnd() {}
  // ---- To the object that something is dragged over, or let go on
  virtual void onDragOver() {}
  virtual void onDragOut() {}
  virtual void onDrop(const Ptr<SceneObject>& /*dropped*/) {}

  /// The mouse has come to lie on the object, or has left it.
  virtual void onHover(bool /*hovered*/) {}
  virtual void onTooltip(bool /*shown*/) {}
  virtual void onScroll(float /*wheel*/) {}

  /// A click selects; a press on another object ends it. Keys go to the selected object.
  virtual void onSelect(bool /*selected*/) {}
  virtual void onKey(Key /*key*/) {}
  /// The return key.
  virtual void onSubmit() {}
};

}  // namespace engine
