#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class UiPanel;
}

namespace brelm {

/// Makes an area of a window, as large as its box collider, scroll one tall object: a label of rules, mostly.
class BrelmTextScroll : public Component {
 public:
  static Ptr<BrelmTextScroll> InitScrollViewContent(const Ptr<SceneObject>& area, const Ptr<Transform>& content);
  /// An error is logged, and leaves the area set up in part.
  void Init(const Ptr<Transform>& content);
  /// Back to the first line.
  void RefreshPos();

  /// Its own, once it is set up.
  Ptr<Transform> m_scrollviewRoot;

 private:
  void SetUp(const Ptr<Transform>& content);

  Ptr<UiPanel> m_panel;
  Vector3 m_startPos;
  float m_panelOff = 0;
};

}  // namespace brelm
