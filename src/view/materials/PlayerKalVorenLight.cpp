#include "view/materials/PlayerKalVorenLight.h"

#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/tools/M2Util.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

constexpr float kCombineLightStrength = 0.5f;

struct Uniforms {
  PropertyId _MainLightColorID = "_PlayerLightColor", _MainLightDirID = "_WorldSpaceLightDir";
  PropertyId _SecLightColorID = "_SecPlayerLightColor", _SecLightDirID = "_SecWorldSpaceLightDir";
  PropertyId _CombineLightStrengthID = "_CombineLightStrength";
};

}  // namespace

void PlayerKalVorenLight::onStart() {
  if (const auto nodes = object()->component<ActorTransformCacher>())
    Trans = {nodes->MeshRenderer, nodes->weaponNodeLeft, nodes->weaponNodeRight};
}

void PlayerKalVorenLight::onFrame() {
  const bool isInCombineSkill = M2Util::IsHeroInCombineSkill();
  const auto& scene = SceneShaderController::Instance();
  if (!isInCombineSkill && (!scene || scene->m_LightStrength == 1)) return;
  for (const Ptr<Transform>& node : Trans) {
    const Ptr<Renderer> renderer = node ? node->object()->componentInChildren<Renderer>() : nullptr;
    if (const Ptr<Material> material = renderer ? renderer->material() : nullptr)
      UpdateKalVorenLights(*material, isInCombineSkill);
  }
}

void PlayerKalVorenLight::UpdateKalVorenLights(Material& material, bool isInCombineSkill) const {
  const bool combined = isInCombineSkill && CombSkillMainLightDir != Vector4::zero;
  const auto inWorld = [this](const Vector4& dir) { return Vector4(transform()->toWorldDirection(dir.xyz()), dir.w); };
  const Uniforms& ids = processState<Uniforms>();
  material.setVector(ids._MainLightColorID, combined ? CombSkillMainLightColor : MainLightColor);
  material.setVector(ids._MainLightDirID, inWorld(combined ? CombSkillMainLightDir : MainLightDir));
  material.setVector(ids._SecLightColorID, combined ? CombSkillSecondLightColor : SecondLightColor);
  material.setVector(ids._SecLightDirID, inWorld(combined ? CombSkillSecondLightDir : SecondLightDir));
  material.setFloat(ids._CombineLightStrengthID, combined ? kCombineLightStrength : 0);
}

}  // namespace brelm
