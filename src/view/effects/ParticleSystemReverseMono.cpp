#include "view/effects/ParticleSystemReverseMono.h"

#include <utility>

#include "engine/effects/ParticleSystem.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiSprite.h"

namespace brelm {
namespace {

constexpr float kReversePauseSeconds = 0.1f, kReverseEndMargin = 0.01f;

void stopAndClear(ParticleSystem& system, bool withChildren) {
  system.stop(withChildren);
  system.clear(withChildren);
}

}  // namespace

void ParticleSystemReverseMono::Init(const Ptr<SceneObject>& background, float startTime, float speedScale,
                                     const Delegate<void()>& loadingCallback, const Delegate<void()>& closeCallback) {
  if (background) m_sprite = background->component<UiSprite>();
  m_startTime = startTime;
  m_simulationSpeedScale = speedScale;
  m_loadingCallback = loadingCallback;
  m_closeCallback = closeCallback;
}

void ParticleSystemReverseMono::onEnable() {
  if (std::exchange(m_isGathered, true)) return;
  for (const auto& system : object()->componentsInChildren<ParticleSystem>())
    m_particleSystems.add({system, m_startTime});
  m_bReverse = true;
  if (!m_particleSystems.empty()) m_particleSystems[0].system->simulate(m_startTime, true, /*restart=*/false);
  if (m_sprite) m_sprite->setAlpha(0);
}

void ParticleSystemReverseMono::onFrame() {
  if (m_EReverseType == EReverseType::Pause) {
    m_duration += Clock::unscaledDelta();
    if (m_duration <= kReversePauseSeconds) return;
    m_EReverseType = EReverseType::Play;
    m_duration = 0;
    return;
  }
  m_particleSystems.removeIf([](const Simulation& simulation) { return !simulation.system; });
  if (!m_particleSystems.empty()) stopAndClear(*m_particleSystems[0].system, /*withChildren=*/true);
  bool goesOn = false;
  for (int i = m_particleSystems.count() - 1; i >= 0; --i) goesOn |= Step(m_particleSystems[i]);
  if (!goesOn) TurnOrClose();
}

bool ParticleSystemReverseMono::Step(Simulation& simulation) const {
  ParticleSystem& system = *simulation.system;
  const float frame = system.usesUnscaledTime ? Clock::unscaledDelta() : Clock::delta();
  simulation.time += frame * system.speed * m_simulationSpeedScale * (m_bReverse ? -1 : 1);
  if (m_bReverse ? simulation.time < kReverseEndMargin : simulation.time >= m_startTime - kReverseEndMargin) {
    stopAndClear(system, /*withChildren=*/false);
    return false;
  }
  if (m_sprite) m_sprite->setAlpha(1 - simulation.time / m_startTime);
  // Every frame is simulated from the beginning, and has to come out as the one before did.
  const bool hadRandomSeed = std::exchange(system.hasRandomSeed, false);
  system.play(/*withChildren=*/false);
  system.simulate(simulation.time, /*withChildren=*/false, /*restart=*/false);
  system.hasRandomSeed = hadRandomSeed;
  return true;
}

void ParticleSystemReverseMono::TurnOrClose() {
  if (std::exchange(m_bReverse, false)) {
    // Without particles there is nothing to wait for.
    m_EReverseType = m_particleSystems.empty() ? EReverseType::Play : EReverseType::Pause;
    if (m_loadingCallback) m_loadingCallback();
    if (m_EReverseType == EReverseType::Pause) return;
  }
  const Ptr<Transform> parent = transform() ? transform()->parent() : nullptr;
  const Ptr<SceneObject> holder = parent ? parent->object() : object();
  if (const auto close = std::exchange(m_closeCallback, nullptr)) close();
  destroy(holder);
}

}  // namespace brelm
