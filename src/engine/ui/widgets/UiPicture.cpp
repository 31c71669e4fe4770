/*
 * Writes the corners of a widget that shows part of a texture. The subclass names the part in
 * pixels; it becomes texture coordinates, is turned around for a flip, and goes to one of the
 * writers for shapes, slices, tiles, dials, bars or a plain quad. Each of them cuts positions and
 * texture coordinates by the same shares, so the picture is not distorted by being cut. All but
 * the shape pass through a writer that also blends the colour by height.
 */
#include "engine/ui/widgets/UiPicture.h"

#include <algorithm>
#include <cmath>

#include "engine/render/surfaces/Texture.h"

namespace engine {
namespace {

/// Writes rectangles of a picture: places in it count from 0 to 1 along what is drawn, and become corners with the
/// texture coordinates and the colour that belong there.
class PictureWriter {
 public:
  PictureWriter(UiGeometry& out, const Vector4& rect, const Color& top, const Color& bottom)
      : out_(out), rect_(rect), top_(top), bottom_(bottom) {}

  void corner(const Vector2& at, const Vector2& uv) {
    const float height = rect_.w - rect_.y;
    // A corner at 10 in a rectangle from 0 to 40 takes a quarter of the top colour. Without height
    // all corners take the bottom one, and nothing is divided by zero.
    const float share = height == 0 ? 0 : (at.y - rect_.y) / height;
    out_.add({at.x, at.y, 0}, uv, Color::lerp(bottom_, top_, share));
  }
  /// Both as left, bottom, right, top.
  void quad(const Vector4& at, const Vector4& uv) {
    // Bottom left, top left, top right, bottom right: the clockwise order that UiGeometry asks
    // for.
    corner({at.x, at.y}, {uv.x, uv.y});
    corner({at.x, at.w}, {uv.x, uv.w});
    corner({at.z, at.w}, {uv.z, uv.w});
    corner({at.z, at.y}, {uv.z, uv.y});
  }

