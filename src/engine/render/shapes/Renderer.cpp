/*
 * Keeps the state that renderers have in common: materials, property block, visibility and place.
 * Enabling and disabling enter and remove a renderer in the `Active` list that `all` returns.
 * Shared and own materials live in one list, and `ownsMaterials_` says which kind it holds at the
 * moment.
 */
#include "engine/render/shapes/Renderer.h"

#include "engine/render/Active.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

struct RendererFacts {
  uint64_t made = 0;
  bool isAllSeen = true;
};

}  // namespace

// Numbers start at 1 and rise with each renderer made in the process.
Renderer::Renderer()
    : creation_(++processState<RendererFacts>().made), inSight_(processState<RendererFacts>().isAllSeen) {}

void Renderer::onEnable() { Active<Renderer>::add(this); }
void Renderer::onDisable() { Active<Renderer>::remove(this); }
List<Ptr<Renderer>> Renderer::all() { return Active<Renderer>::list(); }

void Renderer::setAllSeen(bool seen) {
  // The stored value reaches renderers made later, the loop those that exist; it overwrites what
  // `setSeen` said for a single one.
  processState<RendererFacts>().isAllSeen = seen;
  for (const Ptr<Renderer>& renderer : SceneObject::findComponents<Renderer>(true)) renderer->setSeen(seen);
}

// ---- Materials

void Renderer::setSharedMaterials(const List<Ptr<Material>>& materials) {
  materials_ = materials;
  ownsMaterials_ = false;
}

void Renderer::setSharedMaterial(const Ptr<Material>& material) {
  // Works on a copy of the list so that the other slots stay as they are.
  List<Ptr<Material>> changed = materials_;
  if (changed.empty()) changed.emplace_back();
  changed[0] = material;
  setSharedMaterials(changed);
}

const List<Ptr<Material>>& Renderer::materials() {
  if (ownsMaterials_) return materials_;
  ownsMaterials_ = true;
  for (Ptr<Material>& material : materials_) {
    // Empty slots stay in place, because the index ties a material to its submesh.
    if (!material) continue;
    material = material->clone();
    material->setName(material->name() + " (Instance)");
  }
  return materials_;
}

void Renderer::setMaterials(const List<Ptr<Material>>& materials) {
  materials_ = materials;
  ownsMaterials_ = true;
}

Ptr<Material> Renderer::material() {
  // Called for its side effect: it turns the list into own copies before the first is read.
  materials();
  return sharedMaterial();
}

void Renderer::setMaterial(const Ptr<Material>& material) {
  // Going through `materials()` copies the other slots too; otherwise `setMaterials` would declare
  // shared materials to be the renderer's own.
  List<Ptr<Material>> changed = materials();
  if (changed.empty()) changed.emplace_back();
  changed[0] = material;
  setMaterials(changed);
}

void Renderer::setPropertyBlock(const Ptr<PropertyBlock>& block) {
  block_ = block ? make<PropertyBlock>(*block) : nullptr;
}

// ---- Place

Matrix4 Renderer::placement() const { return transform()->localToWorld(); }

Bounds Renderer::bounds() const {
  const Ptr<Mesh> mesh = drawnMesh();
  return mesh ? mesh->bounds().placedBy(placement()) : Bounds(transform()->position(), Vector3::zero);
}

}  // namespace engine
