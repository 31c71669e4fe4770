#include "engine/picture/Rasterizer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <tuple>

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

/// The first pixel whose middle is not before that place.
int pixelAt(int64_t steps) { return static_cast<int>((steps + kSteps / 2 - 1) / kSteps); }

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

/// The next lower whole number. What lies too far away for one counts as 0.
int floorOf(float value) {
  constexpr float kFar = 1 << 30;
  if (!(value > -kFar && value < kFar)) return 0;
  const int whole = static_cast<int>(value);
  return whole - (value < static_cast<float>(whole));
}

using Four = Rasterizer::Four;
using FourBits = uint32_t __attribute__((vector_size(16)));

/// Red, green, blue and alpha of `colorOf` as shares: it leaves each byte at its place in the number.
constexpr float kByte = 1.0f / 255;
constexpr Four kShareOfByte = {kByte, kByte / (1 << 8), kByte / (1 << 16), kByte / (1 << 16)};

Four colorOf(const uint8_t* pixel) {
  using FourNumbers = int32_t __attribute__((vector_size(16)));
  uint32_t bytes;
  std::memcpy(&bytes, pixel, 4);
  const auto low = static_cast<int32_t>(bytes & 0xFFFFFF), high = static_cast<int32_t>(bytes >> 8);
  const FourNumbers channels = FourNumbers{low, low, low, high} & FourNumbers{0xFF, 0xFF00, 0xFF0000, 0xFF0000};
  return __builtin_convertvector(channels, Four);
}

/// Held to 0..1, halves rounded to even.
void write(uint8_t* pixel, Four color) {
  // Numbers of this size have no place for fractions: the sum is rounded, and ends in the byte.
  constexpr float kWholeNumbers = 1 << 23;
  const Four zero = {}, one = zero + 1;
  color = color > zero ? color : zero;
  color = (color < one ? color : one) * 255 + kWholeNumbers;
  const auto bits = reinterpret_cast<FourBits>(color) & 255;
  const uint32_t bytes = bits[0] | bits[1] << 8 | bits[2] << 16 | bits[3] << 24;
  std::memcpy(pixel, &bytes, 4);
}

/// How opaque what is cut out must be to cover that pixel. Each of sixteen neighbours asks for more or less, so that as
/// many are covered as it is opaque.
float thresholdOf(size_t x, size_t y) {
  constexpr uint8_t kSixteenths[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
  return (static_cast<float>(kSixteenths[y % 4][x % 4]) + 0.5f) / 16;
}

/// How a colour meets a canvas. A copy of the settings, since the compiler cannot know that pixels do not change them.
struct Brush {
  Rasterizer::Blend blend;
  bool hasDepth;
  uint8_t* pixels;
  float* depths;
  size_t width;

  bool isHidden(size_t pixel, float depth) const {
    // What lies on a surface would otherwise sink into it by the errors of the arithmetic.
    constexpr float kOnSurface = 1e-6f;
    return hasDepth && depth > depths[pixel] + kOnSurface;
  }
  void paint(size_t pixel, Four color, float depth) const {
    using Blend = Rasterizer::Blend;
    uint8_t* const there = pixels + pixel * 4;
    if (blend == Blend::Mix) {
      if (color[3] <= 0) return;
      const float share = std::min(color[3], 1.0f);
      const Four below = colorOf(there) * kShareOfByte;
      color[3] = 1;
      return write(there, below + (color - below) * share);
    }
    if (blend == Blend::CutOut && color[3] < thresholdOf(pixel % width, pixel / width)) return;
    if (hasDepth) depths[pixel] = depth;
    if (blend != Blend::Copy) color[3] = 1;
    write(there, color);
  }
};

}  // namespace

Rasterizer::Rasterizer(PaintQueue& queue, Canvas& canvas, const Style& style, std::vector<float>* depth)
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
  const Color& color = corner.color;
  return {std::llround(pixels.x * kSteps), std::llround(pixels.y * kSteps),
          Four{corner.place.z, 1, corner.uv.x, corner.uv.y} * inverse,
          Four{color.r, color.g, color.b, color.a} * inverse};
}

void Rasterizer::quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  if (fillUpright(a, b, c, d)) return;
  triangle(a, b, c);
  triangle(a, c, d);
}

void Rasterizer::fill(const Point& a, const Point& b, const Point& c) {
  const int64_t area = Edge(a, b).at(c.x, c.y);
  if (area == 0 || (area < 0 ? 1 : -1) == style_.hiddenSide) return;
  // Most triangles of a far model hold no middle of a pixel at all.
  add({a, area > 0 ? b : c, area > 0 ? c : b, std::abs(area), pixelAt(std::min({a.x, b.x, c.x})),
       pixelAt(std::max({a.x, b.x, c.x}) + 1), pixelAt(std::min({a.y, b.y, c.y})),
       pixelAt(std::max({a.y, b.y, c.y}) + 1)});
}

