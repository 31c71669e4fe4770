#pragma once

namespace brelm {

/// What has to be done when maps change.
class MapTools {
 public:
  /// Lets the scripts get ready.
  static void BeforeUnLoadScene();
  /// Tells scripts, observers and the map's data that the scene is left.
  static void LeaveScene();
};

}  // namespace brelm
