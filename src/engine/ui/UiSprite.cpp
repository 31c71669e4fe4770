#include "engine/ui/UiSprite.h"

#include <cmath>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiAtlas.h"
#include "engine/ui/UiLookup.h"

namespace engine {

const Ptr<UiAtlas>& UiSprite::atlas() const {
  const auto& lookup = UiLookup::current().atlas;
  if (!atlas_ && !atlasName_.empty() && lookup) atlas_ = lookup(atlasName_);
  return atlas_;
}
void UiSprite::setAtlas(const Ptr<UiAtlas>& atlas) {
  if (atlas == atlas_) return;
  atlas_ = atlas;
  markChanged();
}
void UiSprite::setAtlasName(const std::string& name) {
  atlasName_ = name;
  setAtlas(nullptr);
}
void UiSprite::setSpriteName(const std::string& name) {
  if (name == spriteName_) return;
  spriteName_ = name;
  markChanged();
}

Ptr<UiSpriteData> UiSprite::spriteData() const { return atlas() ? atlas_->sprite(spriteName_) : nullptr; }

void UiSprite::makePixelPerfect() {
  const Ptr<UiSpriteData> data = spriteData();
  if (!data) return;
  const auto units = [&](int pixels) {
    return static_cast<int>(std::nearbyint(static_cast<float>(pixels) * pixelSize()));
  };
  setSize(units(data->width), units(data->height));
}

Ptr<Texture> UiSprite::mainTexture() const { return atlas() ? atlas_->texture() : nullptr; }
Ptr<Material> UiSprite::material() const { return atlas() ? atlas_->material() : nullptr; }
float UiSprite::pixelSize() const { return atlas() ? atlas_->pixelSize : 1; }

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
