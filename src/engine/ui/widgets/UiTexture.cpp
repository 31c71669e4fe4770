#include "engine/ui/widgets/UiTexture.h"

#include <cmath>

#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/ui/UiLookup.h"

namespace engine {

Ptr<Texture> UiTexture::mainTexture() const { return texture_ || !material_ ? texture_ : material_->mainTexture(); }

Ptr<Material> UiTexture::material() const { return material_; }

void UiTexture::setShader(const Ptr<Shader>& shader) { shader_ = shader; }
Ptr<Shader> UiTexture::shader() const {
  if (material_) return material_->shader();
  if (!shader_) shader_ = UiLookup::current().findShader(shaderName());
  return shader_;
}

void UiTexture::makePixelPerfect() {
  const Ptr<Texture> texture = mainTexture();
  if (!texture) return;
  setSize(truncateTo<int>(std::nearbyint(static_cast<float>(texture->width()) * uvRect_.width)),
          truncateTo<int>(std::nearbyint(static_cast<float>(texture->height()) * uvRect_.height)));
}

void UiTexture::onWake() {
  const auto& lookup = UiLookup::current().texture;
  if (!mainTexture() && !textureName.empty() && lookup) setMainTexture(lookup(textureName));
}

bool UiTexture::source(Rect& pixels, Vector4& border) const {
  const Ptr<Texture> texture = mainTexture();
  const auto width = static_cast<float>(texture->width()), height = static_cast<float>(texture->height());
  pixels = {uvRect_.x * width, uvRect_.y * height, uvRect_.width * width, uvRect_.height * height};
  border = border_;
  return true;
}

}  // namespace engine
