#pragma once
#include "Ground.h"
#include "engine/ui/widgets/UiSprite.h"
#include "engine/ui/widgets/UiTexture.h"

/// Pictures that show only a shape cut out of what they would show otherwise. Angles are degrees, counter-clockwise
/// from the right. Who changes a plain field has the widget drawn anew by `markChanged`.
namespace brelm {

/// A sector of a circle, or of a polygon if it has few segments.
class CustomSprite : public UiSprite {
 public:
  float radius = 50;
  int segment = 6;
  /// Where it begins, and the part of a full turn that it covers.
  float radiusRotate = 30, m_fillAmount = 0.3f;
  /// From the middle of the widget.
  Vector2 offset;

  void fill(UiGeometry& geometry) override;
};

/// A slanted rectangle or a full circle.
class CustomTexture : public UiTexture {
 public:
  enum class ShapeType { Rect, Circle };

  ShapeType shapeType = ShapeType::Rect;
  Vector2 customSize{50, 50};
  /// How far the rectangle's top edge (x) and its bottom edge (y) are pushed to the right.
  Vector2 rectOffset;
  float radius = 50;
  int segment = 16;
  float radiusRotate = 0;

  /// Of the whole shape, from the middle of the widget.
  const Vector2& offset() const { return m_offset; }
  void SetOffset(const Vector2& offset) { change(m_offset, offset); }

  void fill(UiGeometry& geometry) override;

 private:
  Vector2 m_offset;
};

}  // namespace brelm
