/*
 * Turns a sprite of an atlas into the quads with which a rich text draws it. The fill method
 * converts the sprite's pixel rectangle and its borders to texture coordinates, then writes one
 * quad for a simple sprite or nine for a sliced one. Both ways end in writeCorner, which moves the
 * caller's index on by one for each corner. The sprite data must have been found by RefreshData or
 * taken over by Clone before.
 */
#include "ui/widgets/text/TextMeshUIAtlasData.h"

#include "engine/render/surfaces/Texture.h"
#include "engine/ui/widgets/UiAtlas.h"

namespace brelm {

namespace {

/// A crossing of the lines that cut a sprite up: where it is, in the texture, and in the sprite itself.
struct SpriteKnot {
  Vector2 place, uv, quadUv;
};

/// The corner with the x of one knot and the y of another.
void writeCorner(const SpriteKnot& column, const SpriteKnot& row, const Vector3& offset, RichTextCorners& corners,
                 const Color& color, int& index) {
  const auto i = static_cast<size_t>(index++);
  corners.vertices.at(i) = offset + Vector3(column.place.x, row.place.y);
  corners.uv[i] = {column.uv.x, row.uv.y};
  corners.quadUv[i] = {column.quadUv.x, row.quadUv.y};
  corners.colors[i] = color;
}

}  // namespace

// Needed again after the atlas or the name has changed, since the result is kept.
void TextMeshUIAtlasData::RefreshData() { m_spriteData = m_atlas ? m_atlas->sprite(m_spriteName) : nullptr; }

void TextMeshUIAtlasData::Clone(const TextMeshUIAtlasData& source) {
  m_atlas = source.m_atlas;
  m_type = source.m_type;
  m_spriteName = source.m_spriteName;
  m_size = source.m_size;
  offset = source.offset;
  // The data that was looked up goes along, so a copy can be drawn without a RefreshData of its
  // own.
  m_spriteData = source.m_spriteData;
  advance = source.advance;
}

void TextMeshUIAtlasData::Reset() {
  // Cloning a new object also empties m_spriteData, so nothing is drawn until the next
  // RefreshData. The fields that Clone leaves out follow by hand.
  Clone(*make<TextMeshUIAtlasData>());
  m_editScale = Vector2::one;
  m_editOffset = {};
  mFixedAspect = false;
}

Vector2 TextMeshUIAtlasData::PixelSize() const {
  // At least 1 each way, so that the divisions by it never meet a 0. Callers check m_spriteData
  // first.
  return {static_cast<float>(std::max(m_spriteData->width, 1)), static_cast<float>(std::max(m_spriteData->height, 1))};
}

Vector2 TextMeshUIAtlasData::scale() const {
  // A size of 48 by 24 for a sprite of 24 by 24 pixels gives (2, 1).
  return m_spriteData ? Vector2(RealSize().x / PixelSize().x, RealSize().y / PixelSize().y) : Vector2::one;
}

Vector4 TextMeshUIAtlasData::border() const {
  if (!m_spriteData || !m_atlas) return {};
  const UiSpriteData& sprite = *m_spriteData;
  // The order is left, bottom, right, top; SlicedFill takes x and y for the lower left corner, z
  // and w for the upper right.
  return Vector4(static_cast<float>(sprite.borderLeft), static_cast<float>(sprite.borderBottom),
                 static_cast<float>(sprite.borderRight), static_cast<float>(sprite.borderTop)) *
         m_atlas->pixelSize;
}

Vector4 TextMeshUIAtlasData::DrawRegion() const {
  if (!mFixedAspect || !m_spriteData) return {0, 0, 1, 1};
  // The sprite's proportions over those of the size. A square sprite in 200 by 100 gives 0.5, so a
  // quarter stays free on the left and on the right; in 100 by 200 it gives 2, and the free
  // quarters lie below and above.
  const float covered = PixelSize().x / PixelSize().y * m_size.y / m_size.x;
  const Vector2 padding = covered < 1 ? Vector2((1 - covered) / 2, 0) : Vector2(0, (1 - 1 / covered) / 2);
  return {padding.x, padding.y, 1 - padding.x, 1 - padding.y};
}

Rect TextMeshUIAtlasData::InTexture(int left, int top, int right, int bottom) const {
  const Ptr<Texture> texture = m_atlas ? m_atlas->texture() : nullptr;
  const auto point = [&](int x, int y) {
    const Vector2 pixel(static_cast<float>(x), static_cast<float>(y));
    if (!texture) return pixel;
    // Pixels count down from the top and coordinates up from the bottom: rows 0 to 64 of a texture
    // 256 high become 1 down to 0.75.
    return Vector2(pixel.x / static_cast<float>(texture->width()), 1 - pixel.y / static_cast<float>(texture->height()));
  };
  // Because of that flip the bottom row gives the lower corner; plain pixels, without a texture,
  // keep the top as the smaller one.
  return texture ? Rect::fromCorners(point(left, bottom), point(right, top))
                 : Rect::fromCorners(point(left, top), point(right, bottom));
}

void TextMeshUIAtlasData::fill(RichTextCorners& corners, const Color& color, int& index) const {
  if (!m_spriteData) return;
  const UiSpriteData& sprite = *m_spriteData;
  const int right = sprite.x + sprite.width, bottom = sprite.y + sprite.height;
  const Rect outer = InTexture(sprite.x, sprite.y, right, bottom);
  // Without borders eight of the nine parts would have no area, so one quad is enough.
  if (m_type == Type::Simple || border() == Vector4::zero) return SimpleFill(outer, corners, color, index);
  const Rect inner = InTexture(sprite.x + sprite.borderLeft, sprite.y + sprite.borderTop, right - sprite.borderRight,
                               bottom - sprite.borderBottom);
  SlicedFill(inner, outer, corners, color, index);
}

void TextMeshUIAtlasData::SimpleFill(const Rect& outer, RichTextCorners& corners, const Color& color,
                                     int& index) const {
  const SpriteKnot knots[] = {{{}, outer.min(), {}}, {scale(), outer.max(), Vector2::one}};
  // Clockwise from the upper left corner; the quads of SlicedFill start at the lower left.
  for (const auto& [x, y] : {std::pair(0, 1), {1, 1}, {1, 0}, {0, 0}})
    writeCorner(knots[x], knots[y], RealOffset(), corners, color, index);
}

void TextMeshUIAtlasData::SlicedFill(const Rect& inner, const Rect& outer, RichTextCorners& corners, const Color& color,
                                     int& index) const {
  const auto over = [](const Vector2& a, const Vector2& b) { return Vector2(a.x / b.x, a.y / b.y); };
  // Borders keep their size while the middle stretches. With 8 pixels on each side of a sprite 32
  // wide, drawn at scale 2, the columns are cut at 0, 0.25, 1.75 and 2.
  const Vector4 edge = border();
  // The shaders of texts expect the inner bounds over the outer maximum, wherever the sprite lies in its atlas.
  const SpriteKnot knots[] = {
      {{}, outer.min(), {}},
      {over({edge.x, edge.y}, PixelSize()), inner.min(), over(inner.min(), outer.max())},
      {scale() - over({edge.z, edge.w}, PixelSize()), inner.max(), over(inner.max(), outer.max())},
      {scale(), outer.max(), Vector2::one},
  };
  // Nine quads, so 36 corners, by columns from the left and upwards within each.
  for (int column = 0; column < 3; ++column) {
    for (int row = 0; row < 3; ++row) {
      for (const auto& [x, y] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}})
        writeCorner(knots[column + x], knots[row + y], RealOffset(), corners, color, index);
    }
  }
}

}  // namespace brelm
