#include "resources/instances/InstanceObjectModelParams.h"

#include "engine/animation/Animator.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {

namespace {
using PartID = InstanceObjectParamsID;
}  // namespace

void InstanceObjectModelParams::SetDependObject(PartID id, const Ptr<InstanceObject>& obj) {
  const Ptr<PrefabLoaderManager> prefabs = PrefabLoaderManager::Instance();
  if (const Ptr<InstanceObject> before = Replace(id, obj); before != obj) prefabs->RecycleInstance(before);
  if (obj && (id == PartID::MonsterAnim || id == PartID::WeaponAnim))
    prefabs->SetAnimatorToUsingCache(obj->m_GameObject);
}

Ptr<SceneObject> InstanceObjectModelParams::GetPart(PartID id) const {
  return Part(id) ? Part(id)->m_GameObject : nullptr;
}

// A part whose object has gone, or that was given back by itself, has to be loaded anew.
bool InstanceObjectModelParams::HadPart(PartID id, const std::string& path) const {
  return GetPart(id) && Part(id)->m_eState == InstanceObject::State::Instantiated &&
         Part(id)->m_ResourcePrefabPath == path;
}

void InstanceObjectModelParams::SetWeaponAniamtorEnable(bool enable) {
  if (!Part(PartID::WeaponAnim)) return;
  for (const PartID id : {PartID::LeftWeapon, PartID::RightWeapon}) {
    if (Part(id) && Part(id)->GetAnimator()) Part(id)->GetAnimator()->setEnabled(enable);
  }
}

void InstanceObjectModelParams::ReleasePart(PartID id) {
  PrefabLoaderManager::Instance()->RecycleInstance(Replace(id, nullptr));
}

void InstanceObjectModelParams::ReleaseWeapon() {
  for (const PartID id : {PartID::LeftWeapon, PartID::RightWeapon, PartID::WeaponAnim}) ReleasePart(id);
}

void InstanceObjectModelParams::Release() {
  ReleaseWeapon();
  ReleaseAnimatorRes();
}

void InstanceObjectModelParams::Destroy() {
  for (const PartID id : {PartID::MonsterAnim, PartID::WeaponAnim})
    PrefabLoaderManager::Instance()->DestroySingleInstance(Replace(id, nullptr));
}

}  // namespace brelm
