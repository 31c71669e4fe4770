/*
 * Puts a camera under the object that is shown and lets it draw into a texture of the widget's
 * size, which the widget has as its picture.
 */
#include "engine/room/dwellers/Portrait.h"

#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiTexture.h"

namespace room {

void Portrait::onStart() {
  const auto widget = object()->component<UiTexture>();
  const auto picture = make<RenderTexture>(widget->width(), widget->height(), 24);
  widget->setMainTexture(picture);

  const auto camera = SceneObject::create("painter", SceneObject::find(of)->transform())->addComponent<Camera>();
  camera->transform()->setLocalPosition(from);
  // Looks level at the parent's upright axis: from {0, 1.5, 2} the aim is {0, 1.5, 0}, so the way
  // is {0, 0, -2} in the parent's space. The position must be set before.
  camera->transform()->setForward(camera->transform()->parent()->toWorldPoint({0, from.y, 0}) -
                                  camera->transform()->position());
  camera->fieldOfView = 34;
  camera->cullingMask = 1;
  camera->depth = -1;
  camera->clearMode = Camera::ClearMode::Color;
  camera->background = Color(0.45f, 0.62f, 0.6f);
  camera->target = picture;
}

}  // namespace room
