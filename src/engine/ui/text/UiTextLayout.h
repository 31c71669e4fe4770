#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/ui/text/Typeface.h"

namespace engine {

/// How a text is set.
struct UiTextStyle {
  const Typeface* typeface = &Typeface::standard();
  int fontSize = 16;
  /// Between characters, and between lines.
  float spacingX = 0, spacingY = 0;
  /// Whether what stands in square brackets is markup: [b] [i] [u] [s] and their ends [/b], a colour [ff0000] or
  /// [ff000080] and its end [-].
  bool hasMarkup = true;
  /// Where lines end; 0 is no limit.
  int maxWidth = 0;
  int maxLines = 0;
};

/// A text broken into lines, with every character in its place.
///
/// A line ends at a newline and before the character that would take its rounded width past the limit, wherever in a
/// word that is. Characters below 32 and markup have no width; every other takes its advance and the spacing.
class UiTextLayout {
 public:
  enum Look : uint8_t { Bold = 1, Italic = 2, Underlined = 4, Struck = 8 };
  struct Glyph {
    char32_t character;
    int line;
    /// From the beginning of the line.
    float x, advance;
    uint8_t look;
    /// What the markup wants; white without it.
    Color color;
  };

  UiTextLayout(std::string_view text, const UiTextStyle& style);

  const std::vector<Glyph>& glyphs() const noexcept { return glyphs_; }
  /// An empty text is one line of width 0.
  int lineCount() const noexcept { return static_cast<int>(lineWidths_.size()); }
  float lineWidth(int line) const { return lineWidths_.at(static_cast<size_t>(line)); }
  float lastLineWidth() const { return lineWidths_.back(); }
  /// That of the widest line.
  float width() const;
  float height() const;
  /// How many bytes of the text were set before the limit of lines ended it, and whether that was all.
  size_t fitting() const noexcept { return fitting_; }
  bool fits() const noexcept { return fits_; }

 private:
  UiTextStyle style_;
  std::vector<Glyph> glyphs_;
  std::vector<float> lineWidths_;
  size_t fitting_ = 0;
  bool fits_ = true;
};

}  // namespace engine
