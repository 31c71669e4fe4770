#pragma once

#include <array>

#include "Ground.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
}

namespace brelm {

/// Comes with a hero's model. While the scene is dimmed, or the hero plays a combine skill, it lights the body and both
/// weapons with two lights of its own.
class PlayerKalVorenLight : public Component {
 public:
  void onStart() override;
  void onFrame() override;

  /// Directions are in the model's space; their w is passed on.
  Vector4 MainLightColor, MainLightDir, SecondLightColor, SecondLightDir;
  /// For combine skills, unless the main direction is zero.
  Vector4 CombSkillMainLightColor, CombSkillMainLightDir, CombSkillSecondLightColor, CombSkillSecondLightDir;

 private:
  void UpdateKalVorenLights(Material& material, bool isInCombineSkill) const;

  /// The nodes of the body and of the weapons.
  std::array<Ptr<Transform>, 3> Trans;
};

}  // namespace brelm
