#pragma once

#include "engine/scene/Component.h"
#include "view/materials/DissolveFront.h"

namespace engine {
class Renderer;
}

namespace brelm {

/// Dissolves one mesh from its bottom to its top, after which it is whole again. For the events of animations.
class MaterialEffectController : public Component {
 public:
  /// Nothing while a dissolve runs.
  void HeightDissolve(float dissTime, const Color& dissColor, float dissNoise, float dissWidth);

  void onFrame() override;
  void onDestroy() override { DissolingOff(); }

  bool isDissolving = false;

 private:
  bool LoadMeshInfo();
  void DissolingOff();

  Ptr<Renderer> m_Renderer;
  DissolveFront m_front;
};

}  // namespace brelm
