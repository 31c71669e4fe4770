#pragma once
#include <string>

#include "engine/render/surfaces/Shader.h"

namespace engine {

/// A shader with values for it. Values that the shader does not have are kept and readable all the same. What was not
/// set reads as the shader's default. Its file:
///
///   shader: Game/Skin                 # the name, or $path
///   queue: 3000
///   keywords: [_GLOW]
///   values: {_Color: [1, 0, 0, 1], _MainTex: $skin.png, _Gloss: 0.5}
class Material : public Asset, public ShaderValues {
 public:
  explicit Material(const Ptr<Shader>& shader = nullptr) : shader_(shader) {}
  /// A material of its own with the same shader, values and keywords.
  Ptr<Material> clone() const;
  /// Takes over shader, values and keywords of the other.
  void copyFrom(const Material& other);

  const Ptr<Shader>& shader() const noexcept { return shader_; }
  /// Values, keywords and an own queue stay.
  void setShader(const Ptr<Shader>& shader) { shader_ = shader; }

  /// When it is drawn: the lower, the earlier. The shader's unless set; -1 goes back to that.
  int queue() const;
  void setQueue(int queue) { queue_ = queue; }

  void enableKeyword(const std::string& keyword) { setKeyword(keyword, true); }
  void disableKeyword(const std::string& keyword) { setKeyword(keyword, false); }
  void setKeyword(const std::string& keyword, bool enabled);
  bool isKeywordEnabled(const std::string& keyword) const { return keywords_.contains(keyword); }
  const OrderedSet<std::string>& keywords() const noexcept { return keywords_; }
  void setKeywords(const OrderedSet<std::string>& keywords) { keywords_ = keywords; }

  // ---- Questions about the shader; without one the answer is no
  bool hasProperty(PropertyId id) const;
  int passCount() const;
  int findPass(std::string_view passName) const;
  bool hasPass(std::string_view passName) const { return findPass(passName) >= 0; }
  /// The tag of the shader, or the other text.
  std::string tag(const std::string& tagName, const std::string& other = "") const;

  /// "_MainTex" and "_Color".
  Ptr<Texture> mainTexture() const { return getTexture(mainTextureId()); }
  void setMainTexture(const Ptr<Texture>& texture) { setTexture(mainTextureId(), texture); }
  Color color() const { return getColor(colorId()); }
  void setColor(const Color& color) { ShaderValues::setColor(colorId(), color); }
  using ShaderValues::setColor;

  const Content* find(PropertyId id) const override;

 protected:
  void readText(const TextNode& text) override;

 private:
  static PropertyId mainTextureId();
  static PropertyId colorId();

  Ptr<Shader> shader_;
  int queue_ = -1;
  OrderedSet<std::string> keywords_;
};

}  // namespace engine
