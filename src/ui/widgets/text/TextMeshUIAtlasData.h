#pragma once
#include "Ground.h"
#include "engine/effects/RichText.h"
#include "engine/math/Rect.h"

namespace engine {
class UiAtlas;
class UiSpriteData;
}  // namespace engine

namespace brelm {

/// A sprite of an atlas that stands in a rich text, known there by the asset's name. At its own size in pixels it is
/// one character wide and high.
class TextMeshUIAtlasData : public RichTextSprite {
 public:
  enum class Type { Simple, Sliced };

  Ptr<UiAtlas> m_atlas;
  std::string m_spriteName;
  Type m_type = Type::Simple;
  /// In the sprite's pixels.
  Vector2 m_size{1, 1};
  Vector3 offset;
  /// Room behind it, in characters.
  float advance = 0;
  /// These three are not copied by `Clone`.
  Vector2 m_editScale{1, 1};
  Vector3 m_editOffset;
  bool mFixedAspect = false;

  /// Looks the sprite up. Without one nothing is drawn.
  void RefreshData();
  void Clone(const TextMeshUIAtlasData& source);
  /// As a new one.
  void Reset();

  Vector2 RealSize() const { return Vector2::scale(m_size, m_editScale); }
  Vector3 RealOffset() const { return m_editOffset + offset; }
  Vector4 drawingDimensions() const { return {0, 0, RealSize().x, RealSize().y}; }
  /// The part of its size that keeps the sprite's proportions: left, bottom, right, top, from 0 to 1.
  Vector4 DrawRegion() const;

  Vector4 border() const override;
  Vector2 scale() const override;
  float extraAdvance() const override { return advance; }
  void fill(RichTextCorners& corners, const Color& color, int& index) const override;

 private:
  Vector2 PixelSize() const;
  /// From pixels of the atlas, counted from its top, to texture coordinates.
  Rect InTexture(int left, int top, int right, int bottom) const;
  void SimpleFill(const Rect& outer, RichTextCorners& corners, const Color& color, int& index) const;
  void SlicedFill(const Rect& inner, const Rect& outer, RichTextCorners& corners, const Color& color, int& index) const;

  Ptr<UiSpriteData> m_spriteData;
};

}  // namespace brelm
