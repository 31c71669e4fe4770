#pragma once
#include <cstdint>

namespace brelm {

/// Which weapon an actor is to carry, and how it looks.
struct WeaponCreateParam {
  int32_t m_weaponId = 0, m_weaponBasicId = 0, m_level = 0, m_weaponSkinId = 0, m_superWeaponId = 0;
  bool m_hideEffect = false;
  int32_t m_loaderUniqueID = 0;
};

}  // namespace brelm
