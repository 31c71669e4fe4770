#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Collider;
}  // namespace engine

namespace brelm {

/// On the collider of an attack: notes when it touches the ground, and has the actors that leave it report their other
/// contacts afresh.
class AttackCollision : public Component {
 public:
  /// The only type that cares for the ground.
  static constexpr int kDisappearOnGround = 2;

  void Init(int disappearType);

  void onStart() override { m_isColliderGround = false; }
  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerStay(const Ptr<Collider>& other) override { onTriggerEnter(other); }
  void onTriggerExit(const Ptr<Collider>& other) override;

  int m_disappearType = -1;
  bool m_isColliderGround = false;
};

}  // namespace brelm
