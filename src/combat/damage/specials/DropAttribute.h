#pragma once
#include "ai/DropTriggerInterface.h"
#include "combat/damage/specials/BaseSpecialAttr.h"
#include "math/VInt.h"

namespace engine {
class ParticleSystem;
class SphereCollider;
}  // namespace engine

namespace brelm {

class SceneActor;

/// What a monster has left. One with items flies to the hero by itself, any other waits to be touched. It fades after a
/// while, and is gone after another.
class DropAttribute : public BaseSpecialAttr, public DropTriggerInterface {
 public:
  void OnInst() override;
  void Update(VInt deltaTime) override;
  void OnRelease() override;
  /// Those who touch it while it still lands must touch it anew.
  void OnTriggerEnter(const List<SceneActor*>& actors, bool isStay) override;

 protected:
  void AttrInit() override;

 private:
  struct Life {
    VInt m_initTime;
    bool m_hasBeCollect = false, isWeakened = false, isFxFlyTime = false;
    float fx_followhero_vec = 0;
    Ptr<SphereCollider> m_collider;
    List<Ptr<ParticleSystem>> effectList;
  };

  float Age() const;
  void Fly(float deltaTime);
  /// In place of all else of the model.
  void ShowFlyFx(bool show) const;
  void ShowWeakened(bool isWeakened) const;
  void Collect(SceneActor* collector);
  /// The model goes back to its pool as it came.
  void Restore();

  Life m_life;
};

}  // namespace brelm
