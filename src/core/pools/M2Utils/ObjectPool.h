#pragma once
#include "core/pools/GenericPool/ObjectPool.h"

namespace brelm::M2Utils::Pool {

using GenericPool::IObjectPool;
using GenericPool::IPoolable;
using GenericPool::Logger;

/// The pool of GenericPool with an exact limit and an event for everything that comes back.
template <class T>
class ObjectPool : public GenericPool::ObjectPool<T> {
  using Base = GenericPool::ObjectPool<T>;

 public:
  ObjectPool() = default;
  ObjectPool(typename Base::Factory crtFunc, int maxCapacity) : Base(std::move(crtFunc)) {
    this->MaxObjectsToRetain = maxCapacity;
  }

  Delegate<void(const Ptr<T>&)> onTryReturnObjectToPool;

 protected:
  bool ReturnObjectToPool(const Ptr<T>& o) override {
    if (o && onTryReturnObjectToPool) onTryReturnObjectToPool(o);
    return Base::ReturnObjectToPool(o);
  }
  bool IsFull() const override { return this->Count() >= this->MaxObjectsToRetain; }
};

}  // namespace brelm::M2Utils::Pool
