#pragma once
#include <string_view>

#include "engine/math/NumberList.h"
#include "engine/math/Scalars.h"

namespace engine {

/// Red, green, blue and how much it covers, each from 0 to 1.
class Color {
 public:
  constexpr Color() = default;
  constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

  static const Color white, black, clear, red, green, blue;

  /// Reads "#RGB", "#RRGGBB", "#RRGGBBAA" or one of the common names, in any case. Tells whether the text was one; if
  /// not, the colour stays as it was.
  static bool parse(std::string_view text, Color& color);
  /// The factor is held to 0..1.
  static constexpr Color lerp(const Color& from, const Color& to, float factor) {
    const float share = clamp01(factor);
    return from + (to - from) * share;
  }

  /// The four channels as bytes: held to 0..1, halves rounded to even.
  std::array<uint8_t, 4> bytes() const;
  static constexpr Color fromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }

  friend constexpr Color operator+(const Color& a, const Color& b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
  }
  friend constexpr Color operator-(const Color& a, const Color& b) {
    return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
  }
  friend constexpr Color operator*(const Color& a, const Color& b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
  }
  friend constexpr Color operator*(const Color& a, float factor) {
    return {a.r * factor, a.g * factor, a.b * factor, a.a * factor};
  }
  /// As close together as equal vectors.
  friend constexpr bool operator==(const Color& a, const Color& b) {
    const Color d = a - b;
    return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 9.9999994e-11f;
  }

  float r = 0, g = 0, b = 0, a = 0;
};
inline constexpr Color Color::white{1, 1, 1}, Color::black{0, 0, 0}, Color::clear{0, 0, 0, 0};
inline constexpr Color Color::red{1, 0, 0}, Color::green{0, 1, 0}, Color::blue{0, 0, 1};

/// In asset text a colour is a list of three or four numbers, or what `parse` reads.
template <>
struct Convert<Color> {
  static Fit fit(const Value& value);
  static Color from(const Value& value);
  static Value to(const Color& value) { return box(value); }
};

}  // namespace engine
