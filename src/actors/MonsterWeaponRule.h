#pragma once

namespace brelm {

/// How monsters carry their weapons.
class MonsterWeaponRule {
 public:
  static void ClearContorllerNameCache();
};

}  // namespace brelm
