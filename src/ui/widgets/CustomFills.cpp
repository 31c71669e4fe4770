/*
 * Draws a picture cut to a circle, a circle sector or a slanted rectangle. Both widgets find their
 * part of the texture, let a shared helper turn shape corners into vertices with matching texture
 * coordinates, and report the new vertices to filled. Without a texture or a source they add
 * nothing.
 */
#include "ui/widgets/CustomFills.h"

#include <cmath>

#include "engine/render/surfaces/Texture.h"

namespace brelm {

namespace {

/// Adds corners that show the picture as it lies over the widget.
class Cutter {
 public:
  /// `pixels` is the picture's part of the texture.
  Cutter(const UiPicture& widget, const Rect& pixels, const Color& color, UiGeometry& geometry) : m_geometry(geometry) {
    // Used without a null test, so the caller must have checked mainTexture first, as both fill
    // methods do.
    const Ptr<Texture> texture = widget.mainTexture();
    const Vector2 pixel(1.0f / static_cast<float>(texture->width()), 1.0f / static_cast<float>(texture->height()));
    const auto flip = widget.flip();
    // A negative sense mirrors the picture about its middle, since coordinates are measured from
    // there.
    const Vector2 sense(flip == UiPicture::Flip::Horizontal || flip == UiPicture::Flip::Both ? -1 : 1,
                        flip == UiPicture::Flip::Vertical || flip == UiPicture::Flip::Both ? -1 : 1);
    m_uvMiddle = Vector2::scale(pixels.center(), pixel);
    const Vector2 uvSize = Vector2::scale(Vector2::scale(pixels.size(), pixel), sense);
    // At least one unit each way, so that a collapsed widget does not cause a division by zero.
    const Vector2 size = Vector2::max(widget.localRect().size(), Vector2::one);
    // If the part covers 0.5 of the texture's width and the widget is 100 units wide, one unit is
    // 0.005.
    m_uvPerUnit = {uvSize.x / size.x, uvSize.y / size.y};

    const Vector4 drawn = widget.drawnRect();
    m_middle = Vector2(drawn.x + drawn.z, drawn.y + drawn.w) / 2;
    const auto bytes = color.bytes();
    m_color = Color::fromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
  }

  /// A fan has the middle of the picture at the widget's pivot.
  void FillCircle(const Vector2& offset, float radius, float startDegrees, float turns, int segments) const {
    const Vector2 center = m_middle + offset;
    const auto rim = [&](int corner) {
      // Turns is a share of the full circle: with 0.5 turns and 4 segments the rim points lie 45
      // degrees apart.
      const float angle = startDegrees * kDegreesToRadians +
                          turns * 2 * kPi * static_cast<float>(corner) / static_cast<float>(segments);
      return center + Vector2(std::cos(angle), std::sin(angle)) * radius;
    };
    for (int i = 0; i < segments; ++i) {
      // Corners are added in fours, so a slice names the center twice and becomes a triangle.
      for (const Vector2& corner : {rim(i), center, center, rim(i + 1)}) Add(corner, corner);
    }
  }

  void FillRect(const Vector2& offset, const Vector2& size, const Vector2& slant) const {
    for (const Vector2& side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
      // The first slant value shifts the upper corners, the second the lower ones. Size 100 by 40
      // with slant (10, 0) puts the top from -40 to 60 and the bottom from -50 to 50.
      const Vector2 fromMiddle = Vector2::scale(side, size / 2) + offset + Vector2(side.y > 0 ? slant.x : slant.y, 0);
      Add(m_middle + fromMiddle, fromMiddle);
    }
  }

 private:
  void Add(const Vector2& corner, const Vector2& inPicture) const {
    m_geometry.add(Vector3(corner), m_uvMiddle + Vector2::scale(inPicture, m_uvPerUnit), m_color);
  }

  UiGeometry& m_geometry;
  Vector2 m_middle, m_uvMiddle, m_uvPerUnit;
  Color m_color;
};

}  // namespace

void CustomSprite::fill(UiGeometry& geometry) {
  Rect pixels;
  Vector4 border;
  if (!mainTexture() || !source(pixels, border)) return;
  // Taken before anything is added, so that filled can tell the new vertices from those already
  // there.
  const int first = geometry.count();
  Cutter(*this, pixels, drawnColor(), geometry).FillCircle(offset, radius, radiusRotate, m_fillAmount, segment);
  filled(geometry, first);
}

void CustomTexture::fill(UiGeometry& geometry) {
  Rect pixels;
  Vector4 border;
  if (!mainTexture() || !source(pixels, border)) return;
  const int first = geometry.count();
  const Cutter cutter(*this, pixels, drawnColor(), geometry);
  // Always a whole circle here, while CustomSprite passes its fill amount.
  if (shapeType == ShapeType::Circle) cutter.FillCircle(m_offset, radius, radiusRotate, 1, segment);
  if (shapeType == ShapeType::Rect) cutter.FillRect(m_offset, customSize, rectOffset);
  filled(geometry, first);
}

}  // namespace brelm
