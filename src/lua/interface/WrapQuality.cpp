#include "lua/interface/WrapQuality.h"

#include "core/events/EventSys.h"
#include "core/settings/BrApplication.h"
#include "core/start/GameRoot.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/TimelineDirector.h"
#include "engine/effects/Cloth.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/interface/Forward.h"
#include "lua/interface/WrapSys.h"
#include "resources/textures/TextureManager.h"
#include "tools/PerfDebugTool.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "view/audio/AudioSys.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/lighting/rigs/MultiLightsController.h"
#include "view/passes/FXAA.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/post/UICameraPostEffects.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/CSM.h"

namespace brelm {
namespace {

/// None also for a node that is missing or destroyed.
template <class T>
Ptr<T> drawingPartOf(const Ptr<Transform>& node) {
  return node ? node->object()->component<T>() : nullptr;
}

// ---- Quality and screen effects

void SetQualityData(QualityLevel level) {
  QualitySys::SetAllQualityLevels(level, true);
  EventSys::AddEventNow(EEventType::ManualChangeQuality);
}

void EnableMotionBlur(float maxBlurDist, float toMaxTime, float toZeroTime, float strength) {
  BrelmTools::GetOrAddComponent<UICameraPostEffects>(BrelmUIManager::Instance()->GetUICameraTrans()->object())
      ->EnableMotionBlur(RadialBlurType::vary, maxBlurDist, toMaxTime, toZeroTime, strength, nullptr);
}

void SetNeedSceneRT(const Ptr<Transform>& camera, bool need) {
  if (const auto driver = drawingPartOf<PostEffectsBehaviour>(camera)) driver->SetNeedSceneRT(need);
}

Ptr<RenderTexture> GetSceneRT(const Ptr<Transform>& camera) {
  const auto driver = drawingPartOf<PostEffectsBehaviour>(camera);
  return driver ? driver->GetRenderRT() : nullptr;
}

// ---- Materials

Ptr<Material> ownMaterialOf(const Ptr<Transform>& node) {
  const auto renderer = drawingPartOf<MeshRenderer>(node);
  return renderer && renderer->sharedMaterial() ? renderer->material() : nullptr;
}

void SetMaterialNumber(const Ptr<Transform>& node, const std::string& name, float value) {
  if (const auto material = ownMaterialOf(node)) material->setFloat(name, value);
}

void SetMaterialPicture(const Ptr<Transform>& node, const std::string& name, const Ptr<Texture>& value) {
  if (const auto material = ownMaterialOf(node)) material->setTexture(name, value);
}

void SetMaterialTexture(const Ptr<Transform>& node, const std::string& name, const std::string& textureName,
                        const Delegate<void()>& callback) {
  TextureManager::Instance()->LoadTextureAsync(
      textureName, [=](const Ptr<Object>& resource, const std::string&, const Ptr<Object>&) {
        const auto texture = as<Texture>(resource);
        if (!node || !texture) return;
        SetMaterialPicture(node, name, texture);
        if (callback) callback();
      });
}

// ---- Lights

void SetModelLight(const Ptr<Transform>& model, const Ptr<Transform>& lightRoot) {
  if (!model || !lightRoot) return;
  const auto lights = BrelmTools::GetOrAddComponent<CharacterLightController>(model->object());
  const auto lightNamed = [&](const char* name) {
    const Ptr<Transform> node = BrelmUITools::GetTrans(lightRoot, name);
    if (!node) throw NullReference(concat(lightRoot->object()->name(), " has no ", name));
    return drawingPartOf<Light>(node);
  };
  lights->m_mainLight = lightNamed("shaderLight");
  lights->m_secLight = lightNamed("secLight");
  lights->m_thirdLight = lightNamed("thridlight");
}

void SetModelThirdLight(const Ptr<Transform>& model, const Ptr<Transform>& light) {
  if (model && light)
    BrelmTools::GetOrAddComponent<CharacterLightController>(model->object())->m_thirdLight =
        drawingPartOf<Light>(light);
}

void EnableMultiLightController(const Ptr<SceneObject>& gb, bool enable) {
  if (const auto lights = gb ? gb->componentInChildren<MultiLightsController>() : nullptr) lights->setEnabled(enable);
}

void AddCSMComponent(const Ptr<Transform>& camera) {
  if (camera) BrelmTools::GetOrAddComponent<CSM>(camera->object());
}

// ---- Particles, cloth, timelines, music

Ptr<ParticleSystem> particlesBelow(const Ptr<Transform>& node) {
  return required(node.get()).object()->componentInChildren<ParticleSystem>();
}

void PlayParticleSystem(const Ptr<Transform>& node) {
  const auto particles = particlesBelow(node);
  if (!particles) return;
  particles->simulate(0);
  particles->play();
}

void StopParticleSystem(const Ptr<Transform>& node) {
  if (const auto particles = particlesBelow(node)) particles->stop();
}

void EnabledClothComponent(const Ptr<Transform>& node, bool enabled) {
  if (const auto cloth = required(node.get()).object()->component<Cloth>()) cloth->setEnabled(enabled);
}

double GetTimelineDuration(const Ptr<TimelineDirector>& director) { return required(director.get()).duration(); }

void AudioPause(bool isPause) { isPause ? AudioSys::Instance()->PauseMusic() : AudioSys::Instance()->ResumeMusic(); }

}  // namespace

void WrapQuality::Register(TypeBuilder<WrapSys>& wrapSys) {
  wrapSys.function("GetDeviceQuality", forwarded<&DeviceQualityMgr::GetDeviceQuality>)
      .function("GetQualityData", &QualitySys::GetSceneQualityLevel)
      .function("SetQualityData", &SetQualityData)
      .function("ReSetFPS", &ReSetFPS)
      .function("EnableRealtimeShadow", +[](bool) {});
  wrapSys.function("PostprocessToggleDOF", &PostprocessToggleDOF)
      .function("EnableMotionBlur", &EnableMotionBlur)
      .function("EnableAntiAliasing", &EnableAntiAliasing)
      .function("EnableSkinRender", &EnableSkinRender)
      .function("EnableCameraPostEffects", &EnableCameraPostEffects)
      .function("SetNeedSceneRT", &SetNeedSceneRT)
      .function("GetSceneRT", &GetSceneRT);
  wrapSys.function("SetMaterialParam", &SetMaterialNumber)
      .function("SetMaterialParam", &SetMaterialPicture)
      .function("SetMaterialTexture", &SetMaterialTexture, nullptr);
  wrapSys.function("SetModelLight", &SetModelLight)
      .function("SetModelThirdLight", &SetModelThirdLight)
      .function("PushDirectorLightState", forwarded<&CWeatherSys::PushRealTimeLightState>)
      .function("PopDirectorLightState", forwarded<&CWeatherSys::PopRealTimeLightState>)
      .function("SetMainLightActive", forwarded<&CWeatherSys::SetMainLightActive>)
      .function("EnableMultiLightController", &EnableMultiLightController)
      .function("AddCSMComponent", &AddCSMComponent);
  wrapSys.function("PlayParticleSystem", &PlayParticleSystem)
      .function("StopParticleSystem", &StopParticleSystem)
      .function("EnabledClothComponent", &EnabledClothComponent)
      .function("GetTimelineDuration", &GetTimelineDuration)
      .function("AudioPause", &AudioPause);
}

void WrapQuality::ReSetFPS(int fps) {
  BrApplication::setTargetFrameRate(fps);
  GameRoot::ms_gameFPS() = fps;
  GameRoot::ms_uiFPS() = fps;
}

void WrapQuality::EnableAntiAliasing(bool enable) { FXAA::Shared().FxaaEnabled = enable; }

void WrapQuality::EnableSkinRender(bool enable) {
  PerfDebugTool::Shared().SEnableSkin = enable;
  CameraEffect::RefreshQualitySet();
}

void WrapQuality::EnableCameraPostEffects(const Ptr<Camera>& camera, bool enable) {
  if (const auto driver = drawingPartOf<PostEffectsBehaviour>(camera ? camera->transform() : nullptr))
    driver->setEnabled(enable);
}

void WrapQuality::PostprocessToggleDOF(bool enable) {
  if (!enable || QualitySys::CheckEnableCameraEffect(CameraEffectType::Bloom))
    EventSys::AddEventNow(EEventType::SwitchCameraEventTarget, nullptr, box(enable));
}

}  // namespace brelm
