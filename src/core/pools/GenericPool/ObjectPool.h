#pragma once
#include <deque>

#include "core/pools/GenericPool/IObjectPool.h"
#include "core/pools/GenericPool/Logger.h"

namespace brelm::GenericPool {

/// Idle objects of one type, handed out in the order in which they came back; a new one when none is idle.
///
/// Each object must be given back once only: a pool does not notice a second time and would hand it out twice.
template <class T>
class ObjectPool : public IObjectPool {
 public:
  using Factory = Delegate<Ptr<T>()>;

  ObjectPool() = default;
  explicit ObjectPool(Factory crtFunc) : CreateObjectFunc(std::move(crtFunc)) {}

  virtual Ptr<T> Get() {
    if (objectQueue.empty()) return CreateObject();
    Ptr<T> object = std::move(objectQueue.front());
    objectQueue.pop_front();
    return object;
  }
  bool Return(const Ptr<T>& o) { return ReturnObjectToPool(o); }

  Ptr<Object> GetObject() override { return Get(); }
  bool ReturnObject(const Ptr<Object>& o) override { return Return(as<T>(o)); }
  void Shutdown() override { objectQueue.clear(); }
  void PreWarm(int warmCount) override {
    for (int i = 0; i < warmCount; ++i) Return(CreateObject());
  }
  int Count() const override { return static_cast<int>(objectQueue.size()); }
  const std::deque<Ptr<T>>& PooledObjects() const { return objectQueue; }

  /// Bounds the idle objects, see IsFull.
  int MaxObjectsToRetain = 100;
  /// None: objects are made by their default constructor.
  Factory CreateObjectFunc;

 protected:
  virtual Ptr<T> CreateObject() {
    if (CreateObjectFunc) return CreateObjectFunc();
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      return make<T>();
    } else {
      throw InvalidOperation("A pool of " + readableName(typeid(T).name()) + " needs a factory");
    }
  }
  virtual bool ReturnObjectToPool(const Ptr<T>& o) {
    if (!o) return false;
    o->endLife();
    if (IsFull()) {
      DestroyObject(o);
      return true;
    }
    try {
      ResetObjectState(o);
    } catch (...) {
      Logger::Error(currentError().message);
      DestroyObject(o);
      return false;
    }
    objectQueue.push_back(o);
    return true;
  }
  /// One object more than the limit stays: the users of this pool have sized it so.
  virtual bool IsFull() const { return Count() > MaxObjectsToRetain; }
  virtual void DestroyObject(const Ptr<T>&) {}
  virtual void ResetObjectState(const Ptr<T>&) {}

 private:
  std::deque<Ptr<T>> objectQueue;
};

/// A pool whose objects clear themselves when they come back.
template <class T, class Base = ObjectPool<T>>
class ResettableObjectPool : public Base {
 public:
  using Base::Base;

 protected:
  void ResetObjectState(const Ptr<T>& o) override { o->ResetState(); }
};

}  // namespace brelm::GenericPool
