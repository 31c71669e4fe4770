#pragma once
#include "Ground.h"

namespace brelm {

/// Which weapon a model is to carry, and how it looks.
struct WeaponCreateParam {
  /// For another load.
  WeaponCreateParam Clone() const {
    WeaponCreateParam copy = *this;
    copy.m_loaderUniqueID = 0;
    return copy;
  }

  /// The number of the item in the bag.
  int32_t m_seq = 0;
  /// Its row of `ResWeapon`; the item that it is, and its level, which choose model and effects.
  int32_t m_weaponId = 0, m_weaponBasicId = 0, m_level = 0;
  /// Show models; 0 for none.
  int32_t m_weaponSkinId = 0, m_superWeaponId = 0;
  /// Without the effects that it has grown.
  bool m_hideEffect = false;
  /// Set by the caller before each load, and handed back at its end.
  int32_t m_loaderUniqueID = 0;
};

}  // namespace brelm
