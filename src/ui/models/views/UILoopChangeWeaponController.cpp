/*
 * Switches a hero between two weapons in a ten second cycle read from the actors' clock. Each new
 * second may trigger one phase, and a phase is entered only from the one before it, so a skipped
 * second delays the change until the cycle comes round again.
 */
#include "ui/models/views/UILoopChangeWeaponController.h"

#include "core/time/ActorClock.h"
#include "engine/scene/SceneObject.h"
#include "ui/models/views/Brelm3DHeroRenderer.h"

namespace brelm {

void UILoopChangeWeaponController::InitSuperWeaponData(const Ptr<Brelm3DHeroRenderer>& renderer, int superWeaponID) {
  const bool isArmed = renderer && superWeaponID > 0;
  m_rander = isArmed ? renderer : nullptr;
  m_superWeaponID = isArmed ? superWeaponID : 0;
  m_changeState = Phase::None;
  m_passTime = 0;
  if (!isArmed) destroy(this);
}

void UILoopChangeWeaponController::onFrame() {
  constexpr int kCycle = 10, kLag = 3;
  if (m_superWeaponID < 1) return;
  // With the lag of 3, clock second 14 gives 11 and starts the fade-out, 15 gives 12 and brings
  // the super weapon, 19 and 20 lead back.
  const int second = ActorClock::Now().scalari() - kLag;
  if (second <= m_passTime) return;
  if (!m_rander) return destroy(this);
  // Leaves m_passTime alone, so the current second is still examined once the view is active
  // again.
  if (!m_rander->isActive()) return;
  m_passTime = second;
  switch (second % kCycle) {
    case 1:
      return ChangeToNomalFadeState();
    case 2:
      return ChangeToSuperWeaponState();
    case 6:
      return ChangeToSuperFadeState();
    case 7:
      return ChangeToNomalWeaponState();
  }
}

void UILoopChangeWeaponController::ChangeToNomalFadeState() {
  if (m_changeState == Phase::None || m_changeState == Phase::NormalWeapon) Enter(Phase::NormalFade);
}

void UILoopChangeWeaponController::ChangeToSuperWeaponState() {
  if (m_changeState == Phase::NormalFade) Enter(Phase::SuperWeapon);
}

void UILoopChangeWeaponController::ChangeToSuperFadeState() {
  if (m_changeState == Phase::SuperWeapon) Enter(Phase::SuperFade);
}

void UILoopChangeWeaponController::ChangeToNomalWeaponState() {
  if (m_changeState == Phase::SuperFade) Enter(Phase::NormalWeapon);
}

void UILoopChangeWeaponController::Enter(Phase phase) {
  constexpr float kFadeOut = 1.8f, kFadeIn = 1;
  const bool showsWeapon = phase == Phase::SuperWeapon || phase == Phase::NormalWeapon;
  // The fade-out is set to 1.8 seconds, but the next phase normally follows after one, so it must
  // be ended before the swap.
  m_rander->StopWeaponFade();
  if (showsWeapon) m_rander->ChangeSuperWeapon(phase == Phase::SuperWeapon);
  m_rander->StartWeaponFade(showsWeapon, showsWeapon ? kFadeIn : kFadeOut);
  m_changeState = phase;
}

}  // namespace brelm
