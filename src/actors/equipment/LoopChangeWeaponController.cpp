/*
 * Leads an actor's weapon through four steps: fade out, swap to the super weapon, fade out, swap
 * back. InitSuperWeaponData starts or stops the cycle, and onFrame checks a given second at most
 * once.
 */
#include "actors/equipment/LoopChangeWeaponController.h"

#include "actors/SceneActor.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "core/time/ActorClock.h"

namespace brelm {

void LoopChangeWeaponController::InitSuperWeaponData(SceneActor* actor, int superWeaponID) {
  m_actor = superWeaponID > 0 ? actor : nullptr;
  m_changeState = m_passTime = 0;
}

void LoopChangeWeaponController::onFrame() {
  struct Step {
    int second;
    /// None for a fade out.
    std::optional<bool> toSuperWeapon;
  };
  constexpr std::array<Step, 4> kSteps{{{1, {}}, {2, true}, {6, {}}, {7, false}}};
  constexpr int kCycle = 10, kLag = 3;
  constexpr float kFadeOut = 1.2f, kFadeIn = 1;

  if (!m_actor) return;
  // At clock second 14 this is 11, and 11 % 10 = 1 matches the first step.
  const int second = ActorClock::Now().scalari() - kLag;
  if (second <= m_passTime) return;
  m_passTime = second;
  const Step& step = kSteps[static_cast<size_t>(m_changeState)];
  // The state waits for its own second. If a long frame skips second 2, the swap comes at 12 and
  // the order is kept.
  if (second % kCycle != step.second) return;
  m_changeState = (m_changeState + 1) % static_cast<int>(kSteps.size());

  if (!step.toSuperWeapon) return m_actor->OnWeaponFadeEvent(false, kFadeOut);
  // The fade out is set to 1.2 while the swap follows a second later, so it is stopped before the
  // new fade begins.
  m_actor->OnStopActorWeaponFadeEvent();
  if (const auto& weapons = m_actor->weaponControllerComponent)
    weapons->GetCurrentWeaponGameInstance()->ChangeSuperWeapon(*step.toSuperWeapon);
  m_actor->OnWeaponFadeEvent(true, kFadeIn);
}

}  // namespace brelm
