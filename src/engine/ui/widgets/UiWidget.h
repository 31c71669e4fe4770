#pragma once
#include "engine/base/Delegate.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/ui/widgets/UiGeometry.h"
#include "engine/ui/widgets/UiRect.h"

namespace engine {

class UiDrawCall;

/// A rectangle that the panel above it draws. By itself it shows nothing: it groups others, gives them an opacity, or
/// is there to be touched. Classes that show something override `fill` and say with which material and texture.
class UiWidget : public UiRect {
 public:
  UiWidget();
  ~UiWidget() override;

  /// The point of the widget that stands where its object is.
  enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

  // ---- Size, in whole units, never below 0
  int width() const noexcept { return width_; }
  void setWidth(int width) { setSize(width, height_); }
  int height() const noexcept { return height_; }
  void setHeight(int height) { setSize(width_, height); }
  virtual void setSize(int width, int height);
  /// The size of what it shows, pixel by pixel.
  virtual void makePixelPerfect() {}
  /// Whether a box collider on the same object is always as large as the widget.
  bool resizesCollider() const noexcept { return resizesCollider_; }
  void setResizesCollider(bool resizes);

  Pivot pivot() const noexcept { return pivot_; }
  /// The rectangle is moved, not the object.
  void setPivot(Pivot pivot);
  /// (0, 0) is bottom left, (1, 1) top right.
  Vector2 pivotPoint() const { return pointOf(pivot_); }
  static Vector2 pointOf(Pivot pivot);

  // ---- Order and colour
  int depth = 0;
  const Color& color() const noexcept { return color_; }
  void setColor(const Color& color) { change(color_, color); }
  float alpha() const override { return color_.a; }
  void setAlpha(float alpha) override;

  /// Whether it was made grey, and the colour that it had before: kept for who does that.
  bool isGray = false;
  Color savedColor = Color::clear;

  /// Active, and covering at least a thousandth.
  bool isVisible() const;

  // ---- Where it is
  Rect localRect() const override;
  void setRect(const Rect& rect) override;

  /// By the depth of their panels, then their own, then the order in which they were made.
  static bool isDrawnBefore(const UiWidget& a, const UiWidget& b);

  // ---- How it is drawn
  virtual Ptr<Texture> mainTexture() const;
  /// None lets the panel make one of the shader.
  virtual Ptr<Material> material() const;
  virtual Ptr<Shader> shader() const;
  /// The draw that it is part of, which has a renderer and a material of its own; none while the widget isn't drawn.
  const Ptr<UiDrawCall>& drawCall() const noexcept { return drawCall_; }

  /// Adds what it is drawn as, in its own space, and ends with `filled`.
  virtual void fill(UiGeometry& geometry);
  /// What that was when the widget was drawn last.
  const UiGeometry& geometry() const noexcept { return geometry_; }
  /// Called after a widget has been filled, with the first vertex of it.
  using PostFill = Delegate<void(const Ptr<UiWidget>& widget, int firstVertex, UiGeometry& geometry)>;
  PostFill postFill;
  /// Something that `fill` depends on has changed.
  void markChanged() noexcept { isChanged_ = true; }

  /// Above 0 for an effect: it draws itself, among the widgets, at the place in the order that the panel hands it.
  virtual int sortQuality() const { return 0; }
  virtual void setRenderQueue(int) {}

  void onEnable() override;
  void onDisable() override;

 protected:
  /// Sets a field that `fill` depends on.
  template <class T>
  void change(T& field, const std::type_identity_t<T>& value) {
    if (field == value) return;
    field = value;
    markChanged();
  }
  /// Every override of `fill` ends with this if it has added something.
  void filled(UiGeometry& geometry, int firstVertex);
  /// The colour with the final opacity.
  Color drawnColor() const;

 private:
  friend class UiDrawCall;
  friend class UiPanel;
  /// Finds out how it is drawn now, filling anew only if something has changed.
  void refresh(uint64_t look);
  void fitCollider();
  void leavePanel();

  int width_ = 100, height_ = 100;
  Pivot pivot_ = Pivot::Center;
  Color color_ = Color::white;
  bool resizesCollider_ = false;
  bool isChanged_ = true;

  // ---- As the panel knows it
  UiPanel* home_ = nullptr;
  Ptr<UiDrawCall> drawCall_;
  UiLook look_;
  UiGeometry geometry_;
  Matrix4 place_;
  uint64_t placeVersion_ = 0;
  /// The geometry or its place is another one than in the last draw.
  bool isRebuilt_ = false;
  float shownAlpha_ = 0;
};

}  // namespace engine
