/*
 * Describes the lighting components and their data to the engine's type registry, pairing a string
 * name with a member for each listed field. registerLightRigs is the one entry point and calls the
 * local helper for the multi-light types first. The strings stand apart from the C++ identifiers,
 * so renaming a member does not rename its registered field.
 */
#include "view/lighting/rigs/LightRigs.h"

#include "engine/scene/ComponentClass.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/lighting/rigs/LensFlareSetUpController.h"
#include "view/lighting/rigs/MultiLightsController.h"

namespace brelm {

namespace {

void registerMultiLights() {
  // The types go from the inside out: LightData is a field of LightingRecord, ModelLightingData
  // holds a list of those, and the controller points to that asset.
  TypeBuilder<LightData>("LightData")
      .field("type", &LightData::type)
      .field("color", &LightData::color)
      .field("intensity", &LightData::intensity)
      .field("range", &LightData::range)
      .field("spotAngle", &LightData::spotAngle);
  TypeBuilder<LightingRecord>("LightingRecord")
      .field("lightPos", &LightingRecord::lightPos)
      .field("lightForward", &LightingRecord::lightForward)
      .field("lightScale", &LightingRecord::lightScale)
      .field("light", &LightingRecord::light);
  TypeBuilder<ModelLightingData>("ModelLightingData")
      .field("m_version", &ModelLightingData::m_version)
      .field("m_lightingRecs", &ModelLightingData::m_lightingRecs);

  using T = MultiLightsController;
  registerComponent<T>("MultiLightsController")
      .field("m_globalMultiLights", &T::m_globalMultiLights)
      .field("m_enableShadows", &T::m_enableShadows)
      .field("m_version", &T::m_version)
      .field("m_lightingData", &T::m_lightingData)
      .field("m_lights", &T::m_lights);
}

}  // namespace

void registerLightRigs() {
  registerMultiLights();
  using T = CharacterLightController;
  registerComponent<T>("CharacterLightController")
      .field("m_mainLight", &T::m_mainLight)
      .field("m_secLight", &T::m_secLight)
      .field("m_thirdLight", &T::m_thirdLight)
      .field("M_DEFAULT_SCALE", &T::M_DEFAULT_SCALE)
      .field("m_needSuitScale", &T::m_needSuitScale)
      .field("m_matchLayer", &T::m_matchLayer);
  // The index is the one field listed, since Init looks up the camera, batch and flares itself.
  // Init also reads this index to choose the flare it shows first.
  registerComponent<LensFlareSetUpController>("LensFlareSetUpController")
      .field("m_curWorkIndex", &LensFlareSetUpController::m_curWorkIndex);
}

}  // namespace brelm
