#pragma once
#include <span>

#include "Ground.h"
#include "engine/math/Vector4.h"
#include "engine/render/lights/Environment.h"
#include "engine/render/surfaces/PixelFormat.h"
#include "engine/scene/Component.h"

namespace engine {
class DataFile;
class ReflectionProbe;
}  // namespace engine

namespace brelm {

/// The light of a scene, as its artists have set it: in every frame it tells the shaders, and at its start it sets the
/// scene's fog and ambient light. Each scene has one; the one that woke last is the `Instance`, and when that goes the
/// active scene's takes over.
class SceneShaderController : public Component {
 public:
  /// Where the fog ends while the light is at 0.
  static constexpr float MaxFogEndDistance = 2000;

  struct State {
    Ptr<SceneShaderController> instance;
    /// The game runs, not a scene by itself.
    bool m_runGame = false;
    /// What the materials of actors follow.
    bool EnableCharacterSkin = true, EnableCharacterHair = true, EnableCharacterAO = true, EnableSceneGray = false;
    Vector4 sSceneGrayParam{0.299f, 0.587f, 0.114f, 1};
    /// By the name of their scene.
    OrderedMap<std::string, Ptr<SceneShaderController>> sceneShaderCtrls;
    /// Built by the first scene that has the data, and kept.
    Ptr<Texture> IBLDiffuse, IBLSpecular, IBLBrdf;
  };
  static State& Shared() { return processState<State>(); }
  /// None outside of scenes that have their own light.
  static const Ptr<SceneShaderController>& Instance() { return Shared().instance; }

  // ---- Global keywords

  /// Tints the whole scene: a colour and its strength.
  static void EnableGrayEffect(bool enable, const Vector4& param);
  static void EnableKalVoren(bool enable);
  static void EnableRealtimeLight(bool enable);
  static bool IsEnableRealtimeLight();
  static void EnableLoginScene(bool enable);
  static void EnableMultiLights(bool enable);
  static void EnableSimpleRender(bool enable);
  static bool IsEnableSimpleRender();

  // ---- Light and fog

  /// Puts the scene's own textures into the light maps that its scene has.
  void ModifyLightMap();
  void ClearLightMap();
  /// For grass and water that give way.
  void SetPlayerWorldPos(const Vector3& position) { m_playerWorldPos = position; }
  /// While it is on, `m_LightStrength` dims light, fog and reflections; then they are as they would have been.
  void SetOverrideLightStrength(bool isOverride);
  float FogEndInFullLight() const;
  bool m_Fog() const { return _m_Fog; }
  void SetFog(bool enable);
  void ApplyModifyFog();

  // ---- Textures from raw texels. A cube's faces lie one after the other; a wrong size throws InvalidArgument.

  static Ptr<Texture> CreateTexture2D(std::string_view bytes, int size, PixelFormat format);
  static Ptr<Texture> CreateCubemap(std::string_view bytes, int size, PixelFormat format);
  static Ptr<Texture> CreateCubemapWithMipmap(std::span<const std::string_view> levels, int size, PixelFormat format);

  void onWake() override;
  void onStart() override;
  void onFrame() override;
  void onDestroy() override;
  void onApplicationQuit() override { ApplyAmbient(); }

  // ---- Baked light
  Ptr<Texture> m_lightMapTexture, m_lightColorTexture, m_lightMapTexture2, m_lightColorTexture2;
  Color m_ShadowColor{0.1f, 0.1f, 0.1f}, m_PointLightColor = Color::white;
  Vector4 m_LightMapWeight = Vector4::one;
  float m_PointLightIntensity = 1;

  // ---- Live light
  Ptr<Light> m_GlobalLight;
  /// Zones blend the present colour; outside of them it is the default.
  Color m_DefaultAmbientColor = Color::white, m_AmbientColor = Color::white;
  Color m_cameraLightColor = Color::white;
  float m_cameraLightIntensity = 1, m_LightStrength = 1;
  /// Degrees above the horizon from which actors are lit.
  float m_PlayerLightAngle = 20;

  // ---- Reflections
  Ptr<ReflectionProbe> m_sceneReflectionProbe;
  Ptr<DataFile> m_BrdfTex, m_DiffuseIBLTex;
  List<Ptr<DataFile>> m_SpecularIBLTex;
  float m_EnvIntensity = 1, m_RoughnessScale = 6, m_DiffuseIntensity = 1, m_SpecularIntensity = 0.5f;

  // ---- Fog and ambient light
  Color m_FogColor = Color::white;
  float m_FogDensity = 0, m_FogStartDistance = 0, m_FogEndDistance = 0;
  Environment::FogMode m_FogMode = Environment::FogMode::Linear;
  Environment::AmbientMode EnviromentLightingSource = Environment::AmbientMode::Gradient;
  Color SkyColor{0.427f, 0.427f, 0.427f}, EquatorColor{0.537f, 0.537f, 0.537f}, GroundColor{0.631f, 0.631f, 0.631f};

  /// For the hero's shadow rig: its rotation about x and y, and its offsets along x and z.
  bool m_affectActorShadow = false;
  Vector4 m_actorShadowParams;

 private:
  /// That of its own scene, so that one opened on top leaves the main scene's alone.
  Environment& OwnEnvironment() const;
  void BuildImageLight();
  void PushGlobals();
  void PushSceneLight();
  void PushLightStrength();
  void DimFogAndReflections(float strength);
  void PushImageLight() const;
  void ApplyAmbient();
  void TuneShadowRig() const;

  bool _m_Fog = false, m_IsOverrideLightStrength = false, m_hasSeting = false;
  float m_reflectionIntensity = 1;
  /// Where the fog ended before it was dimmed, and since.
  float m_fullFogEnd = 0, m_dimmedFogEnd = -1;
  Vector3 m_playerWorldPos;
};

}  // namespace brelm
