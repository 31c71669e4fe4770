/*
 * Resizes the particles of the systems found at start, and empties the listed trails each time the
 * object is enabled.
 */
#include "view/effects/small/EffectParts.h"

#include "engine/effects/ParticleSystem.h"
#include "engine/effects/TrailRenderer.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

BrelmParticleScaler::ParticleDescriber::ParticleDescriber(const Ptr<ParticleSystem>& system)
    : particle(system), startSize(system->startSize) {}

void BrelmParticleScaler::onStart() {
  for (const Ptr<ParticleSystem>& system : object()->componentsInChildren<ParticleSystem>(true))
    describers.emplace_back(system);
}

void BrelmParticleScaler::ScaleParticles(float scale) {
  // Scales from the recorded size, so calls do not add up: a size of 3 scaled by 2 twice is 6, not
  // 12.
  for (const ParticleDescriber& one : describers) {
    if (one.particle) one.particle->startSize = one.startSize * scale;
  }
}

void ClearTrailRenderOnEnable::onEnable() {
  for (const Ptr<TrailRenderer>& trail : allTrail) {
    if (trail) trail->clear();
  }
}

}  // namespace brelm
