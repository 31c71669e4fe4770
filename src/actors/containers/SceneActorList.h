#pragma once
#include <unordered_set>

#include "Ground.h"

namespace brelm {

/// A list of actors that has each once and knows at a glance who is in it. `KeyOf` tells when two are the same.
template <class T, class KeyOf>
class UniqueActorList {
 public:
  /// Each of the three tells whether the list has changed.
  bool Add(T* actor) { return Insert(Count(), actor); }
  bool Insert(int index, T* actor) {
    if (Contains(actor)) return false;
    m_actorList.insertAt(index, actor);
    m_hashSet.insert(KeyOf()(actor));
    return true;
  }
  bool Remove(T* actor) {
    if (m_hashSet.erase(KeyOf()(actor)) == 0) return false;
    m_actorList.removeIf([&](T* one) { return KeyOf()(one) == KeyOf()(actor); });
    return true;
  }
  T* RemoveAt(int index) {
    T* actor = m_actorList[index];
    m_actorList.removeAt(index);
    m_hashSet.erase(KeyOf()(actor));
    return actor;
  }
  void Clear() {
    m_actorList.clear();
    m_hashSet.clear();
  }
  template <class Less>
  void Sort(Less less) {
    m_actorList.sort(less);
  }

  bool Contains(const T* actor) const { return m_hashSet.contains(KeyOf()(actor)); }
  int Count() const { return m_actorList.count(); }
  const List<T*>& GetActorList() const { return m_actorList; }
  const std::unordered_set<int64_t>& GetHashSet() const { return m_hashSet; }

 private:
  List<T*> m_actorList;
  std::unordered_set<int64_t> m_hashSet;
};

struct BySerialID {
  int64_t operator()(const auto* actor) const { return actor->m_SerialID; }
};
struct ByIdentity {
  int64_t operator()(const void* actor) const { return reinterpret_cast<intptr_t>(actor); }
};

/// Whoever keeps one takes an actor out of it when that is destroyed.
template <class T>
using SceneActorList = UniqueActorList<T, BySerialID>;
template <class T>
using SceneActorListWithHashActor = UniqueActorList<T, ByIdentity>;

}  // namespace brelm
