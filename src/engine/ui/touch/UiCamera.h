#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiHooks.h"

namespace engine {

class Camera;
class RenderTexture;
class UiTouch;

/// Lets touches, mouse and keys reach the objects that the camera beside it shows, if they have a collider.
///
/// All that are enabled are asked by the depth of their cameras, the highest first, and the first one that finds an
/// object takes the touch. Switching one off and on again brings a changed depth into force.
class UiCamera : public Component {
 public:
  /// What lies on top: of widgets the one that is drawn last, in the world the nearest object.
  enum class Kind { World, Ui };
  Kind kind = Kind::Ui;
  /// One bit for each layer whose objects can be touched. What the camera doesn't draw never can.
  uint32_t receiverMask = 0xffffffff;
  /// Whether the cursor of the mouse goes while fingers are in use. For whoever shows a cursor.
  bool hidesCursor = true;

  const Ptr<Camera>& camera() const;

  struct Hit {
    Ptr<SceneObject> object;
    Ptr<Camera> camera;
    Vector3 point;
  };
  /// What a touch at that point of the screen would reach; no object when there is nothing.
  static Hit hit(const Vector2& position);

  /// The one that shows the windows: of the user interface, and behind all others of its kind. None when there is none.
  static Ptr<UiCamera> main();
  /// The touch that is being told of, or was told of last; none before the first.
  static const Ptr<UiTouch>& currentTouch();
  /// What keys go to.
  static const Ptr<SceneObject>& selected();
  static void select(const Ptr<SceneObject>& object);

  static UiHooks& hooks();
  /// Called for every press, wherever it is.
  static Delegate<void()>& pressNotice();
  /// Called when the screen has got another size.
  static Delegate<void()>& resizeNotice();

  // ---- A picture of its own. The camera then draws into a texture of the size of the screen, and somebody else brings
  // that to the screen. Releasing it sends the camera back to the screen.
  void drawIntoTexture();
  const Ptr<RenderTexture>& texture() const noexcept { return texture_; }
  void releaseTexture();

  void onEnable() override;
  void onDisable() override;

 private:
  friend class UiTouchRouter;
  Hit find(const Vector2& position) const;
  void fitTexture();

  mutable Ptr<Camera> camera_;
  Ptr<RenderTexture> texture_;
};

}  // namespace engine
