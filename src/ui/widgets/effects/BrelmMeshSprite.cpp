/*
 * Puts the part of an atlas texture that belongs to one sprite on a quad. The setters only note a
 * change, and `onLateFrame` loads once for all changes of a frame, so name and atlas can be set in
 * either order. Loading picks the material, moves the texture coordinates and scales the object.
 */
#include "ui/widgets/effects/BrelmMeshSprite.h"

#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiAtlas.h"

namespace brelm {

void BrelmMeshSprite::SetSpriteName(const std::string& name) {
  mSpriteName = name;
  mChanged = true;
}

void BrelmMeshSprite::SetAtlas(const Ptr<UiAtlas>& atlas) {
  mChanged |= atlas != mAtlas;
  mAtlas = atlas;
}

void BrelmMeshSprite::onLateFrame() {
  // The flag is cleared before loading, so a sprite that is not found is not looked up again every
  // frame.
  if (std::exchange(mChanged, false)) LoadSprite();
}

void BrelmMeshSprite::LoadSprite() {
  // An empty name leaves material, coordinates and scale as they were.
  if (mSpriteName.empty()) return;
  const auto renderer = object()->component<MeshRenderer>();
  const Ptr<UiSpriteData> sprite = mAtlas ? mAtlas->sprite(mSpriteName) : nullptr;
  renderer->setSharedMaterial(sprite ? mAtlas->material() : nullptr);
  if (!sprite) return;
  OffsetQuadUV(*renderer, *sprite);
  // A height of 0 counts as 1 to keep the division valid. A sprite of 64 by 32 with `m_Size` 2 has
  // the proportion 2 and gets the scale (4, 2, 2).
  const float proportion = static_cast<float>(sprite->width) / static_cast<float>(std::max(sprite->height, 1));
  transform()->setLocalScale({m_Size * proportion, m_Size, m_Size});
}

void BrelmMeshSprite::OffsetQuadUV(MeshRenderer& renderer, const UiSpriteData& sprite) const {
  // Only a mesh with four texture coordinates is taken for a quad; others keep theirs.
  if (!renderer.sharedMesh() || renderer.sharedMesh()->uv().size() != 4) return;
  const Ptr<Mesh> quad = renderer.mesh();
  const auto width = static_cast<float>(mAtlas->texture()->width());
  const auto height = static_cast<float>(mAtlas->texture()->height());
  // By where each corner is, so that their order in the mesh does not matter.
  std::vector<Vector2> uv;
  for (const Vector3& corner : quad->vertices()) {
    const Vector3 side = corner - quad->bounds().center;
    // Sprites count y from the top of the atlas, texture coordinates from the bottom. In an atlas
    // of 256 by 256, a sprite at (64, 32) of 64 by 32 gets (0.5, 0.875) at its upper right corner
    // and (0.25, 0.75) at its lower left.
    const int x = sprite.x + (side.x > 0 ? sprite.width : 0), y = sprite.y + (side.y > 0 ? 0 : sprite.height);
    uv.emplace_back(static_cast<float>(x) / width, 1 - static_cast<float>(y) / height);
  }
  quad->setUv(std::move(uv));
}

}  // namespace brelm
