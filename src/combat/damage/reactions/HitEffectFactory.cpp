#include "combat/damage/reactions/HitEffectFactory.h"

#include <initializer_list>

#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/GroundHitEffects.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/reactions/HitFollowTransform.h"
#include "combat/damage/reactions/HitFxAdsorption.h"
#include "combat/damage/records/DamageKinds.h"
#include "core/pools/ObjectPool.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/MapKind.h"

namespace brelm {
namespace {

struct HitEffectClass {
  std::initializer_list<HitType> types;
  Ptr<BaseHitEffect> (*create)();
  int capacity, limit = 2048;
};

template <class T>
Ptr<BaseHitEffect> CreateHitEffectFactory() {
  return make<T>();
}

}  // namespace

void HitEffectFactory::InitHitEffectPool() {
  using enum HitType;
  m_pools.clear();
  m_hitEffectPoolRefDic.clear();
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;

  const auto add = [this](const HitEffectClass& one) {
    for (const HitType type : one.types) m_hitEffectPoolRefDic[type] = m_pools.count();
    m_pools.emplace_back(one.capacity, one.limit, one.create);
  };
  add({{HT_ShowAttackedAnim}, CreateHitEffectFactory<HitEffect>, 4});
  add({{HT_BeatDown}, CreateHitEffectFactory<HitBeatDown>, 4});
  add({{HT_BeatBack, HT_CircleBeatBack}, CreateHitEffectFactory<HitBeatBack>, 32});
  add({{HT_BeatFloating, HT_CircleBeatFloating, HT_FloatingZhong, HT_CircleBeatFloatingZhong, HT_Adsorption},
       CreateHitEffectFactory<HitFloating>,
       64});
  add({{HT_Rotate}, CreateHitEffectFactory<HitRotating>, 32});
  add({{HT_AdsorptionGround}, CreateHitEffectFactory<HitAdsorptionGround>, 4});
  add({{SP_PeerlessPreControll}, CreateHitEffectFactory<PeerlessPreControll>, 4, 32});
  add({{SP_Catch}, CreateHitEffectFactory<HitFollowTransform>, 2, 10});
  add({{HT_FXAdsorption}, CreateHitEffectFactory<HitFxAdsorption>, 4});
  add({{HT_LargeBeatBack}, CreateHitEffectFactory<HitLargeBeatBack>, 4, 32});
}

Ptr<BaseHitEffect> HitEffectFactory::Fetch(HitType type) {
  ObjectPool<BaseHitEffect>* pool = PoolOf(type);
  return pool ? pool->Fetch() : nullptr;
}

void HitEffectFactory::Store(const Ptr<BaseHitEffect>& effect) {
  // Also without a pool: it may have something to give back to its victim.
  effect->BaseReset();
  if (ObjectPool<BaseHitEffect>* pool = PoolOf(effect->m_hitType)) pool->Store(effect);
}

ObjectPool<BaseHitEffect>* HitEffectFactory::PoolOf(HitType type) {
  const int index = m_hitEffectPoolRefDic.valueOr(type, -1);
  return index < 0 ? nullptr : &m_pools[index];
}

}  // namespace brelm
