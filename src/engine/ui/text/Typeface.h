#pragma once

namespace engine {

/// How wide characters are. Everything that measures text asks one of these.
class Typeface {
 public:
  virtual ~Typeface() = default;
  /// How far the next character stands from this one, in units, at a font size.
  virtual float advance(char32_t character, int fontSize) const = 0;

  /// What counts where there is no font: half the size up to U+2E7F, the full size above.
  static const Typeface& standard();
};

}  // namespace engine
