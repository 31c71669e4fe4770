#pragma once
#include <string>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace room {
using namespace engine;

/// Shows somebody of the room in the texture widget on its object.
class Portrait : public Component {
 public:
  /// The name of the one who is shown, and where the camera stands, as seen from there.
  std::string of;
  Vector3 from;

  void onStart() override;
};

}  // namespace room
