#pragma once
#include "core/pools/GenericPool/ObjectPool.h"
#include "core/pools/GenericPool/PooledObject.h"

namespace brelm::GenericPool {

/// A pool for objects that give themselves back. It remembers what it made: before it makes another object it takes
/// back those that nobody holds any more.
template <class T, class Base = ObjectPool<T>>
class AutoReturnObjectPool : public Base {
 public:
  using Base::Base;
  ~AutoReturnObjectPool() override { m_home->pool = nullptr; }

  Ptr<T> Get() override {
    if (this->PooledObjects().empty()) TakeBackAbandoned();
    return Base::Get();
  }

  void ReturnObjectToPoolWithRegisterFlag(const Ptr<PooledObject>& objectToReturnToPool,
                                          bool reRegisterForFinalization) {
    const Ptr<T> object = as<T>(objectToReturnToPool);
    const bool isBack = this->ReturnObjectToPool(object);
    // An abandoned object that could not be cleared gets no second chance.
    if (reRegisterForFinalization && !isBack) m_made.remove(object);
  }

 protected:
  Ptr<T> CreateObject() override {
    const Ptr<T> object = Base::CreateObject();
    object->ReturnToPool = [home = m_home](const Ptr<PooledObject>& o, bool again) {
      if (!home->pool) throw InvalidOperation("The pool of this object is gone");
      home->pool->ReturnObjectToPoolWithRegisterFlag(o, again);
    };
    m_made.add(object);
    return object;
  }

 private:
  /// Objects may outlive their pool.
  struct Home : Object {
    explicit Home(AutoReturnObjectPool* owner) : pool(owner) {}
    AutoReturnObjectPool* pool;
  };

  void TakeBackAbandoned() {
    for (const Ptr<T>& object : m_made) {
      if (object.raw()->referenceCount() == 1) object->HandleReAddingToPool(true);
      if (object.raw()->Disposed) m_made.remove(object);
    }
  }

  const Ptr<Home> m_home = make<Home>(this);
  OrderedSet<Ptr<T>> m_made;
};

}  // namespace brelm::GenericPool
