/*
 * Sends an object back through its `ReturnToPool` delegate; if that throws, the object releases
 * its resources instead.
 */
#include "core/pools/GenericPool/PooledObject.h"

namespace brelm::GenericPool {

void PooledObject::HandleReAddingToPool(bool reRegisterForFinalization) {
  if (Disposed) return;
  try {
    ReturnToPool(this, reRegisterForFinalization);
  } catch (...) {
    // Set before the release, so that a nested attempt to give back stops at once.
    Disposed = true;
    ReleaseResources();
  }
}

bool PooledObject::ReleaseResources() {
  try {
    OnReleaseResources();
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace brelm::GenericPool
