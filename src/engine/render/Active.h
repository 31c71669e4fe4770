#pragma once
#include <algorithm>

#include "engine/base/Containers.h"
#include "engine/base/ProcessState.h"

namespace engine {

/// Components of one kind that are enabled on active objects, in the order in which they were switched on. Their
/// `onEnable` and `onDisable` keep it. Inner part of this folder.
template <class T>
class Active {
 public:
  static const List<Ptr<T>>& all() { return processState<Active>().list_; }
  static void add(T* component) { processState<Active>().list_.push_back(component); }
  static void remove(T* component) {
    auto& list = processState<Active>().list_;
    const auto place = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.raw() == component; });
    if (place != list.end()) list.erase(place);
  }

 private:
  List<Ptr<T>> list_;
};

}  // namespace engine
