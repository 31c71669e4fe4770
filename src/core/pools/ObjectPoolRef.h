#pragma once
#include "core/pools/ObjectsPool.h"

namespace brelm {

/// Holds at most one record of a pool.
template <class T>
class ObjectPoolRef {
 public:
  ObjectPoolRef() = default;
  /// The pool must outlive the handle.
  explicit ObjectPoolRef(ObjectsPool<T>* objPool) : pool(objPool) {
    if (!pool) throw InvalidArgument("pool is null when calling the constructor in ObjectPoolRef!");
  }

  Ptr<T> Value() const { return instance ? instance->Value() : nullptr; }
  bool IsInvalid() const { return !Value(); }

  /// The object held already, or a fresh one; none without a pool.
  Ptr<T> FetchFromPool() {
    if (!instance && pool) instance = pool->Fetch();
    return Value();
  }
  void ReturnToPool() {
    if (instance && instance->IsFromPool) pool->Return(instance);
    instance = nullptr;
  }

 private:
  ObjectsPool<T>* pool = nullptr;
  Ptr<typename ObjectsPool<T>::ObjectPoolInstance> instance;
};

}  // namespace brelm
