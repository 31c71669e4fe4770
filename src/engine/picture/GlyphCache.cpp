/*
 * Turns characters into white images with FreeType and keeps each result under a number packed
 * from character and style, so that each pair is drawn once. A miss picks a face, sets its size,
 * and divides the measures by the pixel size. Drawings share the open faces, whose size and glyph
 * slot each one overwrites.
 */
#include "engine/picture/GlyphCache.h"

#include <ft2build.h>

#include FT_FREETYPE_H
#include FT_SYNTHESIS_H

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

/// The one of fixed width, the usual one, and who has what they lack.
constexpr const char* kFiles[] = {"/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf",
                                  "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
                                  "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc"};

/// Fractions of a pixel in which the library counts.
constexpr float kUnits = 64;

}  // namespace

struct GlyphCache::Fonts {
  FT_Library library = nullptr;
  FT_Face faces[std::size(kFiles)] = {};

  // Closes the faces opened from the library too, also when the constructor throws halfway.
  ~Fonts() { FT_Done_FreeType(library); }
  // The order of kFiles is the preference, and text without fixed width skips the first. If no
  // face has the character, the first choice draws its glyph 0.
  FT_Face find(char32_t character, bool isFixedWidth) const {
    const FT_Face* first = std::begin(faces) + (isFixedWidth ? 0 : 1);
    const FT_Face* found =
        std::find_if(first, std::end(faces), [&](FT_Face face) { return FT_Get_Char_Index(face, character) != 0; });
    return found == std::end(faces) ? *first : *found;
  }
};

GlyphCache::GlyphCache() : fonts_(std::make_unique<Fonts>()) {
  if (FT_Init_FreeType(&fonts_->library)) throw IoError("The library for fonts does not start");
  for (size_t i = 0; i < std::size(kFiles); ++i) {
    if (FT_New_Face(fonts_->library, kFiles[i], 0, &fonts_->faces[i])) {
      throw IoError(concat("There is no font ", kFiles[i], "; tools/install-packages brings it"));
    }
  }
}

GlyphCache::~GlyphCache() = default;

const GlyphCache::Glyph& GlyphCache::glyph(char32_t character, const Style& style) {
  // Flags fill bits 0 to 2 and pixels start at bit 3: bold at 16 pixels gives 16 * 8 + 4 = 132
  // below the character.
  const uint64_t key = uint64_t{character} << 32 | uint64_t(style.pixels) << 3 | uint64_t{style.isBold} << 2 |
                       uint64_t{style.isItalic} << 1 | uint64_t{style.isFixedWidth};
  const auto known = glyphs_.find(key);
  // Later insertions do not move elements of an unordered_map, so the reference stays good.
  return known != glyphs_.end() ? known->second : glyphs_.emplace(key, draw(character, style)).first->second;
}

GlyphCache::Glyph GlyphCache::draw(char32_t character, const Style& style) {
  const FT_Face face = fonts_->find(character, style.isFixedWidth);
  FT_Set_Pixel_Sizes(face, 0, style.pixels);
  Glyph glyph;
  if (FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT)) return glyph;
  FT_GlyphSlot slot = face->glyph;
  const float size = 1 / static_cast<float>(style.pixels);
  // Read before emboldening, which changes the slot's advance.
  glyph.advance = static_cast<float>(slot->advance.x) / kUnits * size;
  if (style.isBold) FT_GlyphSlot_Embolden(slot);
  if (style.isItalic) FT_GlyphSlot_Oblique(slot);
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return glyph;

  const FT_Bitmap& bitmap = slot->bitmap;
  const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  glyph.x = static_cast<float>(slot->bitmap_left) * size;
  // With bitmap_top 12, height 15 and 16 pixels, y is -3 / 16: the image reaches below the line.
  glyph.y = static_cast<float>(slot->bitmap_top - height) * size;
  glyph.width = static_cast<float>(width) * size;
  glyph.height = static_cast<float>(height) * size;
  glyph.image = {width, height, std::vector<uint8_t>(size_t{4} * width * height, 255)};
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      glyph.image.pixels[(size_t(y) * width + x) * 4 + 3] = bitmap.buffer[y * bitmap.pitch + x];
    }
  }
  return glyph;
}

}  // namespace engine
