/*
 * Keeps the flags and the mesh of a weapon's trail. `activate` makes the mesh when there is none
 * and empties it; `deactivate` empties it but keeps it for the next swing, until `releaseMesh`
 * destroys it.
 */
#include "engine/effects/WeaponTrail.h"

#include "engine/base/ProcessState.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct TrailSwitch {
  bool isAllowed = true;
};

}  // namespace

void WeaponTrail::activate() {
  active = true;
  if (!mesh_) mesh_ = make<Mesh>();
  mesh_->clear();
}

void WeaponTrail::deactivate() {
  active = false;
  clear();
}

void WeaponTrail::clear() {
  if (mesh_) mesh_->clear();
}

void WeaponTrail::releaseMesh() {
  destroyNow(mesh_);
  mesh_ = nullptr;
}

bool WeaponTrail::isShown() const { return active && !forcesEnd && isAllowed() && isActive(); }
// Even a shown trail has no mesh if `active` was set directly and `activate` never ran.
Ptr<Mesh> WeaponTrail::drawnMesh() const { return isShown() ? mesh_ : nullptr; }

bool WeaponTrail::isAllowed() { return processState<TrailSwitch>().isAllowed; }
void WeaponTrail::setAllowed(bool allowed) { processState<TrailSwitch>().isAllowed = allowed; }

}  // namespace engine
