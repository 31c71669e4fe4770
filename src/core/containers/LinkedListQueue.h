#pragma once
#include <list>

#include "Ground.h"

namespace brelm {

/// A queue that takes items at both ends and gives up any of them.
template <class T>
class LinkedListQueue {
 public:
  using Node = typename std::list<T>::iterator;

  void Push(T item) { innerList.push_back(std::move(item)); }
  void Enqueue(T item) { Push(std::move(item)); }
  void PushToFirst(T item) { innerList.push_front(std::move(item)); }
  /// None when the queue is empty.
  T Dequeue() {
    if (innerList.empty()) return T();
    T item = std::move(innerList.front());
    innerList.pop_front();
    return item;
  }

  int Count() const { return static_cast<int>(innerList.size()); }
  void Clear() { innerList.clear(); }
  /// For walking the queue from its front up to `End`.
  Node GetFirstNode() { return innerList.begin(); }
  Node End() { return innerList.end(); }
  /// Removes the first item that is equal to the value; tells whether there was one.
  bool Remove(const T& value) {
    const auto found = std::find(innerList.begin(), innerList.end(), value);
    if (found == innerList.end()) return false;
    innerList.erase(found);
    return true;
  }

 private:
  std::list<T> innerList;
};

}  // namespace brelm
