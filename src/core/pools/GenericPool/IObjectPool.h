#pragma once
#include "Ground.h"

namespace brelm::GenericPool {

/// An object that clears itself for its next use.
class IPoolable {
 public:
  virtual ~IPoolable() = default;
  virtual void ResetState() = 0;
};

/// A pool whose users do not know the type of its objects.
class IObjectPool : public Object {
 public:
  virtual Ptr<Object> GetObject() = 0;
  /// False when the object is none, is not of the pool's type or cannot be cleared.
  virtual bool ReturnObject(const Ptr<Object>& o) = 0;
  /// Forgets the idle objects.
  virtual void Shutdown() = 0;
  /// Makes that many idle objects in advance.
  virtual void PreWarm(int warmCount) = 0;
  /// Number of idle objects.
  virtual int Count() const = 0;
};

}  // namespace brelm::GenericPool
