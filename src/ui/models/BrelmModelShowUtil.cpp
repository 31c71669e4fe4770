#include "ui/models/BrelmModelShowUtil.h"

#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/SpringManager.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/render/lights/Light.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {

namespace {

void toggleThrough(Ptr<ShaderControllerDLL>& cached, const Component* slot, bool isUI) {
  if (!slot) return;
  if (!cached) cached = BrelmTools::GetOrAddComponent<ShaderControllerDLL>(slot->object());
  cached->ToggleCharactorUIShader(isUI);
}

void toggleMainRenderer(const SceneObject& model, bool isUI) {
  const Ptr<RendererCacher> cacher = model.component<RendererCacher>();
  if (!cacher) return;
  if (cacher->RendererComponent) return toggleThrough(cacher->m_actorShaderCtrl, cacher->RendererComponent.get(), isUI);
  if (const auto nodes = model.component<ActorTransformCacher>())
    toggleThrough(nodes->m_actorShaderCtrl, nodes->CachedMeshRenderer().get(), isUI);
}

void toggleAllModels(const SceneObject& root, bool isUI) {
  for (const Ptr<ActorTransformCacher>& nodes : root.componentsInChildren<ActorTransformCacher>()) {
    toggleThrough(nodes->m_actorShaderCtrl, nodes->RendererComponent.get(), isUI);
    toggleThrough(nodes->m_leftWeaponShaderCtrl, nodes->weaponNodeLeft.get(), isUI);
    toggleThrough(nodes->m_rightWeaponShaderCtrl, nodes->weaponNodeRight.get(), isUI);
  }
}

}  // namespace

void BrelmModelShowUtil::ToggleModelUIShader(const Ptr<SceneObject>& model, bool isUI, bool, bool setCharacterLight,
                                             bool bTraverseSubNode) {
  if (!model) return;
  bTraverseSubNode ? toggleAllModels(*model, isUI) : toggleMainRenderer(*model, isUI);
  for (const Ptr<WeaponTrail>& trail : model->componentsInChildren<WeaponTrail>(true)) trail->setEnabled(!isUI);
  if (!setCharacterLight) return;
  if (const auto lights = model->componentInParents<CharacterLightController>()) lights->SetTarget(lights->object());
}

void BrelmModelShowUtil::DirectToggleUIShader(const Ptr<SceneObject>& model, bool isUI, bool) {
  if (!model) return;
  for (const Ptr<Renderer>& renderer : model->componentsInChildren<Renderer>())
    BrelmTools::GetOrAddComponent<ShaderControllerDLL>(renderer->object())->ToggleCharactorUIShader(isUI);
}

void BrelmModelShowUtil::RefreshCharacterLightTarget(const Ptr<SceneObject>& model) {
  if (const auto lights = model ? model->componentInParents<CharacterLightController>() : nullptr)
    lights->SetTarget(model);
}

void BrelmModelShowUtil::EnableModelShadow(const Ptr<SceneObject>& model, bool bEnable, bool setLight) {
  if (!model) return;
  for (const Ptr<Renderer>& renderer : model->componentsInChildren<Renderer>())
    renderer->shadowMode = bEnable ? Renderer::ShadowMode::On : Renderer::ShadowMode::Off;
  if (!setLight) return;
  for (const Ptr<Light>& light : model->componentsInChildren<Light>())
    light->shadows = bEnable ? Light::Shadows::Soft : Light::Shadows::None;
}

void BrelmModelShowUtil::EnableModelSprings(const Ptr<SceneObject>& model, bool bEnable) {
  if (!model) return;
  for (const Ptr<SpringManager>& springs : model->componentsInChildren<SpringManager>()) springs->setEnabled(bEnable);
}

void BrelmModelShowUtil::SetModelGray(const Ptr<SceneObject>& model, bool bGray) {
  const Ptr<RendererCacher> cacher = model ? model->component<RendererCacher>() : nullptr;
  if (!cacher || !cacher->RendererComponent) return;
  for (const Ptr<Material>& material : cacher->RendererComponent->materials()) {
    if (material) material->setFloat("_Gray", bGray ? 1 : 0);
  }
}

}  // namespace brelm
