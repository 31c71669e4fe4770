#include "engine/picture/Rasterizer.h"

#include <algorithm>
#include <cmath>

#include "engine/picture/PaintQueue.h"

namespace engine {
namespace {

using Corner = Rasterizer::Corner;

Corner between(const Corner& a, const Corner& b, float share) {
  return {a.place + (b.place - a.place) * share, a.uv + (b.uv - a.uv) * share, a.color + (b.color - a.color) * share};
}

/// A triangle loses corners to a plane and gains new ones; each plane adds one at most.
struct Polygon {
  static constexpr int kMost = 9;
  Corner corners[kMost];
  int count = 0;
  void add(const Corner& corner) { corners[count++] = corner; }
};

/// What is in front of the camera, and not so far beside the picture that its pixels could not be counted.
constexpr Vector4 kPlanes[] = {{0, 0, 1, 1}, {1, 0, 0, 8}, {-1, 0, 0, 8}, {0, 1, 0, 8}, {0, -1, 0, 8}};

Polygon cut(const Polygon& whole, const Vector4& plane) {
  Polygon part;
  for (int i = 0; i < whole.count; ++i) {
    const Corner &here = whole.corners[i], &next = whole.corners[(i + 1) % whole.count];
    const float inside = Vector4::dot(plane, here.place), nextInside = Vector4::dot(plane, next.place);
    if (inside >= 0) part.add(here);
    if ((inside >= 0) != (nextInside >= 0)) part.add(between(here, next, inside / (inside - nextInside)));
  }
  return part;
}

/// Steps of a pixel to which corners are rounded: neighbours then share their edge exactly, without gap or overlap.
constexpr int kSteps = 16;

/// What lies on which side of the way from a to b.
struct Edge {
  int64_t x, y, dx, dy;
  /// What the pixels of the triangle at its left have at least. Those on the edge belong to one of two neighbours.
  int64_t least;
  template <class Point>
  Edge(const Point& a, const Point& b)
      : x(a.x), y(a.y), dx(b.x - x), dy(b.y - y), least(dy > 0 || (dy == 0 && dx < 0) ? 0 : 1) {}
  int64_t at(int64_t px, int64_t py) const { return dx * (py - y) - dy * (px - x); }
  /// Leaves of the columns from `from` up to `to` those whose pixels in this row lie on the inner side.
  void narrow(int64_t py, int64_t& from, int64_t& to) const {
    // It is spare - step * column, and must not be below 0.
    const int64_t spare = at(kSteps / 2, py) - least, step = dy * kSteps;
    const auto floorOf = [](int64_t a, int64_t b) { return a / b - (a % b < 0); };
    if (step > 0) to = std::min(to, floorOf(spare, step) + 1);
    if (step < 0) from = std::max(from, -floorOf(spare, -step));
    if (step == 0 && spare < 0) to = from;
  }
};

int wrapped(int value, int size, bool repeats) {
  if (!repeats) return std::clamp(value, 0, size - 1);
  const int rest = value % size;
  return rest < 0 ? rest + size : rest;
}

}  // namespace

Rasterizer::Rasterizer(Canvas& canvas, const Style& style, std::vector<float>* depth, PaintQueue* queue)
    : queue_(queue),
      canvas_(canvas),
      style_(style),
      depth_(depth && depth->size() == canvas.depth.size() ? *depth : canvas.depth),
      left_(std::max(0, static_cast<int>(std::lround(style.scissor.x)))),
      right_(std::min(canvas.image.width, static_cast<int>(std::lround(style.scissor.max().x)))),
      bottom_(std::max(0, static_cast<int>(std::lround(style.scissor.y)))),
      top_(std::min(canvas.image.height, static_cast<int>(std::lround(style.scissor.max().y)))) {
  setTexture(style.texture, style.repeatsTexture);
}

void Rasterizer::setTexture(const Image* texture, bool repeats) {
  style_.texture = texture && !texture->pixels.empty() ? texture : nullptr;
  style_.repeatsTexture = repeats;
  queued_ = nullptr;
}

Vector2 Rasterizer::toPixels(const Vector4& place) const {
  const Vector2 share(place.x / place.w / 2 + 0.5f, place.y / place.w / 2 + 0.5f);
  return style_.viewport.min() + Vector2::scale(share, style_.viewport.size());
}

Vector4 Rasterizer::moved(const Vector4& place, const Vector2& pixels) const {
  const Vector2 size = style_.viewport.size();
  return {place.x + pixels.x * 2 / size.x * place.w, place.y + pixels.y * 2 / size.y * place.w, place.z, place.w};
}

int Rasterizer::sidesBeyond(const Vector4& place) {
  return (place.z < -place.w) | (place.x < -place.w) << 1 | (place.x > place.w) << 2 | (place.y < -place.w) << 3 |
         (place.y > place.w) << 4;
}

void Rasterizer::triangle(const Corner& a, const Corner& b, const Corner& c) {
  const int outsideA = sidesBeyond(a.place), outsideB = sidesBeyond(b.place), outsideC = sidesBeyond(c.place);
  if (outsideA & outsideB & outsideC) return;
  if (!(outsideA | outsideB | outsideC)) return fill(project(a), project(b), project(c));
  Polygon polygon;
  for (const Corner* corner : {&a, &b, &c}) polygon.add(*corner);
  for (const Vector4& plane : kPlanes) {
    polygon = cut(polygon, plane);
    if (polygon.count < 3) return;
  }
  const Point first = project(polygon.corners[0]);
  Point last = project(polygon.corners[1]);
  for (int i = 2; i < polygon.count; ++i) {
    const Point next = project(polygon.corners[i]);
    fill(first, last, next);
    last = next;
  }
}

Rasterizer::Point Rasterizer::project(const Corner& corner) const {
  const Vector2 pixels = toPixels(corner.place);
  const float inverse = 1 / corner.place.w;
  return {std::llround(pixels.x * kSteps),
          std::llround(pixels.y * kSteps),
          corner.place.z * inverse,
          inverse,
          corner.uv * inverse,
          corner.color * inverse};
}

void Rasterizer::fill(const Point& a, const Point& b, const Point& c) {
  const int64_t area = Edge(a, b).at(c.x, c.y);
  if (area == 0 || (area < 0 ? 1 : -1) == style_.hiddenSide) return;
  // The first pixel whose middle is not before that place. Most triangles of a far model hold no middle at all.
  const auto pixel = [](int64_t steps) { return static_cast<int>((steps + kSteps / 2 - 1) / kSteps); };
  const Triangle triangle{a,
                          area > 0 ? b : c,
                          area > 0 ? c : b,
                          std::abs(area),
                          std::max(left_, pixel(std::min({a.x, b.x, c.x}))),
                          std::min(right_, pixel(std::max({a.x, b.x, c.x}) + 1)),
                          std::max(bottom_, pixel(std::min({a.y, b.y, c.y}))),
                          std::min(top_, pixel(std::max({a.y, b.y, c.y}) + 1))};
  if (triangle.left >= triangle.right || triangle.bottom >= triangle.top) return;
  if (!queue_) return fillRows(triangle, bottom_, top_);
  if (!queued_) queued_ = &queue_->painters_.emplace_back(*this);
  queue_->triangles_.push_back({queued_, triangle});
}

void Rasterizer::fillRows(const Triangle& triangle, int bottom, int top) const {
  // What lies on a surface would otherwise sink into it by the errors of the arithmetic.
  constexpr float kOnSurface = 1e-6f;
  const Point &a = triangle.a, &b = triangle.b, &c = triangle.c;
  const Edge overA(b, c), overB(c, a), overC(a, b);
  const float part = 1 / static_cast<float>(triangle.area);
  for (int y = std::max(bottom, triangle.bottom); y < std::min(top, triangle.top); ++y) {
    const size_t row = static_cast<size_t>(canvas_.image.height - 1 - y) * canvas_.image.width;
    const int64_t py = int64_t{y} * kSteps + kSteps / 2;
    int64_t from = triangle.left, to = triangle.right;
    for (const Edge* edge : {&overA, &overB, &overC}) edge->narrow(py, from, to);
    for (int64_t x = from; x < to; ++x) {
      const int64_t px = x * kSteps + kSteps / 2;
      const float u = static_cast<float>(overA.at(px, py)) * part, v = static_cast<float>(overB.at(px, py)) * part,
                  w = static_cast<float>(overC.at(px, py)) * part;
      const float depth = a.depth * u + b.depth * v + c.depth * w;
      if (depth > depth_[row + x] + kOnSurface) continue;
      const float distance = 1 / (a.inverse * u + b.inverse * v + c.inverse * w);
      paint(row + x, (a.uv * u + b.uv * v + c.uv * w) * distance, (a.color * u + b.color * v + c.color * w) * distance,
            depth);
    }
  }
}

void Rasterizer::paint(size_t pixel, const Vector2& uv, Color color, float depth) const {
  if (style_.texture) color = color * texel(uv);
  if (style_.blend == Blend::CutOut && color.a < 0.5f) return;
  uint8_t* there = &canvas_.image.pixels[pixel * 4];
  if (style_.blend == Blend::Mix) {
    const float share = clamp01(color.a);
    const Color below = Color::fromBytes(there[0], there[1], there[2], there[3]);
    color = below + (Color(color.r, color.g, color.b, 1) - below) * share;
  } else {
    if (style_.blend != Blend::Copy) color.a = 1;
    depth_[pixel] = depth;
  }
  const auto bytes = color.bytes();
  std::copy(bytes.begin(), bytes.end(), there);
}

Color Rasterizer::texel(const Vector2& uv) const {
  const Image& texture = *style_.texture;
  const auto at = [&](int x, int y) {
    const size_t column = wrapped(x, texture.width, style_.repeatsTexture),
                 row = texture.height - 1 - wrapped(y, texture.height, style_.repeatsTexture);
    const uint8_t* bytes = &texture.pixels[(row * texture.width + column) * 4];
    return Color::fromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
  };
  const float x = uv.x * static_cast<float>(texture.width), y = uv.y * static_cast<float>(texture.height);
  if (!style_.smoothsTexture) return at(truncateTo<int>(std::floor(x)), truncateTo<int>(std::floor(y)));
  const float left = std::floor(x - 0.5f), bottom = std::floor(y - 0.5f);
  const float right = x - 0.5f - left, up = y - 0.5f - bottom;
  const int column = truncateTo<int>(left), row = truncateTo<int>(bottom);
  const Color low = at(column, row) * (1 - right) + at(column + 1, row) * right;
  return low * (1 - up) + (at(column, row + 1) * (1 - right) + at(column + 1, row + 1) * right) * up;
}

void Rasterizer::line(const Vector4& from, const Vector4& to, const Color& color) {
  // Only the part in front of the camera has a direction on the screen.
  const Polygon seen = cut({{{from, {}, color}, {to, {}, color}}, 2}, {0, 0, 1, 1});
  if (seen.count < 2) return;
  const Vector4 &a = seen.corners[0].place, &b = seen.corners[1].place;
  const Vector2 way = (toPixels(b) - toPixels(a)).normalized();
  const Vector2 side(-way.y / 2, way.x / 2);
  quad({moved(a, side), {}, color}, {moved(b, side), {}, color}, {moved(b, -side), {}, color},
       {moved(a, -side), {}, color});
}

}  // namespace engine
