#pragma once
#include <span>
#include <string>

#include "engine/picture/GlyphCache.h"
#include "engine/picture/Rasterizer.h"

namespace engine {

class UiLabel;

/// Puts characters where others have made room for them. Inner part of this folder.
class TextPainter {
 public:
  using Corner = Rasterizer::Corner;

  explicit TextPainter(Rasterizer& rasterizer);

  /// Each four corners are the cell of a character, from bottom left clockwise, as the label has filled them in.
  void draw(const UiLabel& label, std::span<const Corner> cells);
  /// A line of small text over a place, for remarks.
  void draw(const std::string& text, const Vector4& place);

 private:
  void character(char32_t character, GlyphCache::Style style, const Corner* cell);
  /// A part of the cell, by shares of its width and height from bottom left.
  void fill(const Corner* cell, const Rect& part, const Image* picture);

  Rasterizer& rasterizer_;
  GlyphCache& glyphs_;
};

}  // namespace engine
