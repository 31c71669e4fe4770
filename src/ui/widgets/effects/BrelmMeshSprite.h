#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
class UiAtlas;
class UiSpriteData;
}  // namespace engine

namespace brelm {

/// Shows a sprite of an atlas on the quad of its object, in the sprite's proportions. Changes show at the end of the
/// frame; a sprite that is not there shows nothing.
class BrelmMeshSprite : public Component {
 public:
  /// Its height.
  float m_Size = 1;

  const std::string& spriteName() const { return mSpriteName; }
  void SetSpriteName(const std::string& name);
  const Ptr<UiAtlas>& atlas() const { return mAtlas; }
  void SetAtlas(const Ptr<UiAtlas>& atlas);
  void LoadSprite();

  void onLateFrame() override;

 private:
  void OffsetQuadUV(MeshRenderer& renderer, const UiSpriteData& sprite) const;

  std::string mSpriteName;
  Ptr<UiAtlas> mAtlas;
  bool mChanged = true;
};

}  // namespace brelm
