#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/render/surfaces/ShaderValues.h"

namespace engine {

/// What a material is drawn with: its passes, the values that it reads, and when it is drawn. No program of the
/// graphics processor is run here, so a shader is a description:
///
///   shader: Game/Skin
///   queue: 2000                     # a number, or Background, Geometry, AlphaTest, Transparent, Overlay
///   tags: {RenderType: Opaque}
///   properties:
///     _MainTex: texture             # a type: int, float, vector, color, texture, matrix
///     _Color: {type: color, default: [1, 1, 1, 1]}
///   passes: [Forward, {name: ShadowCaster, tags: {LightMode: ShadowCaster}}]
class Shader : public Asset {
 public:
  enum class Type { Int, Float, Vector, Color, Texture, Matrix };
  struct Property {
    PropertyId id;
    Type type;
  };
  using Tags = OrderedMap<std::string, std::string>;
  struct Pass {
    std::string name;
    Tags tags;
    /// Whether cameras draw it: it has no tag LightMode, or that is Always or ForwardBase. The others wait for who asks
    /// for them.
    bool isForCameras() const;
  };
  /// Queues that shaders usually name.
  enum Queue { Background = 1000, Geometry = 2000, AlphaTest = 2450, Transparent = 3000, Overlay = 4000 };
  /// Queues up to this one are drawn near ones first, those above far ones first.
  static constexpr int kLastOpaqueQueue = 2500;

  /// A shader with one pass and no properties.
  explicit Shader(std::string name = "");

  int queue = Geometry;
  Tags tags;
  std::vector<Property> properties;
  std::vector<Pass> passes;
  /// Default values of the properties.
  ShaderValues defaults;

  bool hasProperty(PropertyId id) const;
  /// -1 when there is no pass of that name, which is compared without regard to case.
  int findPass(std::string_view passName) const;
  bool hasPass(std::string_view passName) const { return findPass(passName) >= 0; }

  // ---- All shaders

  /// The shader of that name, or none.
  static Ptr<Shader> find(const std::string& name);
  /// Makes the shader known by its name; a later one takes the name over.
  static void add(const Ptr<Shader>& shader);

  // ---- What all shaders read

  /// Values that count wherever neither property block nor material has one.
  static ShaderValues& globals();
  static void enableKeyword(const std::string& keyword) { setKeyword(keyword, true); }
  static void disableKeyword(const std::string& keyword) { setKeyword(keyword, false); }
  static void setKeyword(const std::string& keyword, bool enabled);
  static bool isKeywordEnabled(const std::string& keyword);

 protected:
  /// A shader that was loaded is known by its name.
  void readText(const TextNode& text) override;
};

}  // namespace engine
