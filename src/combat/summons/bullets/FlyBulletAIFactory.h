#pragma once
#include "Ground.h"

namespace brelm {

class SummonAI;

/// How a bullet flies: `bulletkind` of its row.
enum class BulletKind { NoTarget = 1, HasTarget = 2, Bezier = 3, FollowTarget = 4, Encircle = 5 };

/// The pools of bullets' AIs, one for each kind.
class FlyBulletAIFactory {
 public:
  static constexpr bool IsKind(int number) {
    return number >= static_cast<int>(BulletKind::NoTarget) && number <= static_cast<int>(BulletKind::Encircle);
  }
  /// None for a number that is no kind.
  static Ptr<SummonAI> CreateFlyBulletAI(BulletKind kind);
  static void StoreBulletAI(BulletKind kind, const Ptr<SummonAI>& ai);
};

}  // namespace brelm
