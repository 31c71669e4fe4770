#pragma once

namespace brelm {

/// The names of shaders that are looked for, or told apart.
struct ShaderConstant {
  /// Behind the name of a shader: its transparent variant.
  static constexpr char AlphaMatSuffix[] = "Alpha";
  static constexpr char UICharactorRoughnessShader[] = "trvn/UICharactorStandardRoughness";
  static constexpr char CharactorRoughnessShader[] = "trvn/CharactorStandardRoughness";
  static constexpr char AlphaHideShader[] = "Morva2/LightMapBumpSpecAlphaHide";
  static constexpr char RealterrainShader[] = "trvn/Terrain_RealTime2";
  static constexpr char Blendterrain3Shader[] = "trvn/BlendTerrain3";
  static constexpr char Blendterrain4Shader[] = "trvn/BlendTerrain4";
};

}  // namespace brelm
