#pragma once
#include "Ground.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/records/DamageKinds.h"
#include "core/pools/ObjectPool.h"
#include "core/systems/TSingleton.h"

namespace brelm {

class BaseHitEffect;

/// A pool of hit effects for each class, filled when a map is preloaded.
class HitEffectFactory : public TSingleton<HitEffectFactory> {
 public:
  /// The main city gets no pools: nobody reacts to blows there.
  void InitHitEffectPool();
  /// None for a type without a pool.
  Ptr<BaseHitEffect> Fetch(HitType type);
  void Store(const Ptr<BaseHitEffect>& effect);

 private:
  ObjectPool<BaseHitEffect>* PoolOf(HitType type);

  List<ObjectPool<BaseHitEffect>> m_pools;
  OrderedMap<HitType, int> m_hitEffectPoolRefDic;
};

}  // namespace brelm
