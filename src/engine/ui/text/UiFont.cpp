#include "engine/ui/text/UiFont.h"

#include "engine/base/Text.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/ui/UiLookup.h"

namespace engine {

void UiFont::setGlyphs(const OrderedMap<std::string, Ptr<UiFontGlyph>>& glyphs) {
  glyphs_ = glyphs;
  byCharacter_.clear();
  for (const auto& [name, glyph] : glyphs_) {
    size_t position = 0;
    if (!name.empty() && glyph) byCharacter_[nextCharacter(name, position)] = glyph;
  }
}

Ptr<UiFontGlyph> UiFont::glyph(char32_t character) const {
  const auto found = byCharacter_.find(character);
  return found == byCharacter_.end() ? nullptr : found->second;
}

float UiFont::advance(char32_t character, int fontSize) const {
  const auto found = byCharacter_.find(character);
  return found == byCharacter_.end() ? 0
                                     : static_cast<float>(found->second->advance * fontSize) / static_cast<float>(size);
}

const Ptr<Material>& UiFont::material() const {
  if (!material_) material_ = make<Material>(UiLookup::current().findShader(""));
  return material_;
}
void UiFont::setMaterial(const Ptr<Material>& material) { material_ = material; }

Ptr<Texture> UiFont::texture() const { return material()->mainTexture(); }
void UiFont::setTexture(const Ptr<Texture>& texture) { material()->setMainTexture(texture); }

}  // namespace engine
