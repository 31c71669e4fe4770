#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Connects the platforms' services with the root object.
class SDKMono : public Component {
 public:
  /// Starts the channel's SDK.
  static void OnBeforeSceneLoadRuntimeMethod();
};

}  // namespace brelm
