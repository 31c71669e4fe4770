#pragma once
#include <memory>
#include <unordered_map>

#include "engine/data/ImageFile.h"

namespace engine {

/// Characters as pictures, from the fonts of the system. In parts of the font size, so that who draws them need not
/// know in how many pixels they were made.
class GlyphCache {
 public:
  struct Glyph {
    /// White, and as opaque as the character covers the pixel. Empty for blanks.
    Image image;
    /// Of the image's lower left corner, from where the pen stands on the line; and the size of the image.
    float x = 0, y = 0, width = 0, height = 0;
    /// How far the font itself would move the pen.
    float advance = 0;
  };
  /// One of the looks of UiTextLayout, and what text is meant for whose characters are all of the same width.
  struct Style {
    int pixels = 16;
    bool isBold = false, isItalic = false, isFixedWidth = false;
  };

  /// Throws IoError when the fonts are not installed.
  GlyphCache();
  ~GlyphCache();

  /// A character that no font has is the box that stands for it.
  const Glyph& glyph(char32_t character, const Style& style);

 private:
  struct Fonts;
  Glyph draw(char32_t character, const Style& style);
  std::unique_ptr<Fonts> fonts_;
  std::unordered_map<uint64_t, Glyph> glyphs_;
};

}  // namespace engine
