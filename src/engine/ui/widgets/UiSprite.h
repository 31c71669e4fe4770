#pragma once
#include "engine/ui/UiLookup.h"
#include "engine/ui/widgets/UiPicture.h"

namespace engine {

class UiSpriteData;

/// Shows a picture of an atlas.
class UiSprite : public UiPicture {
 public:
  /// The one that was set, else the one that the lookup knows by the name.
  const Ptr<UiAtlas>& atlas() const { return atlas_.get(UiLookup::current().atlas); }
  void setAtlas(const Ptr<UiAtlas>& atlas);
  const std::string& atlasName() const noexcept { return atlas_.name(); }
  void setAtlasName(const std::string& name);

  const std::string& spriteName() const noexcept { return spriteName_; }
  void setSpriteName(const std::string& name) { change(spriteName_, name); }
  /// None when the atlas has no picture of that name.
  Ptr<UiSpriteData> spriteData() const;

  void makePixelPerfect() override;
  Ptr<Texture> mainTexture() const override;
  Ptr<Material> material() const override;

 protected:
  bool source(Rect& pixels, Vector4& border) const override;
  float pixelSize() const override;

 private:
  UiNamed<UiAtlas> atlas_;
  std::string spriteName_;
};

}  // namespace engine
