#pragma once
#include "Ground.h"
#include "engine/effects/RichText.h"
#include "engine/render/surfaces/Texture.h"

namespace engine {
class Font;
}

namespace brelm {

/// What one part of a rich text is drawn with: its plain characters, or one sprite.
class SubMeshData : public RichTextSubmesh {
 public:
  explicit SubMeshData(const RichTextMesh& mesh);
  SubMeshData(const RichTextMesh& mesh, const RichTextCharacter& first);

  /// Shared with all that are alike.
  Ptr<Material> AsMaterial(int queue) const;
  Ptr<Material> material(int queue) override;

  Ptr<Material> refMat;
  Ptr<Font> refFont;
  /// The atlas, and its opacity where that is kept apart.
  Ptr<Texture> refTex, refAlphaMask;
  Vector2 maskTiling;
  Texture::Filter refFilter;
};

}  // namespace brelm
