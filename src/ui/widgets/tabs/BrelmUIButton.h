#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class BoxCollider;
}

namespace brelm {

/// Marks a button for the tools that make templates. In the running game it does nothing by itself.
class BrelmUIButton : public Component {
 public:
  /// It gives way under the finger.
  bool m_needScale = true;

  /// For those tools: gives the object an event trigger and a box collider that fits, and adds or removes what makes it
  /// give way.
  void Equip();
  /// As wide as the widest widget of the button and as high as the highest; unchanged without any.
  void CalcBoxSize(BoxCollider& box) const;
};

}  // namespace brelm
