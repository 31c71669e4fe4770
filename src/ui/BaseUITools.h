#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace engine {
class Camera;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class SceneActor;

/// What stands over a head; each has a height of its own.
enum class HeadIconType { HP = 0, AttackTips = 1, Chat = 2, Tip = 3, Tip3D = 4, Lock = 5, GuildCityBuilding = 6 };

/// Between the world and the interface.
class BaseUITools {
 public:
  /// The x of a point behind the camera, and both x and y of one that is too far outside of the screen.
  static constexpr float kBehindCamera = 2147483648.0f, kOffScreen = 10000;

  /// From the middle of the screen, in the interface's own pixels. With a size, something of that size is kept inside
  /// the screen until the point is further out than that.
  static Vector3 WordldToScreenPos(const Ptr<Camera>& camera, const Vector3& position, const Vector2& size = {});
  static Vector3 WorldToScreenPos(const Vector3& worldPos, const Vector2& size = {});
  /// That which follows the hero, or else the main one.
  static Ptr<Camera> GetMainCamera();

  /// Puts the node over the actor's head, or hides it and answers false. Only over a lesser monster does it go after
  /// the duration; times of -1 mean for ever.
  static bool SetPosition(const Ptr<Transform>& trans, SceneActor* creature, double lastShowTime, float duration,
                          HeadIconType type, float widthOffset = 0, bool isSetParent = false, bool bIgnoreHide = false);
  static void SetPos(SceneActor* creature, const Ptr<Transform>& trans, float widthOffset, HeadIconType type,
                     bool isSetParent = false);

  /// The whole tree; or all of it but what is on the other layer, and below that.
  static void SetLayer(const Ptr<SceneObject>& gb, int layer);
  static void SetLayerExcept(const Ptr<SceneObject>& gb, int layer, int exceptLayer);
};

}  // namespace brelm
