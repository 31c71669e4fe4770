#pragma once
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItem.h"
#include "combat/summons/bullets/FlyBulletAIFactory.h"

namespace brelm {

class FlyBulletAI;

/// Something shot. Its row says how it flies, and so which AI it borrows for this life; it reacts to the first enemy
/// that it touches and to the first ground or wall, and to no other.
class FlyBullet : public SummonItem {
 public:
  /// Whether the tables describe such a bullet; if not, the log says what is missing.
  static bool CanBeMade(const SummonConfig& config);

  SummonAIType m_type() const override { return SummonAIType::FlyBullet; }
  void Init(const SummonConfig& config) override;
  void OnCollideActor(SceneActor* actor, bool isStay) override;
  void OnCollideBuildingOrGround();
  /// None once it has ended.
  FlyBulletAI* BulletAI() const;

 protected:
  Ptr<SummonAI> CreateAI() override { return FlyBulletAIFactory::CreateFlyBulletAI(m_bulletKind); }
  void StoreSummonAI() override;
  void LifeEnd() override;

 private:
  bool m_isAttack = false, m_hasColliderGround = false;
  BulletKind m_bulletKind = BulletKind::NoTarget;
};

/// Has the shape that was exported for the bullet's id, whatever its model. Without one the bullet touches nobody.
class FlyBulletCollider : public SummonCollider {
 protected:
  void InitColliider() override;
};

}  // namespace brelm
