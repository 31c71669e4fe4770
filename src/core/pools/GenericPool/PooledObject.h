#pragma once
#include "core/pools/GenericPool/IObjectPool.h"

namespace brelm::GenericPool {

/// An object that gives itself back to the pool that made it: at `Dispose`, or when its user has dropped it.
class PooledObject : public Object, public IPoolable {
 public:
  void ResetState() override { OnResetState(); }
  virtual void Dispose() { HandleReAddingToPool(false); }
  /// An object that cannot go back any more releases what it holds.
  void HandleReAddingToPool(bool reRegisterForFinalization);
  /// False when an error came up; the error goes no further.
  bool ReleaseResources();

  /// Set by the pool that made the object.
  Delegate<void(const Ptr<PooledObject>&, bool)> ReturnToPool;
  /// Giving back has failed once; it is not tried again.
  bool Disposed = false;

 protected:
  virtual void OnResetState() {}
  virtual void OnReleaseResources() {}
};

/// Makes something poolable that knows nothing of pools.
template <class T>
class PooledObjectWrapper : public PooledObject {
 public:
  explicit PooledObjectWrapper(Ptr<T> resource) : InternalResource(std::move(resource)) {
    if (!InternalResource) throw InvalidArgument("resource cannot be null");
  }

  Delegate<void(const Ptr<T>&)> WrapperReleaseResourcesAction;
  Delegate<void(const Ptr<T>&)> WrapperResetStateAction;
  Ptr<T> InternalResource;

 protected:
  void OnResetState() override {
    if (WrapperResetStateAction) WrapperResetStateAction(InternalResource);
  }
  void OnReleaseResources() override {
    if (WrapperReleaseResourcesAction) WrapperReleaseResourcesAction(InternalResource);
  }
};

}  // namespace brelm::GenericPool
