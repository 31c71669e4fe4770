#include "view/camera/Scene3DUICamera.h"

#include "core/settings/LayerConstants.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

uint32_t sceneNamesMask() { return 1u << (LayerConstants::TDName() & 31); }

}  // namespace

void Scene3DUICamera::SetRenderTarget() {
  const Ptr<SceneColorDepthRT>& targets = Shared()._SceneRTGamma;
  if (!camera || !targets) return;
  camera->target = targets->gammaRT;
  camera->depthTarget = targets->depthRT;
}

void Scene3DUICamera::onEnable() {
  if (!camera) camera = object()->component<Camera>();
  SetRenderTarget();
  if (const Ptr<Camera>& scene = Shared()._SceneCamera) scene->cullingMask &= ~sceneNamesMask();
  if (gammaCamera || SceneObject::find("_GameRoot")) return;

  const Ptr<Template> original = AssetStore::load<Template>("GammaToLinearCamera");
  if (!original) return Log::error("Can not load GammaToLinearCamera...");
  constexpr int kNeverSaved = 20;
  gammaCamera = original->create();
  gammaCamera->hideFlags = kNeverSaved;
}

void Scene3DUICamera::onBeforeCull() {
  const Ptr<Camera>& scene = Shared()._SceneCamera;
  if (!scene || !camera) return;
  camera->copySettings(*scene);
  camera->depth = scene->depth + 1;
  camera->clearMode = Camera::ClearMode::Nothing;
  camera->cullingMask = sceneNamesMask();
  camera->hdr = false;
}

void Scene3DUICamera::onDisable() {
  if (camera) camera->target = camera->depthTarget = nullptr;
}

void Scene3DUICamera::onDestroy() { destroyNow(gammaCamera); }

}  // namespace brelm
