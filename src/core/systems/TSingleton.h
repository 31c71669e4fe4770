#pragma once
#include "core/systems/ICoreSystem.h"

namespace brelm {

namespace detail {
void addToManager(const Ptr<ISingleton>& singleton);
void removeFromManager(const ISingleton* singleton);
}  // namespace detail

/// Base of services that only want to be there once: created by the first read of `Instance`, disposed at a restart,
/// created anew afterwards. Main thread only.
template <class T>
class TSingleton : public ISingleton {
 public:
  static const Ptr<T>& Instance() {
    Ptr<T>& instance = slot();
    if (!instance.identity()) {
      instance = make<T>();
      detail::addToManager(instance);
    }
    return instance;
  }
  /// The singleton if it is there. Whoever cleans up asks this way, so that nothing comes back to life.
  static const Ptr<T>& InstanceIfExists() { return slot(); }

  /// An override ends with this one.
  void Dispose() override {
    const Ptr<T> instance = slot();
    if (instance.identity()) detail::removeFromManager(instance.raw());
    slot() = nullptr;
  }

 private:
  struct Slot {
    Ptr<T> instance;
  };
  static Ptr<T>& slot() { return processState<Slot>().instance; }
};

}  // namespace brelm
