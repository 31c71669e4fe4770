#pragma once
#include <unordered_map>

#include "engine/base/Containers.h"
#include "engine/scene/Component.h"
#include "engine/ui/text/Typeface.h"

namespace engine {

class Material;
class Texture;

/// One character of a bitmap font: its place in the texture in pixels from the top left, where it is drawn from the
/// pen, and how far the pen moves on.
class UiFontGlyph : public Object {
 public:
  int x = 0, y = 0, width = 0, height = 0;
  int offsetX = 0, offsetY = 0;
  int advance = 0;
};

/// A font whose characters are pictures. It stands on the object of a template; a file of its own says the same
/// shorter:
///
///   size: 32
///   texture: $numbers.png
///   glyphs: {"0": {x: 0, y: 0, width: 20, height: 32, advance: 21}}
class UiFont : public Component, public Typeface {
 public:
  /// The height of its characters in pixels; drawn in another size they are scaled.
  int size = 16;

  /// By the character itself.
  const OrderedMap<std::string, Ptr<UiFontGlyph>>& glyphs() const noexcept { return glyphs_; }
  void setGlyphs(const OrderedMap<std::string, Ptr<UiFontGlyph>>& glyphs);
  /// None when the font lacks the character.
  Ptr<UiFontGlyph> glyph(char32_t character) const;
  /// A character that the font lacks has no width.
  float advance(char32_t character, int fontSize) const override;

  Ptr<Texture> texture() const;
  void setTexture(const Ptr<Texture>& texture);
  const Ptr<Material>& material() const;
  void setMaterial(const Ptr<Material>& material);

 private:
  OrderedMap<std::string, Ptr<UiFontGlyph>> glyphs_;
  std::unordered_map<char32_t, Ptr<UiFontGlyph>> byCharacter_;
  mutable Ptr<Material> material_;
};

}  // namespace engine
