#include "view/materials/Materials.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "view/materials/BuildingDissolveMono.h"
#include "view/materials/CharacterLightTools.h"
#include "view/materials/MaterialEffectController.h"
#include "view/materials/PlayerKalVorenLight.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

void registerMaterials() {
  using Shaders = ShaderControllerDLL;
  registerComponent<Shaders>("ShaderControllerDLL")
      .method("HitLightOn", &Shaders::HitLightOn)
      .method("HitLightOff", &Shaders::HitLightOff)
      .method("EnableFrozon", &Shaders::EnableFrozon)
      .method("EnableGhostLight", &Shaders::EnableGhostLight)
      .method("EnableGray", &Shaders::EnableGray)
      .method("EnableRimlight", &Shaders::EnableRimlight)
      .method("SetRimlightParam", &Shaders::SetRimlightParam)
      .method("ToggleTransparentShader", &Shaders::ToggleTransparentShader)
      .method("ToggleCharactorUIShader", &Shaders::ToggleCharactorUIShader)
      .method("SetRenderQueue", &Shaders::SetRenderQueue)
      .method("EnableKeyword", &Shaders::EnableKeyword)
      .method("ClearEffects", &Shaders::ClearEffects);
  registerComponent<BuildingDissolveMono>("BuildingDissolveMono")
      .property("isDissolving", &BuildingDissolveMono::isDissolving)
      .method("HeightDissolve", &BuildingDissolveMono::HeightDissolve);
  registerComponent<MaterialEffectController>("MaterialEffectController")
      .field("isDissolving", &MaterialEffectController::isDissolving)
      .method("HeightDissolve", &MaterialEffectController::HeightDissolve);

  using Lights = PlayerKalVorenLight;
  registerComponent<Lights>("PlayerKalVorenLight")
      .field("MainLightColor", &Lights::MainLightColor)
      .field("MainLightDir", &Lights::MainLightDir)
      .field("SecondLightColor", &Lights::SecondLightColor)
      .field("SecondLightDir", &Lights::SecondLightDir)
      .field("CombSkillMainLightColor", &Lights::CombSkillMainLightColor)
      .field("CombSkillMainLightDir", &Lights::CombSkillMainLightDir)
      .field("CombSkillSecondLightColor", &Lights::CombSkillSecondLightColor)
      .field("CombSkillSecondLightDir", &Lights::CombSkillSecondLightDir);
  registerComponent<CharacterLightTools>("CharacterLightTools")
      .field("m_Target", &CharacterLightTools::m_Target)
      .field("m_LightIndex", &CharacterLightTools::m_LightIndex);
}

}  // namespace brelm
