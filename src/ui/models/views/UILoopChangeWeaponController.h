#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

class Brelm3DHeroRenderer;

/// Lets the hero of a view change between his weapon and his super weapon, every five seconds of the actors' clock.
class UILoopChangeWeaponController : public Component {
 public:
  /// Without a view or a super weapon the component destroys itself, as it does when the view goes.
  void InitSuperWeaponData(const Ptr<Brelm3DHeroRenderer>& renderer, int superWeaponID);

  // The four phases in their order; each does nothing out of its turn.
  void ChangeToNomalFadeState();
  void ChangeToSuperWeaponState();
  void ChangeToSuperFadeState();
  void ChangeToNomalWeaponState();

  void onFrame() override;

 private:
  enum class Phase { None, NormalFade, SuperWeapon, SuperFade, NormalWeapon };

  void Enter(Phase phase);

  Ptr<Brelm3DHeroRenderer> m_rander;
  Phase m_changeState = Phase::None;
  int m_superWeaponID = 0;
  /// The last second that was looked at.
  int m_passTime = 0;
};

}  // namespace brelm
