#include "engine/ui/widgets/UiSprite.h"

#include <cmath>

#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/ui/widgets/UiAtlas.h"

namespace engine {

void UiSprite::setAtlas(const Ptr<UiAtlas>& atlas) {
  if (atlas && atlas == this->atlas()) return;
  atlas_.set(atlas);
  markChanged();
}
void UiSprite::setAtlasName(const std::string& name) {
  atlas_.setName(name);
  markChanged();
}

Ptr<UiSpriteData> UiSprite::spriteData() const { return atlas() ? atlas()->sprite(spriteName_) : nullptr; }

void UiSprite::makePixelPerfect() {
  const Ptr<UiSpriteData> data = spriteData();
  if (!data) return;
  const auto units = [&](int pixels) {
    return truncateTo<int>(std::nearbyint(static_cast<float>(pixels) * pixelSize()));
  };
  setSize(units(data->width), units(data->height));
}

Ptr<Texture> UiSprite::mainTexture() const { return atlas() ? atlas()->texture() : nullptr; }
Ptr<Material> UiSprite::material() const { return atlas() ? atlas()->material() : nullptr; }
float UiSprite::pixelSize() const { return atlas() ? atlas()->pixelSize : 1; }

bool UiSprite::source(Rect& pixels, Vector4& border) const {
  const Ptr<UiSpriteData> data = spriteData();
  if (!data) return false;
  const int bottom = mainTexture()->height() - data->y - data->height;
  pixels = {static_cast<float>(data->x), static_cast<float>(bottom), static_cast<float>(data->width),
            static_cast<float>(data->height)};
  border = {static_cast<float>(data->borderLeft), static_cast<float>(data->borderBottom),
            static_cast<float>(data->borderRight), static_cast<float>(data->borderTop)};
  return true;
}

}  // namespace engine
