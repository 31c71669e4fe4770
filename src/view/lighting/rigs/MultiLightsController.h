#pragma once
#include <optional>

#include "Ground.h"
#include "engine/assets/Asset.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "engine/render/QualitySettings.h"
#include "engine/render/lights/Light.h"

namespace engine {
class Renderer;
class ShaderValues;
}  // namespace engine

namespace brelm {

struct LightData {
  Light::Type type = Light::Type::Spot;
  Color color;
  float intensity = 0, range = 0, spotAngle = 0;
};

struct LightingRecord {
  /// The position is an offset from the controller's.
  Vector3 lightPos, lightForward, lightScale;
  LightData light;
};

/// Lights as they were recorded on a model's stage.
class ModelLightingData : public Asset {
 public:
  int m_version = 101;
  List<LightingRecord> m_lightingRecs;
};

/// Hands up to five lights, live or recorded, to shaders that light by themselves: to all, or to the materials below
/// it. The first must not be a point light. While it works for all it also keeps the engine's shadows cheap.
class MultiLightsController : public Component {
 public:
  static constexpr int MaxLightNum = 5;
  struct State {
    /// By the quality level.
    bool EnableShaodws = true;
  };
  static State& Shared();

  void UpdateLightParams();
  /// Publishes or withdraws what was packed last.
  void SetMultiLights(bool enable);
  void ResetMultiLightSetting();
  static float EncodeLightType(Light::Type type);

  void onFrame() override { UpdateLightParams(); }
  void onDisable() override { ResetMultiLightSetting(); }

  bool m_globalMultiLights = true;
  bool m_enableShadows = true;
  int m_version = 101;
  /// Goes before the list.
  Ptr<ModelLightingData> m_lightingData;
  List<Ptr<Light>> m_lights;

 private:
  struct ShadowSettings {
    float distance;
    QualitySettings::ShadowResolution resolution;
    int cascades;
  };

  void UpdateShadows();
  void UpdateMultiLights();
  void UpdateLightingData();
  /// Tells whether the light was taken; after one that was not, none is.
  bool Pack(const LightData& light, const Vector3& position, const Vector3& forward);
  void Publish(ShaderValues& values) const;

  int m_lightNum = 0;
  std::vector<Vector4> m_lightColorArray = std::vector<Vector4>(MaxLightNum), m_lightPosArray = m_lightColorArray,
                       m_lightDirArray = m_lightColorArray;
  std::optional<List<Ptr<Renderer>>> m_renderers;
  /// While the cheap ones are in force.
  std::optional<ShadowSettings> m_oldShadows;
};

}  // namespace brelm
