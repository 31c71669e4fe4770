#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// For artists, on a point light: writes the light, and where it stands from a character, into one of three slots of
/// that character's shared material, and so of all who wear it.
class CharacterLightTools : public Component {
 public:
  void onFrame() override;

  Ptr<SceneObject> m_Target;
  /// 1, 2 or 3.
  int m_LightIndex = 0;
};

}  // namespace brelm
