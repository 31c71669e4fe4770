#pragma once
#include <string_view>

#include "Ground.h"
#include "engine/scene/Transform.h"

namespace brelm {

class SceneActor;

/// What the file log can tell of larger things.
class FileLogEx {
 public:
  /// Where battle code changes an actor's hit points. Nothing is recorded.
  static void PushHP(const SceneActor*, std::string_view) {}
  /// The names of the node and of all below it, indented by one tab for each level.
  static void LogTree(const Ptr<Transform>& root);
};

}  // namespace brelm
