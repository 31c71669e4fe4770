#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt.h"

namespace brelm {

/// The single shields behind an actor's shield value: which of them a blow uses up, the oldest first, and what each one
/// takes away with it when it ends.
class ActorShieldComponent : public SceneActorComponent {
 public:
  void HandleAddShield(int shieldID, VInt value, VInt superArmorAdd);
  /// The actor's shields have absorbed so much. Each one that breaks says so.
  static void Absorb(SceneActor& actor, int absorbed);
  /// Nothing for one that has broken.
  void ShieldEnd(int shieldID);

  void Initialize() override;
  void UnInitialize() override;

 private:
  struct ShieldInfo {
    int m_shieldID;
    VInt m_value, m_superArmorAdd;
  };

  void HandleDamageValue(int absorbed);
  void ChangeShieldValue(VInt delta);
  void ChangeSuperArmorAdd(VInt delta);

  /// The oldest first.
  List<ShieldInfo> m_shieldInfoList;
};

}  // namespace brelm
