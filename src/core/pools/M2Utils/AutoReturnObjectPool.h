#pragma once
#include "core/pools/GenericPool/AutoReturnObjectPool.h"
#include "core/pools/M2Utils/ObjectPool.h"

namespace brelm::M2Utils::Pool {

using GenericPool::PooledObject;
using GenericPool::PooledObjectWrapper;

template <class T>
using ResettableObjectPool = GenericPool::ResettableObjectPool<T, ObjectPool<T>>;

/// A pool whose objects give themselves back and are cleared on their way.
template <class T>
using AutoReturnObjectPool = GenericPool::AutoReturnObjectPool<T, ResettableObjectPool<T>>;

}  // namespace brelm::M2Utils::Pool
