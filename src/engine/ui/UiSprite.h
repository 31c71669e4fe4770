#pragma once
#include "engine/ui/UiPicture.h"

namespace engine {

class UiAtlas;
class UiSpriteData;

/// Shows a picture of an atlas.
class UiSprite : public UiPicture {
 public:
  /// The one that was set, else the one that the lookup knows by the name.
  const Ptr<UiAtlas>& atlas() const;
  void setAtlas(const Ptr<UiAtlas>& atlas);
  const std::string& atlasName() const noexcept { return atlasName_; }
  void setAtlasName(const std::string& name);

  const std::string& spriteName() const noexcept { return spriteName_; }
  void setSpriteName(const std::string& name);
  /// None when the atlas has no picture of that name.
  Ptr<UiSpriteData> spriteData() const;

  void makePixelPerfect() override;
  Ptr<Texture> mainTexture() const override;
  Ptr<Material> material() const override;

 protected:
  bool source(Rect& pixels, Vector4& border) const override;

 private:
  mutable Ptr<UiAtlas> atlas_;
  std::string atlasName_, spriteName_;
};

}  // namespace engine
