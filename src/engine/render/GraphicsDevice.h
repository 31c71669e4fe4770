#pragma once
#include "engine/base/Containers.h"
#include "engine/render/surfaces/PixelFormat.h"

namespace engine {

/// What can be drawn with. Plain values that tests set. The device's name is among the DeviceFacts.
class GraphicsDevice {
 public:
  /// The game's rules and data know these numbers.
  enum class Type { Direct3D11 = 2, OpenGlEs2 = 8, OpenGlEs3 = 11, Metal = 16, OpenGlCore = 17, Vulkan = 21 };

  static GraphicsDevice& current();

  Type type = Type::OpenGlCore;
  /// 45 is version 4.5.
  int shaderLevel = 45;
  int memory = 2048;
  bool supportsInstancing = true;
  bool supportsTextureArrays = true;
  /// Whether near things have the larger depth.
  bool hasReversedDepth = false;

  /// Who gathers the shadows of the whole screen: nobody, the platform's shader, or one of the game.
  enum class ShaderChoice { Disabled, BuiltIn, Custom };
  ShaderChoice screenSpaceShadows = ShaderChoice::Disabled;

  bool supports(PixelFormat format) const { return !missing_.contains(format); }
  void setSupported(PixelFormat format, bool supported);

  /// How long the device takes for one draw, as a benchmark of the game would find out.
  float millisecondsPerDraw = 1;

 private:
  List<PixelFormat> missing_;
};

}  // namespace engine
