#pragma once
#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"

namespace engine {

/// Components of one kind that are enabled on active objects, in the order in which they were switched on. Their
/// `onEnable` and `onDisable` keep it. For the sources of the layer that step through them; others ask the class.
template <class T>
class Active {
 public:
  static const OrderedSet<Ptr<T>>& all() { return processState<Active>().components_; }
  /// Without those that are about to go.
  static List<Ptr<T>> list() {
    List<Ptr<T>> list;
    for (const Ptr<T>& component : all()) {
      if (component) list.push_back(component);
    }
    return list;
  }
  static void add(T* component) { processState<Active>().components_.add(component); }
  static void remove(T* component) { processState<Active>().components_.remove(component); }

 private:
  OrderedSet<Ptr<T>> components_;
};

}  // namespace engine
