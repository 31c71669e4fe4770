#include "view/lighting/SceneShaderController.h"

#include "engine/assets/DataFile.h"
#include "engine/effects/DayNightCycle.h"
#include "engine/render/lights/Light.h"
#include "engine/render/lights/ReflectionProbe.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/lighting/EnviorenmentSettings.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"
#include "view/shadows/FollowPlayerOffset.h"
#include "view/shadows/ShadowRender.h"

namespace brelm {
namespace {

/// They are written in every frame.
const struct {
  PropertyId shadowMaskMap = "_ShadowMaskMap", lightColorMap = "_LightColorMap", shadowColor = "_ShadowColor",
             lightMapWeight = "_LightMapWeight", globalLightColor = "_GlobalLightColor",
             globalLightDir = "_GlobalLightDir", weightedColor0 = "_WeightedGlobalColor0",
             weightedColor1 = "_WeightedGlobalColor1", weightedColor3 = "_WeightedGlobalColor3",
             lightMapIntensity = "_WeightedLightMapIntensity", ambientColor = "_AmbientColor",
             lightStrength = "_LightStrength", diffuseIbl = "_DiffuseIBL", specularIbl = "_SpecularIBL",
             brdf = "_BrdfTex", environmentScale = "_EnvironmentScale", roughnessScale = "_RoughnessScale",
             specularIntensity = "_SpecularIntensity", diffuseIntensity = "_DiffuseIntensity";
} kSceneIds;

Ptr<Texture> textureOfTexels(std::string_view bytes, int width, int height, PixelFormat format) {
  const auto texture = make<Texture>(width, height, format);
  texture->setData({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  return texture;
}

void setCubeLevel(Texture& cube, int level, std::string_view bytes) {
  const int size = cube.levelWidth(level);
  const std::vector<Color> texels = textureOfTexels(bytes, 6 * size, size, cube.format())->pixels();
  const size_t face = texels.size() / 6;
  for (int side = 0; side < 6; ++side) cube.setPixels(std::span(texels).subspan(face * side, face), level, side);
}

}  // namespace

// ---- Global keywords

void SceneShaderController::EnableGrayEffect(bool enable, const Vector4& param) {
  Shader::globals().setVector(ShaderPropertyIDs::SceneGrayParam, Shared().sSceneGrayParam = param);
  Shader::setKeyword(ShaderKeywords::GlobalGray_On, Shared().EnableSceneGray = enable);
}

void SceneShaderController::EnableKalVoren(bool enable) { Shader::setKeyword(ShaderKeywords::KalVoren_On, enable); }
void SceneShaderController::EnableLoginScene(bool enable) { Shader::setKeyword(ShaderKeywords::LoginScene_On, enable); }

void SceneShaderController::EnableRealtimeLight(bool enable) {
  Shader::setKeyword(ShaderKeywords::RealtimeLight_On, enable);
}

void SceneShaderController::EnableMultiLights(bool enable) {
  Shader::setKeyword(ShaderKeywords::EnableGlobalMultiLight, enable);
}

void SceneShaderController::EnableSimpleRender(bool enable) {
  Shader::setKeyword(ShaderKeywords::SimpleRender_On, enable);
}

bool SceneShaderController::IsEnableRealtimeLight() {
  return Shader::isKeywordEnabled(ShaderKeywords::RealtimeLight_On);
}
bool SceneShaderController::IsEnableSimpleRender() { return Shader::isKeywordEnabled(ShaderKeywords::SimpleRender_On); }

// ---- Life

void SceneShaderController::onWake() {
  if (const auto probe = m_sceneReflectionProbe ? nullptr : SceneObject::find("Reflection Probe"))
    m_sceneReflectionProbe = probe->component<ReflectionProbe>();
  if (m_sceneReflectionProbe) m_reflectionIntensity = m_sceneReflectionProbe->intensity;
  m_AmbientColor = m_DefaultAmbientColor;
  PushGlobals();
  Shared().instance = this;
  if (const Ptr<Scene> scene = object()->scene()) {
    Ptr<SceneShaderController>& entry = Shared().sceneShaderCtrls[scene->name()];
    if (!entry) entry = this;
  }
}

void SceneShaderController::onStart() {
  guard([&] { BuildImageLight(); }, object());
  if (!Shared().m_runGame) ModifyLightMap();
  PushGlobals();
  ApplyModifyFog();
}

void SceneShaderController::onFrame() {
  PushGlobals();
  if (std::exchange(m_hasSeting, true)) return;
  ApplyAmbient();
  TuneShadowRig();
}

void SceneShaderController::onDestroy() {
  State& shared = Shared();
  if (shared.instance.raw() == this) shared.instance = nullptr;
  for (const auto& [name, controller] : shared.sceneShaderCtrls) {
    if (controller.raw() == this) shared.sceneShaderCtrls.remove(name);
  }
  if (const auto active = shared.sceneShaderCtrls.valueOr(SceneSet::active()->name(), nullptr))
    shared.instance = active;
  EnableGrayEffect(false, shared.sSceneGrayParam);
  if (shared.instance) return shared.instance->ModifyLightMap();
  ClearLightMap();
  // Nobody is left who would end a dimming.
  Shader::globals().setFloat(kSceneIds.lightStrength, 1);
  EnableKalVoren(false);
}

// ---- The scene's environment

Environment& SceneShaderController::OwnEnvironment() const {
  const Ptr<Scene> scene = object().raw() ? object().raw()->scene() : nullptr;
  return scene.raw() ? Environment::of(*scene.raw()) : Environment::current();
}

void SceneShaderController::SetFog(bool enable) {
  _m_Fog = enable;
  if (!object()->isAsleep()) OwnEnvironment().fog = enable;
}

void SceneShaderController::ApplyModifyFog() {
  FogSettings{_m_Fog, m_FogColor, m_FogDensity, m_FogMode, m_FogStartDistance, m_FogEndDistance}.ApplyTo(
      OwnEnvironment());
}

void SceneShaderController::ApplyAmbient() {
  EnvSettings{EnviromentLightingSource, SkyColor, EquatorColor, GroundColor}.ApplyTo(OwnEnvironment());
}

void SceneShaderController::ModifyLightMap() {
  List<LightMap> maps = OwnEnvironment().lightMaps();
  const auto install = [&](int index, const Ptr<Texture>& direction, const Ptr<Texture>& color) {
    if (index >= maps.count()) return;
    maps[index].direction = direction;
    if (color) maps[index].color = color;
  };
  install(0, m_lightMapTexture, m_lightColorTexture);
  install(1, m_lightMapTexture2, m_lightColorTexture2);
  OwnEnvironment().setLightMaps(maps);
}

void SceneShaderController::ClearLightMap() { OwnEnvironment().setLightMaps({}); }

void SceneShaderController::TuneShadowRig() const {
  const auto rig = m_affectActorShadow ? SceneObject::find(QualitySys::ShadowRigName) : nullptr;
  if (!rig) return;
  if (const auto texture = rig->component<ShadowRender>()) {
    texture->xRotation = m_actorShadowParams.x;
    texture->yRotation = m_actorShadowParams.y;
  }
  if (const auto follower = rig->component<FollowPlayerOffset>()) {
    follower->xOffset = m_actorShadowParams.z;
    follower->zOffset = m_actorShadowParams.w;
  }
}

// ---- What shaders read

void SceneShaderController::PushGlobals() {
  PushSceneLight();
  PushLightStrength();
  PushImageLight();
  ShaderValues& globals = Shader::globals();
  globals.setColor(kSceneIds.ambientColor, m_AmbientColor);
  globals.setColor(ShaderPropertyIDs::SceneCameraLightColorID, m_cameraLightColor * m_cameraLightIntensity);
  globals.setVector(ShaderPropertyIDs::PlayerWorldPos, Vector4(m_playerWorldPos + Vector3::up));
}

void SceneShaderController::PushSceneLight() {
  ShaderValues& globals = Shader::globals();
  globals.setColor(kSceneIds.shadowColor, m_ShadowColor);
  globals.setVector(kSceneIds.lightMapWeight, m_LightMapWeight);
  globals.setTexture(kSceneIds.shadowMaskMap, m_lightMapTexture);
  globals.setTexture(kSceneIds.lightColorMap, m_lightColorTexture);

  const Color color = m_GlobalLight ? m_GlobalLight->color : Color::white, weighted = color * m_LightMapWeight.x;
  const Vector3 forward =
      m_GlobalLight ? m_GlobalLight->transform()->forward() : Vector3(0.3f, -0.8f, 0.5f).normalized();
  globals.setColor(kSceneIds.globalLightColor, color);
  globals.setColor(kSceneIds.weightedColor0, weighted * 1.8f);
  globals.setColor(kSceneIds.weightedColor1, weighted * 0.4f);
  globals.setColor(kSceneIds.weightedColor3, weighted);
  globals.setVector(kSceneIds.globalLightDir, Vector4(-forward));

  const auto cycle = DayNightCycle::current();
  const float lamps = m_LightMapWeight.y * m_PointLightColor.r * m_PointLightIntensity;
  globals.setFloat(kSceneIds.lightMapIntensity, (cycle ? cycle->nightMultiplier : 1) * lamps);
}

void SceneShaderController::PushLightStrength() {
  const float strength = m_IsOverrideLightStrength ? m_LightStrength : 1;
  Shader::globals().setFloat(kSceneIds.lightStrength, strength);
  EnableKalVoren(strength != 1);
  if (m_IsOverrideLightStrength) DimFogAndReflections(strength);
}

void SceneShaderController::SetOverrideLightStrength(bool isOverride) {
  if (std::exchange(m_IsOverrideLightStrength, isOverride) && !isOverride) DimFogAndReflections(1);
}

float SceneShaderController::FogEndInFullLight() const {
  // The hero may have come into another fog, or out of one, since it was dimmed.
  const float now = OwnEnvironment().fogEnd;
  return now == m_dimmedFogEnd ? m_fullFogEnd : now;
}

void SceneShaderController::DimFogAndReflections(float strength) {
  m_fullFogEnd = FogEndInFullLight();
  OwnEnvironment().fogEnd = m_dimmedFogEnd = lerp(MaxFogEndDistance, m_fullFogEnd, strength);
  if (m_sceneReflectionProbe) m_sceneReflectionProbe->intensity = strength * m_reflectionIntensity;
}

void SceneShaderController::PushImageLight() const {
  if (!Shared().IBLDiffuse) return;
  ShaderValues& globals = Shader::globals();
  globals.setTexture(kSceneIds.diffuseIbl, Shared().IBLDiffuse);
  globals.setTexture(kSceneIds.specularIbl, Shared().IBLSpecular);
  globals.setTexture(kSceneIds.brdf, Shared().IBLBrdf);
  globals.setFloat(kSceneIds.environmentScale, m_EnvIntensity);
  globals.setFloat(kSceneIds.roughnessScale, m_RoughnessScale);
  globals.setFloat(kSceneIds.specularIntensity, m_SpecularIntensity);
  globals.setFloat(kSceneIds.diffuseIntensity, m_DiffuseIntensity);
}

// ---- Textures from raw texels

void SceneShaderController::BuildImageLight() {
  if (!m_DiffuseIBLTex) return;
  constexpr int kSize = 64;
  constexpr PixelFormat kFormat = PixelFormat::RgbaHalf;
  const auto clamped = [](const Ptr<Texture>& texture, Texture::Filter filter) {
    texture->wrap = Texture::Wrap::Clamp;
    texture->filter = filter;
    return texture;
  };
  State& shared = Shared();
  if (!shared.IBLDiffuse)
    shared.IBLDiffuse = clamped(CreateCubemap(m_DiffuseIBLTex->bytes(), kSize, kFormat), Texture::Filter::Bilinear);
  if (!shared.IBLSpecular) {
    std::vector<std::string_view> levels;
    for (const Ptr<DataFile>& level : m_SpecularIBLTex) levels.push_back(level->bytes());
    shared.IBLSpecular = clamped(CreateCubemapWithMipmap(levels, kSize, kFormat), Texture::Filter::Trilinear);
  }
  if (!shared.IBLBrdf && m_BrdfTex)
    shared.IBLBrdf = clamped(CreateTexture2D(m_BrdfTex->bytes(), kSize, kFormat), Texture::Filter::Bilinear);
}

Ptr<Texture> SceneShaderController::CreateTexture2D(std::string_view bytes, int size, PixelFormat format) {
  const Ptr<Texture> texture = textureOfTexels(bytes, size, size, format);
  texture->apply(false, false);
  return texture;
}

Ptr<Texture> SceneShaderController::CreateCubemap(std::string_view bytes, int size, PixelFormat format) {
  const auto cube = make<Texture>(size, size, format, true, Texture::Shape::Cube);
  setCubeLevel(*cube, 0, bytes);
  cube->apply(true, false);
  return cube;
}

Ptr<Texture> SceneShaderController::CreateCubemapWithMipmap(std::span<const std::string_view> levels, int size,
                                                            PixelFormat format) {
  const auto cube = make<Texture>(size, size, format, true, Texture::Shape::Cube);
  for (int level = 0; const std::string_view bytes : levels) setCubeLevel(*cube, level++, bytes);
  cube->apply(false, false);
  return cube;
}

}  // namespace brelm
