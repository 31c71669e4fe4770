#pragma once
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

/// A template that is loaded, with all instances that were made from it and still are.
struct InstanceResource : Object {
  /// The rank of a residency, which is not its number.
  static constexpr int GetStoreTypeOrder(RessStorgeType type) {
    if (type == RessStorgeType::RST_Use) return 1;
    return type == RessStorgeType::RST_ChangeScene ? 2 : static_cast<int>(type);
  }
  static constexpr bool IsHigherStoreType(RessStorgeType old, RessStorgeType other) {
    return GetStoreTypeOrder(other) > GetStoreTypeOrder(old);
  }

  /// Only ever raises it.
  void SetStoreType(RessStorgeType type) {
    if (IsHigherStoreType(m_stoyeType, type)) m_stoyeType = type;
  }
  /// A change of scenes destroys its instances, also those in use.
  bool InstanceResourceCanClear() const {
    return m_stoyeType == RessStorgeType::RST_Never || m_stoyeType == RessStorgeType::RST_ChangeScene;
  }
  /// It goes some time after its last instance.
  bool CheckCanDestoryByStoreType() const { return !IsHigherStoreType(RessStorgeType::RST_Use, m_stoyeType); }

  /// Lets go of the template. A merged one is destroyed, and gives back its parts and atlases.
  void UnLoad(bool changeScene);

  /// Or the key of a merged one.
  std::string m_resPath;
  Ptr<SceneObject> m_Prefab;
  List<Ptr<InstanceObject>> m_instanceObjList;
  RessStorgeType m_stoyeType = RessStorgeType::RST_Never;
  EnumMergeType m_mergeType = EnumMergeType::EMT_NONE;
  /// Server time in milliseconds from which it may go; 0 while it does not wait for that.
  int64_t m_destoryTime = 0;
};

}  // namespace brelm
