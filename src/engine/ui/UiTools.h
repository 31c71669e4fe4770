#pragma once
#include "engine/math/Bounds.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// What is done to whole trees of widgets.
class UiTools {
 public:
  /// Hides a node by parking it far away from its home position, or brings it back; it stays active. The home position
  /// is the local one at the first time, and kept from then on.
  static void show(const Ptr<Transform>& node, bool visible);
  /// Whether the node or one above it is hidden in this way.
  static bool isHidden(const Ptr<Transform>& node);
  /// How far hiding has moved the node itself, as its parent sees it.
  static Vector3 hiddenWay(const Transform& node);
  /// Notes the home position unless there is one.
  static void noteHome(const Ptr<Transform>& node);
  /// Forgets the homes of all nodes that are not hidden now.
  static void forgetHomes();

  /// With the children: if none of the direct ones is switched on after the node is, all of them are.
  static void setActive(const Ptr<SceneObject>& object, bool active, bool withChildren = true);

  /// The object and all below it.
  static void setLayer(const Ptr<SceneObject>& object, int layer);
  /// The same, but leaves alone what is on the other layer, with all below it.
  static void setLayerExcept(const Ptr<SceneObject>& object, int layer, int except);

  /// The box around the content's own widget and all active ones below it, in the space of the other object. What is
  /// hidden in the content does not count. Without any it is empty, and lies where the content is.
  static Bounds bounds(const Transform& space, const Transform& content, bool inactiveToo = false,
                       bool withChildren = true);
};

}  // namespace engine
