#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Lets an artist try out the lens of the first camera in its tree.
class CameraControlTestMono : public Component {
 public:
  void onDebugGui() override;
};

}  // namespace brelm
