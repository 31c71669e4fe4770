#pragma once
#include <string>

#include "engine/base/Containers.h"

namespace engine {

/// How much work drawing may be. One set of values is in force; choosing a preset replaces them all.
struct QualitySettings {
  enum class Shadows { Off, HardOnly, All };
  enum class ShadowResolution { Low, Medium, High, VeryHigh };

  std::string name = "Default";
  /// Largest levels of all textures that are left out.
  int textureLimit = 0;
  int pixelLights = 4;
  /// Above 1 finer levels of detail are kept for longer.
  float lodBias = 1;
  /// The highest level of detail of shaders that the game may use.
  int shaderLevel = 0x7fffffff;

  Shadows shadows = Shadows::All;
  ShadowResolution shadowResolution = ShadowResolution::Medium;
  float shadowDistance = 150;
  int shadowCascades = 4;

  /// The values in force.
  static QualitySettings& current();

  // ---- Presets, by index: a list that the game's start sets. The first one is chosen with it.
  static void setPresets(const List<QualitySettings>& presets);
  static int preset();
  /// An index outside goes to the nearest one.
  static void choose(int preset);
};

}  // namespace engine
