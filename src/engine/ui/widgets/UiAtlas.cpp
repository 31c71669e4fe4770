/*
 * Finds sprites by name and keeps the one material that they share, through which the texture is
 * read and written too. Even asking for the texture makes a material if there is none yet.
 */
#include "engine/ui/widgets/UiAtlas.h"

#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/ui/UiLookup.h"

namespace engine {

Ptr<UiSpriteData> UiAtlas::sprite(const std::string& name) const {
  const Ptr<UiSpriteData>* found = sprites_.get(name);
  return found ? *found : nullptr;
}

void UiAtlas::setSprites(const OrderedMap<std::string, Ptr<UiSpriteData>>& sprites) {
  sprites_ = sprites;
  // The key replaces the name in the data, which the caller's map shares. One picture under two
  // keys ends with the name of the later.
  for (auto& [name, data] : sprites_) {
    if (data) data->name = name;
  }
}

const Ptr<Material>& UiAtlas::material() const {
  if (!material_) material_ = make<Material>(UiLookup::current().findShader(""));
  return material_;
}
void UiAtlas::setMaterial(const Ptr<Material>& material) { material_ = material; }

Ptr<Texture> UiAtlas::texture() const { return material()->mainTexture(); }
void UiAtlas::setTexture(const Ptr<Texture>& texture) { material()->setMainTexture(texture); }

}  // namespace engine
