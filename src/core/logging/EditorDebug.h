#pragma once
#include <string_view>

namespace brelm {

/// The developer's log for what only matters in the editor.
class EditorDebug {
 public:
  static void Log(std::string_view message);
  /// With the number of the frame in front: the server's in a lockstep battle.
  static void LogError(std::string_view message);
};

}  // namespace brelm
