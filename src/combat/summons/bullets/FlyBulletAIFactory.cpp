/*
 * Lends out and takes back the AI objects that steer bullets, with one pool for each kind. Both
 * calls check the kind's number first, because it becomes an index into the list of pools.
 */
#include "combat/summons/bullets/FlyBulletAIFactory.h"

#include "combat/summons/bullets/BezierBulletAI.h"
#include "combat/summons/bullets/EncircleBulletAI.h"
#include "combat/summons/bullets/StraightBulletAIs.h"
#include "core/pools/ObjectPool.h"

namespace brelm {
namespace {

struct BulletAIPools {
  template <class T>
  static ObjectPool<SummonAI> PoolOf() {
    return {/*capacity=*/20, /*expansionLimit=*/5000, []() -> Ptr<SummonAI> { return make<T>(); }};
  }
  static ObjectPool<SummonAI>& Of(BulletKind kind) {
    return processState<BulletAIPools>().byKind[static_cast<int>(kind) - static_cast<int>(BulletKind::NoTarget)];
  }

  // The order must follow the numbers of BulletKind, since Of subtracts NoTarget from the kind:
  // Bezier, 3, gives index 2, the third pool.
  List<ObjectPool<SummonAI>> byKind{PoolOf<NoTargetBulletAI>(), PoolOf<HasTargetBulletAI>(), PoolOf<BezierBulletAI>(),
                                    PoolOf<FollowTargetBulletAI>(), PoolOf<EncircleBulletAI>()};
};

}  // namespace

Ptr<SummonAI> FlyBulletAIFactory::CreateFlyBulletAI(BulletKind kind) {
  return IsKind(static_cast<int>(kind)) ? BulletAIPools::Of(kind).Fetch() : nullptr;
}

void FlyBulletAIFactory::StoreBulletAI(BulletKind kind, const Ptr<SummonAI>& ai) {
  if (IsKind(static_cast<int>(kind))) BulletAIPools::Of(kind).Store(ai);
}

}  // namespace brelm
