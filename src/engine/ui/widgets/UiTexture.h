#pragma once
#include "engine/ui/widgets/UiPicture.h"

namespace engine {

class Shader;

/// Shows a texture of its own, or a part of it.
class UiTexture : public UiPicture {
 public:
  /// None lets the material's count.
  void setMainTexture(const Ptr<Texture>& texture) { change(texture_, texture); }
  Ptr<Texture> mainTexture() const override;
  /// The texture that the widget is meant to show. One that arrives late can tell by it that another was asked for
  /// since. What a template names here is looked up when the widget wakes.
  std::string textureName;

  /// None lets the panel make one of the shader.
  void setMaterial(const Ptr<Material>& material) { change(material_, material); }
  Ptr<Material> material() const override;
  /// None takes the one that `shaderName` names.
  void setShader(const Ptr<Shader>& shader);
  Ptr<Shader> shader() const override;
  /// Asked when the widget has no shader yet.
  virtual std::string shaderName() const { return ""; }

  /// The part that is shown, 0 to 1 from the bottom left.
  const Rect& uvRect() const noexcept { return uvRect_; }
  void setUvRect(const Rect& part) { change(uvRect_, part); }
  /// Left, bottom, right, top, in pixels of the texture.
  const Vector4& border() const noexcept { return border_; }
  void setBorder(const Vector4& border) { change(border_, border); }

  void makePixelPerfect() override;
  void onWake() override;

 protected:
  bool source(Rect& pixels, Vector4& border) const override;

 private:
  Ptr<Texture> texture_;
  Ptr<Material> material_;
  mutable Ptr<Shader> shader_;
  Rect uvRect_{0, 0, 1, 1};
  Vector4 border_;
};

}  // namespace engine
