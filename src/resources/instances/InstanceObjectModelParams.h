#pragma once
#include <array>

#include "resources/instances/InstanceObject.h"

namespace brelm {

/// The parts of one model, themselves instances from the pool: its weapons and the holders of its controllers.
class InstanceObjectModelParams {
 public:
  /// Another part in that place goes back to the pool. Holders of controllers are put out of sight.
  void SetDependObject(InstanceObjectParamsID id, const Ptr<InstanceObject>& obj);
  Ptr<SceneObject> GetPart(InstanceObjectParamsID id) const;
  /// The part is a copy of that template, and still in use.
  bool HadPart(InstanceObjectParamsID id, const std::string& path) const;
  /// Only weapons that have a controller.
  void SetWeaponAniamtorEnable(bool enable);

  // Parts go back to the pool.
  void ReleasePart(InstanceObjectParamsID id);
  void ReleaseWeapon();
  void ReleaseAnimatorRes() { ReleasePart(InstanceObjectParamsID::MonsterAnim); }
  void Release();
  /// Destroys the holders of controllers; weapons end with the object in whose hands they are.
  void Destroy();

 private:
  const Ptr<InstanceObject>& Part(InstanceObjectParamsID id) const { return m_instObjs.at(static_cast<size_t>(id)); }
  /// Gives the part that was there.
  Ptr<InstanceObject> Replace(InstanceObjectParamsID id, const Ptr<InstanceObject>& part) {
    return std::exchange(m_instObjs.at(static_cast<size_t>(id)), part);
  }

  std::array<Ptr<InstanceObject>, static_cast<size_t>(InstanceObjectParamsID::Num)> m_instObjs;
};

}  // namespace brelm
