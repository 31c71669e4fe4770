#pragma once
#include <vector>

#include "engine/math/Vector4.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {

/// A widget that shows a part of a texture: what sprites and texture widgets have in common.
class UiPicture : public UiWidget {
 public:
  /// Simple stretches it; sliced keeps the borders as they are and stretches what is between them; tiled repeats it;
  /// filled shows a part of it, by an amount from 0 to 1.
  enum class Type { Simple, Sliced, Tiled, Filled };
  enum class Flip { None, Horizontal, Vertical, Both };
  enum class FillDirection { Horizontal, Vertical, Radial90, Radial180, Radial360 };

  Type type() const noexcept { return type_; }
  void setType(Type type) { change(type_, type); }
  Flip flip() const noexcept { return flip_; }
  void setFlip(Flip flip) { change(flip_, flip); }

  /// Held to 0..1.
  float fillAmount() const noexcept { return fillAmount_; }
  void setFillAmount(float amount) { change(fillAmount_, clamp01(amount)); }
  FillDirection fillDirection() const noexcept { return fillDirection_; }
  void setFillDirection(FillDirection direction) { change(fillDirection_, direction); }
  /// Filled from the other end.
  bool fillsInverted() const noexcept { return fillsInverted_; }
  void setFillsInverted(bool inverted) { change(fillsInverted_, inverted); }

  /// The part of the widget that the picture takes, 0 to 1 from the bottom left: bars grow by it.
  void setDrawnPart(const Rect& part) { change(drawnPart_, part); }

  /// Colours from top to bottom, which the widget's colour is multiplied with. Who writes them directly has it drawn
  /// anew by `markChanged`.
  bool hasGradient = false;
  Color gradientTop = Color::white, gradientBottom{0.7f, 0.7f, 0.7f};

  /// Draws these corners in place of the picture: places in the widget's space, four indexes for each quad, and a
  /// colour for each corner. No corners bring the picture back.
  void setShape(std::vector<Vector2> vertices, std::vector<int> indexes, std::vector<Color> colors);

  /// Left, bottom, right and top of what is drawn.
  virtual Vector4 drawnRect() const;
  void fill(UiGeometry& geometry) override;

 protected:
  /// The part of the texture in pixels from its bottom left, and its borders: left, bottom, right, top. False when
  /// there is nothing to show.
  virtual bool source(Rect& pixels, Vector4& border) const = 0;
  /// Units for each pixel of it.
  virtual float pixelSize() const { return 1; }

 private:
  void fillShape(UiGeometry& geometry, const Vector4& uv) const;

  Type type_ = Type::Simple;
  Flip flip_ = Flip::None;
  float fillAmount_ = 1;
  FillDirection fillDirection_ = FillDirection::Radial360;
  bool fillsInverted_ = false;
  Rect drawnPart_{0, 0, 1, 1};
  std::vector<Vector2> shape_;
  std::vector<int> shapeIndexes_;
  std::vector<Color> shapeColors_;
};

}  // namespace engine