/// Most widgets are such, and cost a fraction of two triangles.
bool Rasterizer::fillUpright(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
  constexpr float kFar = 8;
  for (const Corner* corner : {&a, &b, &c, &d}) {
    const Vector4& place = corner->place;
    if (place.w != 1 || place.z != a.place.z || std::abs(place.x) > kFar || std::abs(place.y) > kFar) return false;
  }
  const auto isSame = [](const Color& one, const Color& other) {
    return one.r == other.r && one.g == other.g && one.b == other.b && one.a == other.a;
  };
  const bool isUpright = a.place.x == b.place.x && c.place.x == d.place.x && a.place.y == d.place.y &&
                         b.place.y == c.place.y && a.place.x < c.place.x && a.place.y < c.place.y;
  const bool isEven = a.uv.x == b.uv.x && c.uv.x == d.uv.x && a.uv.y == d.uv.y && b.uv.y == c.uv.y &&
                      isSame(a.color, d.color) && isSame(b.color, c.color);
  if (!isUpright || !isEven || style_.hiddenSide != 0 || std::abs(a.place.z) > 1) return false;
  const Point low = project(a), high = project(c);
  if (style_.texture) {
    // Of a picture that is made smaller, most texels would be mixed in vain.
    constexpr float kMostTexels = 2;
    const float texels = std::abs(c.uv.x - a.uv.x) * static_cast<float>(style_.texture->width);
    if (texels * kSteps > kMostTexels * static_cast<float>(high.x - low.x)) return false;
  }
  // As for triangles, a middle on the edge belongs to the one at its left or below.
  const auto end = [](int64_t steps) { return static_cast<int>((steps + kSteps / 2) >> 4); };
  static_assert(kSteps == 1 << 4);
  add({low, low, high, 0, end(low.x), end(high.x), end(low.y), end(high.y)});
  return true;
}

void Rasterizer::add(Triangle triangle) {
  triangle.left = std::max(left_, triangle.left);
  triangle.right = std::min(right_, triangle.right);
  triangle.bottom = std::max(bottom_, triangle.bottom);
  triangle.top = std::min(top_, triangle.top);
  if (triangle.left >= triangle.right || triangle.bottom >= triangle.top) return;
  if (!queued_) queued_ = &queue_.painters_.emplace_back(*this);
  queue_.add(*queued_, triangle);
}

void Rasterizer::fillRows(const Triangle& triangle, int bottom, int top) const {
  if (triangle.area == 0) return fillUprightRows(triangle, bottom, top);
  const Point &a = triangle.a, &b = triangle.b, &c = triangle.c;
  const Edge overA(b, c), overB(c, a), overC(a, b);
  const float part = 1 / static_cast<float>(triangle.area);
  const Brush brush{style_.blend, style_.hasDepth, canvas_.image.pixels.data(), depth_.data(),
                    static_cast<size_t>(canvas_.image.width)};
  const bool hasTexture = style_.texture;
  for (int y = std::max(bottom, triangle.bottom); y < std::min(top, triangle.top); ++y) {
    const size_t row = static_cast<size_t>(canvas_.image.height - 1 - y) * canvas_.image.width;
    const int64_t py = int64_t{y} * kSteps + kSteps / 2;
    int64_t from = triangle.left, to = triangle.right;
    for (const Edge* edge : {&overA, &overB, &overC}) edge->narrow(py, from, to);
    for (int64_t x = from; x < to; ++x) {
      const int64_t px = x * kSteps + kSteps / 2;
      const float u = static_cast<float>(overA.at(px, py)) * part, v = static_cast<float>(overB.at(px, py)) * part,
                  w = static_cast<float>(overC.at(px, py)) * part;
      const Four place = a.place * u + b.place * v + c.place * w;
      if (brush.isHidden(row + x, place[0])) continue;
      const float distance = 1 / place[1];
      Four color = (a.color * u + b.color * v + c.color * w) * distance;
      if (hasTexture) color *= texel(place[2] * distance, place[3] * distance);
      brush.paint(row + x, color, place[0]);
    }
  }
}

