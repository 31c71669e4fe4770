/*
 * Draws text as textured quads, one for each character, through a Rasterizer. Both `draw` methods
 * supply cells of four corners: one takes them from a label, the other builds them from a pen that
 * moves along in pixels. `character` fits the glyph's image from the shared cache into its cell,
 * and `fill` turns a share of the cell into a quad on whole pixels. Lines under and through the
 * text take the same way without a picture. Each `fill` sets the rasterizer's texture, so the last
 * one stays set afterwards.
 */
#include "engine/picture/TextPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/ui/text/UiLabel.h"

namespace engine {
namespace {

/// Where characters stand in their cell, and how thick a line below or through them is; parts of the font size.
constexpr float kBaseline = 0.18f, kLine = 0.07f;
constexpr int kLargest = 256;

}  // namespace

TextPainter::TextPainter(Rasterizer& rasterizer) : rasterizer_(rasterizer), glyphs_(processState<GlyphCache>()) {}

void TextPainter::draw(const UiLabel& label, std::span<const Corner> cells) {
  std::vector<const UiTextLayout::Glyph*> glyphs;
  for (const UiTextLayout::Glyph& glyph : label.layout().glyphs()) {
    if (glyph.character != ' ') glyphs.push_back(&glyph);
  }
  // The text stands there several times when it has a shadow or an outline, and may not be shown to its end.
  constexpr size_t kTimes[] = {1, 2, 5};
  // With 40 corners and an effect that draws the text twice, 40 / 4 / 2 = 5 characters are shown.
  const size_t shown = cells.size() / 4 / kTimes[static_cast<int>(label.effect())];
  if (shown == 0 || shown > glyphs.size()) return;
  const UiTextStyle style = label.style();
  const auto width = [&](char32_t character) { return style.typeface->advance(character, style.fontSize); };
  const bool isFixedWidth = width('i') == width('m');
  for (size_t i = 0; i + 4 <= cells.size(); i += 4) {
    // The copies follow one another as whole texts, so the remainder starts again at the first
    // glyph: with 5 shown, cell 7 belongs to glyph 2.
    const UiTextLayout::Glyph& glyph = *glyphs[i / 4 % shown];
    const auto has = [&](UiTextLayout::Look look) { return (glyph.look & look) != 0; };
    character(glyph.character,
              {.isBold = has(UiTextLayout::Bold), .isItalic = has(UiTextLayout::Italic), .isFixedWidth = isFixedWidth},
              &cells[i]);
    // From 0.04 to 0.11 of the height, just below the baseline at 0.18; the line through the text
    // lies from 0.46 to 0.53.
    if (has(UiTextLayout::Underlined)) fill(&cells[i], {0, kBaseline - 2 * kLine, 1, kLine}, nullptr);
    if (has(UiTextLayout::Struck)) fill(&cells[i], {0, kBaseline + 4 * kLine, 1, kLine}, nullptr);
  }
}

void TextPainter::draw(const std::string& text, const Vector4& place) {
  constexpr int kSize = 13;
  Vector2 pen;
  for (size_t position = 0; position < text.size();) {
    const char32_t character = nextCharacter(text, position);
    const float width = glyphs_.glyph(character, {kSize}).advance * kSize;
    const auto corner = [&](float x, float y) {
      return Corner{rasterizer_.moved(place, pen + Vector2(x, y)), {}, Color::white};
    };
    // The same order as in a label's cells, because `character` measures the height from corner 0
    // to 1 and the width from 0 to 3.
    const Corner cell[] = {corner(0, 0), corner(0, kSize), corner(width, kSize), corner(width, 0)};
    this->character(character, {}, cell);
    pen.x += width;
  }
}

/// The cell is as high as the font size. A character that is wider than its cell gets narrower, another stands in the
/// middle.
void TextPainter::character(char32_t character, GlyphCache::Style style, const Corner* cell) {
  const auto distance = [&](const Corner& a, const Corner& b) {
    return (rasterizer_.toPixels(b.place) - rasterizer_.toPixels(a.place)).length();
  };
  const float height = distance(cell[0], cell[1]), room = distance(cell[0], cell[3]) / height;
  // Written as a negation so that a height that is not a number returns too. A height of 0 has
  // already spoilt `room` by then, but it ends here before that is used.
  if (!(height >= 1) || room <= 0) return;
  // Above the limit the glyph is made at 256 pixels and stretched by the quad, since all that
  // follows is in shares of the cell.
  style.pixels = std::min(static_cast<int>(std::lround(height)), kLargest);
  const GlyphCache::Glyph& glyph = glyphs_.glyph(character, style);
  if (glyph.image.pixels.empty()) return;
  // Room and advance are both in parts of the height. Room 0.5 for an advance of 0.8 squeezes to
  // 0.625 and leaves no margin; room 1 for 0.6 keeps the width and leaves 0.2 on each side.
  const float squeeze = std::min(room / glyph.advance, 1.0f);
  const float left = (room - glyph.advance * squeeze) / 2 + glyph.x * squeeze;
  fill(cell, {left / room, kBaseline + glyph.y, glyph.width * squeeze / room, glyph.height}, &glyph.image);
}

void TextPainter::fill(const Corner* cell, const Rect& part, const Image* picture) {
  const Corner &origin = cell[0], &up = cell[1], &right = cell[3];
  Vector2 toWholePixel;
  const auto corner = [&](float x, float y) {
    const float across = part.x + part.width * x, upwards = part.y + part.height * y;
    const Vector4 place = origin.place + (right.place - origin.place) * across + (up.place - origin.place) * upwards;
    if (x == 0 && y == 0) {
      const Vector2 pixel = rasterizer_.toPixels(place);
      // Found at the bottom left corner and added to all four, so that the quad moves as a whole
      // and keeps its size.
      toWholePixel = Vector2(std::round(pixel.x), std::round(pixel.y)) - pixel;
    }
    return Corner{rasterizer_.moved(place, toWholePixel), {x, y}, Color::lerp(origin.color, up.color, upwards)};
  };
  // Has to come before the others: it sets the shift that they use, and the order in which
  // arguments are evaluated is not fixed.
  const Corner first = corner(0, 0);
  rasterizer_.setTexture(picture, false);
  rasterizer_.quad(first, corner(0, 1), corner(1, 1), corner(1, 0));
}

}  // namespace engine
