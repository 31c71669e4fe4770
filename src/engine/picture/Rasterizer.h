#pragma once
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector4.h"
#include "engine/picture/Canvas.h"

namespace engine {

class PaintQueue;

/// Puts triangles for a canvas into a queue: clipped, in perspective, with one texture.
class Rasterizer {
 public:
  /// Numbers that the processor works on at once, such as the channels of a colour.
  using Four = float __attribute__((vector_size(16)));
  /// Where a corner lies after the camera's projection, and what it looks like.
  struct Corner {
    Vector4 place;
    Vector2 uv;
    Color color;
  };
  /// How what is drawn meets what is there already: it covers it, covers as many of the pixels as it is opaque, or lets
  /// it shine through. Only what covers hides later things that are farther away. A copy covers, but stays as clear as
  /// it is.
  enum class Blend { Cover, CutOut, Mix, Copy };

  struct Style {
    /// Pixels from the bottom left: what the camera's view is laid on, and outside of what nothing is drawn.
    Rect viewport, scissor;
    /// None is white.
    const Image* texture = nullptr;
    bool repeatsTexture = true;
    bool smoothsTexture = true;
    Blend blend = Blend::Cover;
    /// Without it, nothing hides what is drawn, and it hides nothing.
    bool hasDepth = true;
    /// Which triangles are left out by the order of their corners on the screen: those that run clockwise (1),
    /// the others (-1), or none (0).
    int hiddenSide = 0;
  };

  /// `depth` stands in for the canvas's own if it is of the same size.
  Rasterizer(PaintQueue& queue, Canvas& canvas, const Style& style, std::vector<float>* depth = nullptr);

  void setTexture(const Image* texture, bool repeats);

  void triangle(const Corner& a, const Corner& b, const Corner& c);
  /// A triangle strip of two.
  void quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
  /// One pixel wide.
  void line(const Vector4& from, const Vector4& to, const Color& color);

  /// A bit for each side of the camera's view that the place lies beyond. What has one in common is not seen.
  static int sidesBeyond(const Vector4& place);
  /// From the place after the projection to pixels from the bottom left.
  Vector2 toPixels(const Vector4& place) const;
  /// Moves a place by pixels.
  Vector4 moved(const Vector4& place, const Vector2& pixels) const;

 private:
  friend class PaintQueue;
  /// A corner on the screen. All but the depth is divided by the distance, so that it can be spread evenly.
  struct Point {
    int64_t x, y;
    /// Depth, one by the distance, and the place in the texture.
    Four place;
    Four color;
  };
  /// The corners run anticlockwise; the pixels lie within the four bounds. Without an area it is an upright rectangle
  /// without perspective, from a to c, which has one colour at the height of a and one at that of c.
  struct Triangle {
    Point a, b, c;
    int64_t area;
    int left, right, bottom, top;
  };
  Point project(const Corner& corner) const;
  void fill(const Point& a, const Point& b, const Point& c);
  bool fillUpright(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
  void add(Triangle triangle);
  void fillRows(const Triangle& triangle, int bottom, int top) const;
  void fillUprightRows(const Triangle& rectangle, int bottom, int top) const;
  Four texel(float u, float v) const;
  void mixTexels(float v, int from, int to, Four color, Four* texels) const;

  PaintQueue& queue_;
  /// This one as the queue has it; none after a change of style.
  const Rasterizer* queued_ = nullptr;
  Canvas& canvas_;
  Style style_;
  std::vector<float>& depth_;
  /// What may be written, in whole pixels.
  int left_, right_, bottom_, top_;
};

}  // namespace engine
