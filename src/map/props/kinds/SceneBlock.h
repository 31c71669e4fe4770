#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// On an object that comes and goes: the map's blocked cells follow its colliders.
class SceneBlock : public Component {
 public:
  void RefreshColliderArea();

  void onWake() override;
  void onEnable() override { RefreshColliderArea(); }
  void onDisable() override { RefreshColliderArea(); }

 private:
  List<Ptr<Collider>> m_allColliders;
  /// As they were at the beginning.
  List<bool> m_collidersEnable;
};

}  // namespace brelm