/// Texels are mixed upwards once for each row, and so only to the side for each pixel.
void Rasterizer::fillUprightRows(const Triangle& rectangle, int bottom, int top) const {
  constexpr int kMost = 256;
  const Point &low = rectangle.a, &high = rectangle.c;
  const Brush brush{style_.blend, style_.hasDepth, canvas_.image.pixels.data(), depth_.data(),
                    static_cast<size_t>(canvas_.image.width)};
  const Image* const texture = style_.texture;
  const float middle = style_.smoothsTexture ? 0.5f : 0;
  const auto share = [](int pixel, int64_t from, int64_t to) {
    return static_cast<float>(pixel * kSteps + kSteps / 2 - from) / static_cast<float>(to - from);
  };
  bottom = std::max(bottom, rectangle.bottom), top = std::min(top, rectangle.top);
  for (int left = rectangle.left; left < rectangle.right; left += kMost) {
    const int count = std::min(rectangle.right - left, kMost);
    int columns[kMost] = {};
    float rights[kMost] = {};
    int first = 0, last = 0;
    if (texture) {
      for (int i = 0; i < count; ++i) {
        const float u = low.place[2] + (high.place[2] - low.place[2]) * share(left + i, low.x, high.x);
        const float x = u * static_cast<float>(texture->width) - middle;
        columns[i] = floorOf(x);
        if (style_.smoothsTexture) rights[i] = x - static_cast<float>(columns[i]);
      }
      std::tie(first, last) = std::minmax({columns[0], columns[count - 1]});
      for (int i = 0; i < count; ++i) columns[i] -= first;
    }
    // Two texels a pixel, and those at both ends.
    Four texels[2 * kMost + 4];
    for (int y = bottom; y < top; ++y) {
      const float up = share(y, low.y, high.y);
      const Four color = low.color + (high.color - low.color) * up;
      if (texture) {
        mixTexels(low.place[3] + (high.place[3] - low.place[3]) * up, first, last + 2, color, texels);
      } else {
        texels[0] = texels[1] = color;
      }
      const size_t row = static_cast<size_t>(canvas_.image.height - 1 - y) * canvas_.image.width + left;
      for (int i = 0; i < count; ++i) {
        if (brush.isHidden(row + i, low.place[0])) continue;
        const Four* const pair = texels + columns[i];
        brush.paint(row + i, pair[0] + (pair[1] - pair[0]) * rights[i], low.place[0]);
      }
    }
  }
}

/// The texels of the columns from `from` up to `to` at that height, in that colour.
void Rasterizer::mixTexels(float v, int from, int to, Four color, Four* texels) const {
  const Image& texture = *style_.texture;
  const float y = v * static_cast<float>(texture.height) - (style_.smoothsTexture ? 0.5f : 0);
  const int row = floorOf(y);
  const float up = style_.smoothsTexture ? y - static_cast<float>(row) : 0;
  const auto rowAt = [&](int number) {
    const int fromTop = texture.height - 1 - wrapped(number, texture.height, style_.repeatsTexture);
    return &texture.pixels[size_t{4} * fromTop * texture.width];
  };
  const uint8_t *const low = rowAt(row), *const high = rowAt(row + 1);
  const Four lowShare = color * kShareOfByte * (1 - up), highShare = color * kShareOfByte * up;
  for (int x = from; x < to; ++x) {
    const int column = 4 * (x >= 0 && x < texture.width ? x : wrapped(x, texture.width, style_.repeatsTexture));
    *texels++ = colorOf(low + column) * lowShare + colorOf(high + column) * highShare;
  }
}

Rasterizer::Four Rasterizer::texel(float u, float v) const {
  const Image& texture = *style_.texture;
  const int width = texture.width, height = texture.height;
  const auto at = [&](int x, int y) { return &texture.pixels[(size_t{1} * (height - 1 - y) * width + x) * 4]; };
  const auto anywhere = [&](int x, int y) {
    return colorOf(at(wrapped(x, width, style_.repeatsTexture), wrapped(y, height, style_.repeatsTexture)));
  };
  float x = u * static_cast<float>(width), y = v * static_cast<float>(height);
  if (!style_.smoothsTexture) return anywhere(floorOf(x), floorOf(y)) * kShareOfByte;
  x -= 0.5f, y -= 0.5f;
  const int column = floorOf(x), row = floorOf(y);
  const float right = x - static_cast<float>(column), up = y - static_cast<float>(row);
  Four corners[4];
  if (column >= 0 && row >= 0 && column + 1 < width && row + 1 < height) {
    const uint8_t *low = at(column, row), *high = low - size_t{4} * width;
    corners[0] = colorOf(low), corners[1] = colorOf(low + 4), corners[2] = colorOf(high),
    corners[3] = colorOf(high + 4);
  } else {
    for (int i = 0; i < 4; ++i) corners[i] = anywhere(column + i % 2, row + i / 2);
  }
  const Four below = corners[0] * (1 - right) + corners[1] * right,
             above = corners[2] * (1 - right) + corners[3] * right;
  return (below * (1 - up) + above * up) * kShareOfByte;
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
