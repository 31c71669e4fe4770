#pragma once
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"

namespace brelm {

/// Stands on what shows one thing after the other, as an item of a list does.
class TurnMark : public Component {
 public:
  /// What is still on its way to the thing that the item has shown is not for the next. Its owner says so before it
  /// asks for the first thing, too.
  static void Next(const Ptr<SceneObject>& item) { BrelmTools::GetOrAddComponent<TurnMark>(item)->endLife(); }
};

/// Where something goes that takes its time to come. None when it comes too late: the node has been destroyed or lent
/// to somebody else, or the item in which it lies shows another entry.
class LatePlace {
 public:
  LatePlace() = default;
  LatePlace(const Ptr<Transform>& node)
      : m_node(node), m_turn(node ? node->object()->componentInParents<TurnMark>(/*inactiveToo=*/true) : nullptr) {}

  Ptr<Transform> get() const { return m_turn.identity() && !m_turn ? nullptr : m_node.lock(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  LifePtr<Transform> m_node;
  LifePtr<TurnMark> m_turn;
};

}  // namespace brelm