 private:
  UiGeometry& out_;
  Vector4 rect_;
  Color top_, bottom_;
};

/// Where the borders end along one axis: four places, from the near to the far edge. Borders that are wider than the
/// widget share it.
std::array<float, 4> cuts(float low, float high, float nearBorder, float farBorder) {
  const float size = high - low, both = nearBorder + farBorder;
  // Borders of 20 and 40 on a width of 30 are halved to 10 and 20. The cuts are then 0, 10, 10 and
  // 30, with nothing left for the middle.
  const float scale = both > size && both > 0 ? size / both : 1;
  return {low, low + nearBorder * scale, high - farBorder * scale, high};
}

void fillSliced(PictureWriter& out, const Vector4& at, const Vector4& uv, const Vector4& border,
                const Vector4& uvBorder) {
  const auto x = cuts(at.x, at.z, border.x, border.z), y = cuts(at.y, at.w, border.y, border.w);
  // The borders in the texture are not scaled along, so a squeezed border still shows its whole
  // picture. After a flip they are negative and the coordinates run downwards.
  const float u[] = {uv.x, uv.x + uvBorder.x, uv.z - uvBorder.z, uv.z};
  const float v[] = {uv.y, uv.y + uvBorder.y, uv.w - uvBorder.w, uv.w};
  for (int column = 0; column < 3; ++column) {
    for (int row = 0; row < 3; ++row) {
      // Skips parts without extent; with no borders only the middle is written.
      if (x[column] == x[column + 1] || y[row] == y[row + 1]) continue;
      out.quad({x[column], y[row], x[column + 1], y[row + 1]}, {u[column], v[row], u[column + 1], v[row + 1]});
    }
  }
}

// Tiles start at the bottom left and the last ones are cut. A width of 100 with tiles of 40 starts
// them at 0, 40 and 80, and the last shows half of the picture. The tile must be larger than zero,
// or the loops would not move on.
void fillTiled(PictureWriter& out, const Vector4& at, const Vector4& uv, const Vector2& tile) {
  for (float y = at.y; y < at.w; y += tile.y) {
    const float top = std::min(y + tile.y, at.w), v = uv.y + (uv.w - uv.y) * (top - y) / tile.y;
    for (float x = at.x; x < at.z; x += tile.x) {
      const float right = std::min(x + tile.x, at.z), u = uv.x + (uv.z - uv.x) * (right - x) / tile.x;
      out.quad({x, y, right, top}, {uv.x, uv.y, u, v});
    }
  }
}

/// A hand that turns clockwise from the first angle over the others, and the point about which it turns, as a part of
/// the rectangle. Degrees, counted from the right against the clock.
struct Dial {
  // Where the hand starts, and how far it turns for an amount of 1.
  float start, whole;
  Vector2 center;
};
// Stands in the order of the radial fill directions, which index it: a quarter about the bottom
// left corner, a half about the middle of the bottom edge, a full turn about the centre.
constexpr Dial kDials[] = {{90, 90, {0, 0}}, {180, 180, {0.5f, 0}}, {90, 360, {0.5f, 0.5f}}};

/// The part of the unit square that the hand has passed, as triangles about the centre.
void fillRadial(const Dial& dial, float amount, bool isInverted, const Delegate<void(const Vector2&)>& corner) {
  const Vector2 center = dial.center;
  const auto pointAt = [&](float degrees) {
    const Vector2 way(std::cos(degrees * kDegreesToRadians), std::sin(degrees * kDegreesToRadians));
    const auto reach = [](float from, float along) {
      // How far the hand reaches until it meets a side of the square. A hand that runs along an
      // axis gets 2, more than the 1.41 that the nearest side can be away, so the other axis
      // decides.
      return std::abs(along) < 1e-6f ? 2 : ((along > 0 ? 1 : 0) - from) / along;
    };
    return center + way * std::min(reach(center.x, way.x), reach(center.y, way.y));
  };
  // The hand stops at every corner of the square on its way.
  std::vector<std::pair<float, Vector2>> stops = {{0, pointAt(dial.start)}};
  const float end = dial.whole * amount;
  for (const Vector2 point : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    const Vector2 way = point - center;
    // Degrees that the hand has turned when it reaches this corner. In a full turn, (1, 1) lies at
    // 45 and (1, 0) at 135. Half of it ends at 180, so both become stops and three triangles are
    // written.
    const float passed = repeat(dial.start - std::atan2(way.y, way.x) * kRadiansToDegrees, 360);
    // The corner about which the hand turns has no direction, and the two ends are stops already.
    if (way != Vector2() && passed > 0 && passed < end) stops.emplace_back(passed, point);
  }
  stops.emplace_back(end, pointAt(dial.start - end));
  std::sort(stops.begin(), stops.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  const auto write = [&](const Vector2& point) { corner(isInverted ? Vector2(1 - point.x, point.y) : point); };
  for (size_t i = 1; i < stops.size(); ++i) {
    // A triangle takes four corners like any quad, with the centre standing twice.
    write(stops[i - 1].second);
    write(center);
    write(center);
    write(stops[i].second);
  }
}

Vector2 within(const Vector4& rect, const Vector2& share) {
  return {rect.x + (rect.z - rect.x) * share.x, rect.y + (rect.w - rect.y) * share.y};
}

/// The part from the left or the bottom up to the amount, or the same from the other end.
void fillStraight(PictureWriter& out, const Vector4& at, const Vector4& uv, bool isHorizontal, float amount,
                  bool isInverted) {
  // A quarter goes from 0 to 0.25, inverted from 0.75 to 1.
  const float from = isInverted ? 1 - amount : 0, to = isInverted ? 1 : amount;
  const Vector2 low = isHorizontal ? Vector2(from, 0) : Vector2(0, from);
  const Vector2 high = isHorizontal ? Vector2(to, 1) : Vector2(1, to);
  const auto part = [&](const Vector4& rect) {
    const Vector2 min = within(rect, low), max = within(rect, high);
    return Vector4(min.x, min.y, max.x, max.y);
  };
  out.quad(part(at), part(uv));
}

}  // namespace

void UiPicture::setShape(std::vector<Vector2> vertices, std::vector<int> indexes, std::vector<Color> colors) {
  // Checked before anything is stored, so a wrong index leaves the former shape as it was.
  for (const int index : indexes) {
    if (index < 0 || index >= static_cast<int>(vertices.size())) throwIndexOutOfRange(index, vertices.size());
  }
  shape_ = std::move(vertices);
  shapeIndexes_ = std::move(indexes);
  shapeColors_ = std::move(colors);
  // Missing colours become white and surplus ones are dropped, so that each corner has one.
  shapeColors_.resize(shape_.size(), Color::white);
  markChanged();
}

Vector4 UiPicture::drawnRect() const {
  const Rect rect = localRect();
  // Half of a widget that runs from -100 to 100 is drawn from -100 to 0.
  const Vector2 low = rect.min() + Vector2::scale(drawnPart_.min(), rect.size());
  const Vector2 high = rect.min() + Vector2::scale(drawnPart_.max(), rect.size());
  return {low.x, low.y, high.x, high.y};
}

void UiPicture::fillShape(UiGeometry& geometry, const Vector4& uv) const {
  const Vector4 rect = drawnRect();
  const Color color = drawnColor();
  for (const int index : shapeIndexes_) {
    const Vector2& at = shape_[static_cast<size_t>(index)];
    // The texture coordinates follow from where a corner lies in the drawn rectangle. Sizes below
    // 1 count as 1, which keeps an empty rectangle from dividing by zero. The gradient plays no
    // part here.
    const Vector2 share((at.x - rect.x) / std::max(rect.z - rect.x, 1.0f),
                        (at.y - rect.y) / std::max(rect.w - rect.y, 1.0f));
    geometry.add({at.x, at.y, 0}, within(uv, share), color * shapeColors_[static_cast<size_t>(index)]);
  }
}

void UiPicture::fill(UiGeometry& geometry) {
  const Ptr<Texture> texture = mainTexture();
  Rect pixels;
  Vector4 border;
  if (!texture || !source(pixels, border)) return;
  const auto width = static_cast<float>(texture->width()), height = static_cast<float>(texture->height());
  Vector4 uv(pixels.x / width, pixels.y / height, pixels.max().x / width, pixels.max().y / height);
  Vector4 uvBorder(border.x / width, border.y / height, border.z / width, border.w / height);
  if (flip_ == Flip::Horizontal || flip_ == Flip::Both) {
    std::swap(uv.x, uv.z);
    // The borders change sides and sign together with the ends. For 0.2 to 0.6 with borders of 0.1
    // left and 0.05 right, the left part now runs from 0.6 to 0.55 and so shows the right border
    // mirrored.
    uvBorder = {-uvBorder.z, uvBorder.y, -uvBorder.x, uvBorder.w};
    std::swap(border.x, border.z);
  }
  if (flip_ == Flip::Vertical || flip_ == Flip::Both) {
    std::swap(uv.y, uv.w);
    uvBorder = {uvBorder.x, -uvBorder.w, uvBorder.z, -uvBorder.y};
    std::swap(border.y, border.w);
  }

  const int first = geometry.count();
  const Vector4 at = drawnRect();
  const Color color = drawnColor();
  PictureWriter out(geometry, at, hasGradient ? color * gradientTop : color,
                    hasGradient ? color * gradientBottom : color);
  const Vector2 tile = pixels.size() * pixelSize();
  // A shape goes before any type. Tiles smaller than one unit fall through to the plain quad at
  // the end, which keeps their number within bounds.
  if (!shape_.empty()) {
    fillShape(geometry, uv);
  } else if (type_ == Type::Sliced) {
    fillSliced(out, at, uv, border * pixelSize(), uvBorder);
  } else if (type_ == Type::Tiled && tile.x >= 1 && tile.y >= 1) {
    fillTiled(out, at, uv, tile);
  } else if (type_ == Type::Filled && fillAmount_ <= 0) {
    return;
  } else if (type_ == Type::Filled && fillDirection_ >= FillDirection::Radial90) {
    const int dial = static_cast<int>(fillDirection_) - static_cast<int>(FillDirection::Radial90);
    fillRadial(kDials[dial], fillAmount_, fillsInverted_,
               [&](const Vector2& share) { out.corner(within(at, share), within(uv, share)); });
  } else if (type_ == Type::Filled) {
    fillStraight(out, at, uv, fillDirection_ == FillDirection::Horizontal, fillAmount_, fillsInverted_);
  } else {
    out.quad(at, uv);
  }
  filled(geometry, first);
}

}  // namespace engine
