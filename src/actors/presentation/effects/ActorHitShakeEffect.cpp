/*
 * Swings the root of an actor's model to and fro along the direction of a hit, in a sine wave
 * whose reach shrinks steadily with time. Init stores the model and the start time and registers
 * Step for the late update. Step then places the root each time it runs, until the duration is
 * over or the root is gone; it ends by setting the root to zero and calling Stop, which drops the
 * model and the registration.
 */
#include "actors/presentation/effects/ActorHitShakeEffect.h"

#include <numbers>
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/systems/SystemManager.h"
#include "core/time/ActorClock.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

// Thousandths of metres, of metres a second, and of seconds; half waves a second.
constexpr int kShakeDistanceID = 2008076, kShakeReductionID = 2008077, kShakeDurationID = 2008078,
              kShakeFrequencyID = 2008079;

}  // namespace

void ActorHitShakeEffect::Init(ActorMainModelComponent* model, const Vector3& direction) {
  m_mainModelComp = model;
  m_hitShakeDir = direction;
  m_hitShakeStartTime = ActorClock::Now();
  SystemManager::Instance()->RegisterLateUpdate(bind(this, &ActorHitShakeEffect::Step));
}

void ActorHitShakeEffect::Stop() {
  m_mainModelComp = nullptr;
  SystemManager::Instance()->UnRegisterLateUpdate(bind(this, &ActorHitShakeEffect::Step));
}

void ActorHitShakeEffect::Step() {
  const float time = (ActorClock::Now() - m_hitShakeStartTime).scalar();
  const auto root = m_mainModelComp->m_transCacher ? m_mainModelComp->m_transCacher->CachedRootNodeTrans() : nullptr;
  if (!root || time >= ConstantsData::GetThousandths(kShakeDurationID)) {
    m_mainModelComp->SetRootNodePosition(0, 0, 0);
    return Stop();
  }
  // With a distance of 0.1 m and a reduction of 0.2 m a second, the reach is 0.05 m after 0.25 s
  // and 0 from 0.5 s on. Without the lower bound it would turn negative and grow again.
  const float reach = std::max(
      0.f, ConstantsData::GetThousandths(kShakeDistanceID) - time * ConstantsData::GetThousandths(kShakeReductionID));
  // Starts at 0, so the model leaves its place smoothly. At 10 half waves a second, one full swing
  // to both sides takes 0.2 s.
  const float wave = std::sin(time * std::numbers::pi_v<float> * ConstantsData::GetValue(kShakeFrequencyID));
  const Vector3 place = root->localPosition() + root->toLocalDirection(m_hitShakeDir * (reach * wave));
  m_mainModelComp->SetRootNodePosition(place.x, place.y, place.z);
}

}  // namespace brelm
