#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace brelm {

class ShaderControllerDLL;

/// On the root of a model: its main renderer and the controllers of its lights. Templates may bring it filled; one that
/// is added later needs `RefreshCachedTrans`.
class RendererCacher : public Component {
 public:
  const Ptr<Transform>& m_rootTrans() const { return transform(); }

  /// Finds all in the model anew.
  virtual void RefreshCachedTrans() {}
  virtual void InitCachedTrans() {}
  void onWake() override { InitCachedTrans(); }

  Ptr<Renderer> RendererComponent;
  Ptr<ShaderControllerDLL> m_actorShaderCtrl, m_mountShaderCtrl, m_leftWeaponShaderCtrl, m_rightWeaponShaderCtrl;
};

/// That of a weapon.
class WeaponTransformCacher : public RendererCacher {
 public:
  void RefreshCachedTrans() override;
};

}  // namespace brelm
