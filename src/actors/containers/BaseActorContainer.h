#pragma once
#include <algorithm>

#include "actors/BaseSceneActor.h"

namespace brelm {

/// One of the ways in which the registry files its actors. It begins with the registry, is cleared between scenes (if
/// the registry sees fit) and disposed at its release.
class BaseActorContainer : public Object {
 public:
  virtual void Init() {}
  virtual void Clear() {}
  virtual void Dispose() {}

  // Lists of actors are kept by descending serial id, so that every client of a lockstep battle has the same order.

  /// Behind all whose serial id is no smaller.
  template <class Actor>
  static int GetInsertIndexBySerialID(const List<Actor*>& list, const Actor* actor) {
    const auto place = std::ranges::upper_bound(list, actor->m_SerialID, std::greater(), &Actor::m_SerialID);
    return static_cast<int>(place - list.begin());
  }
  template <class Actor>
  static void InsertActorToList(List<Actor*>& list, Actor* actor) {
    list.insertAt(GetInsertIndexBySerialID(list, actor), actor);
  }
  /// -1 when the actor is not there.
  template <class Actor>
  static int GetIndexBySerialID(const List<Actor*>& list, const Actor* actor) {
    auto found = std::ranges::lower_bound(list, actor->m_SerialID, std::greater(), &Actor::m_SerialID);
    while (found != list.end() && *found != actor) ++found;
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
  }
  /// An actor that is not there is logged.
  template <class Actor>
  static void RemoveActorFromList(List<Actor*>& list, const Actor* actor) {
    const int index = GetIndexBySerialID(list, actor);
    if (index >= 0) return list.removeAt(index);
    Log::error(concat("==========>>>>>>>>>     Argument is out of range.  index = ", index,
                      "    count = ", list.count(), "    ", actor->GameObjectName()));
  }
};

}  // namespace brelm
