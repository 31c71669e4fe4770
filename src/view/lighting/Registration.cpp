#include "view/lighting/Registration.h"

#include "core/systems/RegisterSystem.h"
#include "engine/assets/DataFile.h"
#include "engine/render/lights/ReflectionProbe.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/AtmosphericScattering.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/DenseFog.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/lighting/PrefabLightmapMono.h"
#include "view/lighting/SceneAmbientColorController.h"
#include "view/lighting/SceneFogController.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/WaterTrigger.h"
#include "view/lighting/props/LightProps.h"
#include "view/lighting/props/SceneProps.h"
#include "view/lighting/tracks/LightTracks.h"
#include "view/lighting/tracks/TextPlayableTrack.h"
#include "view/water/WaterRenderer.h"

namespace brelm {
namespace {

void registerSceneLight() {
  using Shading = SceneShaderController;
  registerComponent<Shading>("SceneShaderController")
      .property("m_Fog", &Shading::m_Fog, &Shading::SetFog)
      .field("m_lightMapTexture", &Shading::m_lightMapTexture)
      .field("m_lightColorTexture", &Shading::m_lightColorTexture)
      .field("m_lightMapTexture2", &Shading::m_lightMapTexture2)
      .field("m_lightColorTexture2", &Shading::m_lightColorTexture2)
      .field("m_ShadowColor", &Shading::m_ShadowColor)
      .field("m_LightMapWeight", &Shading::m_LightMapWeight)
      .field("m_PointLightColor", &Shading::m_PointLightColor)
      .field("m_PointLightIntensity", &Shading::m_PointLightIntensity)
      .field("m_GlobalLight", &Shading::m_GlobalLight)
      .field("m_DefaultAmbientColor", &Shading::m_DefaultAmbientColor)
      .field("m_cameraLightColor", &Shading::m_cameraLightColor)
      .field("m_cameraLightIntensity", &Shading::m_cameraLightIntensity)
      .field("m_LightStrength", &Shading::m_LightStrength)
      .field("m_PlayerLightAngle", &Shading::m_PlayerLightAngle)
      .field("m_sceneReflectionProbe", &Shading::m_sceneReflectionProbe)
      .field("m_BrdfTex", &Shading::m_BrdfTex)
      .field("m_DiffuseIBLTex", &Shading::m_DiffuseIBLTex)
      .field("m_SpecularIBLTex", &Shading::m_SpecularIBLTex)
      .field("m_EnvIntensity", &Shading::m_EnvIntensity)
      .field("m_RoughnessScale", &Shading::m_RoughnessScale)
      .field("m_DiffuseIntensity", &Shading::m_DiffuseIntensity)
      .field("m_SpecularIntensity", &Shading::m_SpecularIntensity)
      .field("m_FogColor", &Shading::m_FogColor)
      .field("m_FogDensity", &Shading::m_FogDensity)
      .field("m_FogStartDistance", &Shading::m_FogStartDistance)
      .field("m_FogEndDistance", &Shading::m_FogEndDistance)
      .field("m_FogMode", &Shading::m_FogMode)
      .field("EnviromentLightingSource", &Shading::EnviromentLightingSource)
      .field("SkyColor", &Shading::SkyColor)
      .field("EquatorColor", &Shading::EquatorColor)
      .field("GroundColor", &Shading::GroundColor)
      .field("m_affectActorShadow", &Shading::m_affectActorShadow)
      .field("m_actorShadowParams", &Shading::m_actorShadowParams);
  TypeBuilder<PrefabLightmapMono::RendererInfo>("RendererInfo")
      .field("lightmapIndex", &PrefabLightmapMono::RendererInfo::lightmapIndex)
      .field("lightmapOffsetScale", &PrefabLightmapMono::RendererInfo::lightmapOffsetScale);
  using Baked = PrefabLightmapMono;
  registerComponent<Baked>("PrefabLightmapMono")
      .method("ApplyLightData", &Baked::ApplyLightData)
      .method("ApplyBySceneID", &Baked::ApplyBySceneID)
      .method("StoreLightMapInfo", &Baked::StoreLightMapInfo)
      .field("m_render", &Baked::m_render)
      .field("m_lightIndex", &Baked::m_lightIndex)
      .field("m_lightScale", &Baked::m_lightScale)
      .field("m_ApplyScaleOffset", &Baked::m_ApplyScaleOffset)
      .field("m_lightScaleList", &Baked::m_lightScaleList)
      .field("m_sceneIdList", &Baked::m_sceneIdList);
}

void registerZones() {
  using Fog = SceneFogController;
  registerComponent<Fog>("SceneFogController")
      .field("targetMode", &Fog::targetMode)
      .field("targetStartDistance", &Fog::targetStartDistance)
      .field("targetEndDistance", &Fog::targetEndDistance)
      .field("targetDensity", &Fog::targetDensity)
      .field("targetColor", &Fog::targetColor)
      .field("densityChangeSpeed", &Fog::densityChangeSpeed)
      .field("colorChangeSpeed", &Fog::colorChangeSpeed)
      .field("TargetSkyBox", &Fog::TargetSkyBox)
      .field("skyboxMulColor", &Fog::skyboxMulColor)
      .field("skyboxItensityScale", &Fog::skyboxItensityScale);
  using Ambient = SceneAmbientColorController;
  registerComponent<Ambient>("SceneAmbientColorController")
      .field("m_TargetColor", &Ambient::m_TargetColor)
      .field("m_ColorChangeSpeed", &Ambient::m_ColorChangeSpeed);
  registerComponent<WaterTrigger>("WaterTrigger").field("water_renderer", &WaterTrigger::water_renderer);
  TypeBuilder<FogSettings>("FogSettings")
      .field("fog", &FogSettings::fog)
      .field("fogColor", &FogSettings::fogColor)
      .field("fogDensity", &FogSettings::fogDensity)
      .field("fogMode", &FogSettings::fogMode)
      .field("fogStartDistance", &FogSettings::fogStartDistance)
      .field("fogEndDistance", &FogSettings::fogEndDistance);
  TypeBuilder<EnvSettings>("EnvSettings")
      .field("ambientMode", &EnvSettings::ambientMode)
      .field("ambientSkyColor", &EnvSettings::ambientSkyColor)
      .field("ambientEquatorColor", &EnvSettings::ambientEquatorColor)
      .field("ambientGroundColor", &EnvSettings::ambientGroundColor);
  registerComponent<EnviorenmentSettings>("EnviorenmentSettings")
      .field("m_fogSetting", &EnviorenmentSettings::m_fogSetting)
      .field("m_envSetting", &EnviorenmentSettings::m_envSetting);
}

void registerAir() {
  registerComponent<DenseFog>("DenseFog");
  using Air = AtmosphericScattering;
  registerComponent<Air>("AtmosphericScattering")
      .field("worldRayleighColor", &Air::worldRayleighColor)
      .field("worldRayleighDensity", &Air::worldRayleighDensity)
      .field("worldRayleighExtinctionFactor", &Air::worldRayleighExtinctionFactor)
      .field("worldMieDensity", &Air::worldMieDensity)
      .field("worldMieExtinctionFactor", &Air::worldMieExtinctionFactor)
      .field("worldMiePhaseAnisotropy", &Air::worldMiePhaseAnisotropy)
      .field("worldNearScatterPush", &Air::worldNearScatterPush)
      .field("worldNormalDistance", &Air::worldNormalDistance)
      .field("worldScaleExponent", &Air::worldScaleExponent)
      .field("heightRayleighColor", &Air::heightRayleighColor)
      .field("heightRayleighIntensity", &Air::heightRayleighIntensity)
      .field("heightRayleighDensity", &Air::heightRayleighDensity)
      .field("heightMieDensity", &Air::heightMieDensity)
      .field("heightSeaLevel", &Air::heightSeaLevel)
      .field("heightDistance", &Air::heightDistance)
      .field("heightExtinctionFactor", &Air::heightExtinctionFactor)
      .field("heightPlaneShift", &Air::heightPlaneShift)
      .field("heightNearScatterPush", &Air::heightNearScatterPush)
      .field("heightNormalDistance", &Air::heightNormalDistance);
}

void registerLightProps() {
  registerComponent<WaterReflectLight>("WaterReflectLight")
      .field("m_Pitch", &WaterReflectLight::m_Pitch)
      .field("m_MeshRenderer", &WaterReflectLight::m_MeshRenderer);
  registerComponent<WeatherSpotLight>("WeatherSpotLight")
      .field("m_startIntensity", &WeatherSpotLight::m_startIntensity)
      .field("m_endIntensity", &WeatherSpotLight::m_endIntensity)
      .field("m_duration", &WeatherSpotLight::m_duration);
  registerComponent<SceneSecLightController>("SceneSecLightController")
      .field("m_secLight", &SceneSecLightController::m_secLight);
  registerComponent<LoginLighting>("LoginLighting")
      .field("mainlight", &LoginLighting::mainlight)
      .field("light1", &LoginLighting::light1)
      .field("light2", &LoginLighting::light2);
  registerComponent<FollowTargetLight>("FollowTargetLight")
      .field("m_followTarget", &FollowTargetLight::m_followTarget)
      .field("m_followSpeed", &FollowTargetLight::m_followSpeed)
      .field("m_followOffset", &FollowTargetLight::m_followOffset);
}

void registerSceneProps() {
  registerComponent<SceneGrabController>("SceneGrabController");
  registerComponent<ScenePlayAnim>("ScenePlayAnim")
      .field("startPlayTime", &ScenePlayAnim::startPlayTime)
      .field("animName", &ScenePlayAnim::animName)
      .field("isAnimation", &ScenePlayAnim::isAnimation);
  registerComponent<Rotator>("Rotator")
      .field("SpinSpeed", &Rotator::SpinSpeed)
      .field("Axis", &Rotator::Axis)
      .field("Skybox", &Rotator::Skybox)
      .field("rotateSky", &Rotator::rotateSky);
  registerComponent<IgnoreScaleTime>("IgnoreScaleTime");
  registerComponent<ExposedBone>("ExposedBone");
  registerComponent<BrelmAnimateCurve>("BrelmAnimateCurve")
      .field("m_animationCurve", &BrelmAnimateCurve::m_animationCurve);
  registerComponent<AnimBakeTool>("AnimBakeTool");
}

void registerSceneTracks() {
  TypeBuilder<LightControlBehaviour>("LightControlBehaviour")
      .field("lightType", &LightControlBehaviour::lightType)
      .field("range", &LightControlBehaviour::range)
      .field("spotAngle", &LightControlBehaviour::spotAngle)
      .field("color", &LightControlBehaviour::color)
      .field("intensity", &LightControlBehaviour::intensity)
      .field("rotation", &LightControlBehaviour::rotation)
      .field("posOffset", &LightControlBehaviour::posOffset);
  TypeBuilder<LightControlClip>("LightControlClip").base<TimelineClip>().field("template", &LightControlClip::original);
  TypeBuilder<LightControlTrack>("LightControlTrack").base<TimelineTrack>();
  TypeBuilder<LightFollowBehaviour>("LightFollowBehaviour")
      .field("enableFollowTarget", &LightFollowBehaviour::enableFollowTarget)
      .field("followSpeed", &LightFollowBehaviour::followSpeed);
  TypeBuilder<LightFollowClip>("LightFollowClip").base<TimelineClip>().field("template", &LightFollowClip::original);
  TypeBuilder<LightFollowTrack>("LightFollowTrack").base<TimelineTrack>();
  TypeBuilder<TextPlayableAssert>("TextPlayableAssert")
      .base<TimelineClip>()
      .field("textId", &TextPlayableAssert::textId)
      .field("content", &TextPlayableAssert::content);
  TypeBuilder<TextPlayableTrack>("TextPlayableTrack").base<TimelineTrack>();
}

}  // namespace

void registerLighting() {
  RegisterSystem<CWeatherSys>();
  registerSceneLight();
  registerZones();
  registerAir();
  registerLightProps();
  registerSceneProps();
  registerSceneTracks();
}

}  // namespace brelm
