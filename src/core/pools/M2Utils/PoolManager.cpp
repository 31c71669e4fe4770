/*
 * Runs a second registry whose pools keep to the exact limit: at 100 they hold 100 idle objects,
 * where the GenericPool kind holds 101.
 */
#include "core/pools/M2Utils/PoolManager.h"

#include "core/pools/M2Utils/ObjectPool.h"

namespace brelm::M2Utils::Pool {

PoolManager& PoolManager::Instance() { return processState<PoolManager>(); }

Ptr<GenericPool::IObjectPool> PoolManager::CreateCommonPool(const GenericPool::PooledType& t) {
  Logger::Debug(concat("type:", readableName(t.type.name()),
                       t.isPoolable ? " implements `IPoolable` interface, create a ResetablePool"
                                    : " not implements `IPoolable` interface, create a normal Pool"));
  // One class serves both cases; `isPoolable` decides on return whether `ResetState` is called.
  return make<GenericPool::CommonPool<ObjectPool<Object>>>(t);
}

}  // namespace brelm::M2Utils::Pool
