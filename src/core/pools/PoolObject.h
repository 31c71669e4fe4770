#pragma once
#include "core/pools/GenericPool/PoolManager.h"

namespace brelm {

/// A record that comes from the shared pool of its class and clears itself in `Release` before it goes back.
class PoolObject : public Object {
 public:
  template <class T>
  static Ptr<T> Create() {
    return GenericPool::PoolManager::Instance().GetObject<T>();
  }
  void ReturnObject() {
    const Ptr<PoolObject> self = this;
    Release();
    GenericPool::PoolManager::Instance().ReturnObject(self);
  }
  virtual void Release() {}
};

}  // namespace brelm
