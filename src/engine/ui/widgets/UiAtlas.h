#pragma once
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Texture;

/// One picture of an atlas: its place in pixels from the top left, and the borders that keep their size when it is
/// stretched.
class UiSpriteData : public Object {
 public:
  std::string name;
  int x = 0, y = 0, width = 0, height = 0;
  int borderLeft = 0, borderRight = 0, borderTop = 0, borderBottom = 0;
};

/// Pictures by name, all in one texture. It stands on the object of a template; a file of its own says the same
/// shorter:
///
///   texture: $common.png
///   sprites:
///     close: {x: 0, y: 0, width: 40, height: 40}
///     frame: {x: 40, y: 0, width: 30, height: 30, borderLeft: 8, borderRight: 8}
class UiAtlas : public Component {
 public:
  /// None when there is no sprite of that name.
  Ptr<UiSpriteData> sprite(const std::string& name) const;
  const OrderedMap<std::string, Ptr<UiSpriteData>>& sprites() const noexcept { return sprites_; }
  void setSprites(const OrderedMap<std::string, Ptr<UiSpriteData>>& sprites);

  /// That of the material.
  Ptr<Texture> texture() const;
  void setTexture(const Ptr<Texture>& texture);
  /// What sprites are drawn with.
  const Ptr<Material>& material() const;
  void setMaterial(const Ptr<Material>& material);

  /// Units for each pixel, when a sprite takes the size of its picture.
  float pixelSize = 1;

 private:
  OrderedMap<std::string, Ptr<UiSpriteData>> sprites_;
  mutable Ptr<Material> material_;
};

}  // namespace engine
