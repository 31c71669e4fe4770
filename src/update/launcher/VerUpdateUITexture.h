#pragma once

#include "Ground.h"
#include "engine/ui/widgets/UiTexture.h"

namespace brelm {

/// The launcher's pictures name their shader themselves: the game's table of shaders has not been read yet.
class VerUpdateUITexture : public UiTexture {
 public:
  static constexpr char ShaderName[] = "Unlit/Transparent Colored";
  std::string shaderName() const override { return ShaderName; }
};

class VerUpdateFixexdUITexture : public UiTexture {
 public:
  static constexpr char ShaderName[] = "Unlit/Transparent Colored_VerUpdateFixed";
  std::string shaderName() const override { return ShaderName; }
};

}  // namespace brelm
