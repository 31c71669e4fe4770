/*
 * Makes the effect components known to the engine under their names, with the fields, properties
 * and methods that can be reached by name. registerEffects runs one function for each group of
 * classes. A field is bound straight to its member, so writing it runs no code of the class; a
 * property goes through a getter and, where given, a setter. Besides the registrations, the
 * particle group hooks its clock into the frame loop.
 */
#include "engine/effects/Effects.h"

#include "engine/effects/Cloth.h"
#include "engine/effects/DayNightCycle.h"
#include "engine/effects/LensFlareBatch.h"
#include "engine/effects/MeshShadowReceiver.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/PlaneShadowReceiver.h"
#include "engine/effects/Projector.h"
#include "engine/effects/RichTextMesh.h"
#include "engine/effects/SpringManager.h"
#include "engine/effects/TrailRenderer.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/Font.h"

namespace engine {
namespace {

// The ParticleRenderer is needed because the system switches its isEmpty flag, looking for it on
// its own object. The state and the time have getters alone: they change through play, pause, stop
// and simulate, which keep the renderer in step.
void registerParticles() {
  registerComponent<ParticleSystem>("ParticleSystem")
      .needs<ParticleRenderer>()
      .field("duration", &ParticleSystem::duration)
      .field("loop", &ParticleSystem::loop)
      .field("speed", &ParticleSystem::speed)
      .field("usesUnscaledTime", &ParticleSystem::usesUnscaledTime)
      .field("playsOnEnable", &ParticleSystem::playsOnEnable)
      .field("emits", &ParticleSystem::emits)
      .field("emissionRate", &ParticleSystem::emissionRate)
      .field("lifetime", &ParticleSystem::lifetime)
      .field("startSize", &ParticleSystem::startSize)
      .field("hasRandomSeed", &ParticleSystem::hasRandomSeed)
      .field("isLocal", &ParticleSystem::isLocal)
      .property("isPlaying", &ParticleSystem::isPlaying)
      .property("isPaused", &ParticleSystem::isPaused)
      .property("isAlive", &ParticleSystem::isAlive)
      .property("time", &ParticleSystem::time)
      .method("play", &ParticleSystem::play, true)
      .method("pause", &ParticleSystem::pause, true)
      .method("stop", &ParticleSystem::stop, true)
      .method("clear", &ParticleSystem::clear, true)
      .method("simulate", &ParticleSystem::simulate, true, true);
  // Drives the clocks of the enabled systems. Without it a system that does not loop would never
  // reach its end, and the last particles of a stopped one would never run out.
  FrameLoop::add(FrameStep::Animation, &ParticleSystem::advanceAll);
}

// The second type argument names the base class. Renderer is registered elsewhere and has to be
// there already.
void registerTrails() {
  registerComponent<TrailRenderer, Renderer>("TrailRenderer")
      .field("duration", &TrailRenderer::duration)
      .method("clear", &TrailRenderer::clear);
  // Both active and paused are plain fields, so setting them does not go through activate or
  // deactivate.
  registerComponent<WeaponTrail, Renderer>("WeaponTrail")
      .field("active", &WeaponTrail::active)
      .field("paused", &WeaponTrail::paused)
      .method("activate", &WeaponTrail::activate)
      .method("deactivate", &WeaponTrail::deactivate)
      .method("clear", &WeaponTrail::clear);
}

// ShadowReceiver stands before the plane and mesh receivers, which name it as their base and so
// share its projector and isManual. A new kind of receiver belongs after it too.
void registerShadows() {
  registerComponent<Projector>("Projector")
      .field("near", &Projector::near)
      .field("far", &Projector::far)
      .field("fieldOfView", &Projector::fieldOfView)
      .field("aspect", &Projector::aspect)
      .field("orthographic", &Projector::orthographic)
      .field("orthographicSize", &Projector::orthographicSize)
      .field("material", &Projector::material)
      .field("ignoredLayers", &Projector::ignoredLayers);
  registerComponent<ShadowReceiver, Renderer>("ShadowReceiver")
      .field("projector", &ShadowReceiver::projector)
      .field("isManual", &ShadowReceiver::isManual);
  // The plane is taken from the target's position and up direction; while no target is set,
  // updateShadow leaves the mesh as it is.
  registerComponent<PlaneShadowReceiver, ShadowReceiver>("PlaneShadowReceiver")
      .field("target", &PlaneShadowReceiver::target);
  // With predicts off, the mesh is updated whenever a camera is about to draw it.
  registerComponent<MeshShadowReceiver, ShadowReceiver>("MeshShadowReceiver")
      .field("surface", &MeshShadowReceiver::surface)
      .field("predicts", &MeshShadowReceiver::predicts);
}

void registerSprings() {
  registerComponent<SpringManager>("SpringManager")
      .field("type", &SpringManager::type)
      .field("stiffness", &SpringManager::stiffness)
      .field("inSight", &SpringManager::inSight)
      .field("forceStop", &SpringManager::forceStop);
  // Has no members of its own to list, but its name must still be known.
  registerComponent<Cloth>("Cloth");
}

void registerSky() {
  registerComponent<LensFlare>("LensFlare")
      .field("limitsDistance", &LensFlare::limitsDistance)
      .field("maxDistance", &LensFlare::maxDistance);
  // The list of flares is rebuilt when the batch is enabled and on refresh, so whoever adds flares
  // later needs this method.
  registerComponent<LensFlareBatch, Renderer>("LensFlareBatch").method("refresh", &LensFlareBatch::refresh);
  // The time of day is a property because the setter wraps it into one day: 90000 is kept as 3600.
  // A plain field would let such numbers in. The rain's intensity is not offered here, as it
  // follows from rains frame by frame.
  registerComponent<DayNightCycle>("DayNightCycle")
      .property("timeOfDay", &DayNightCycle::timeOfDay, &DayNightCycle::setTimeOfDay)
      .field("speed", &DayNightCycle::speed)
      .field("nightMultiplier", &DayNightCycle::nightMultiplier)
      .field("rains", &DayNightCycle::rains)
      .field("hasLightning", &DayNightCycle::hasLightning)
      .field("cameras", &DayNightCycle::cameras);
}

// The text goes through setText, whereas the other members are written directly.
void registerText() {
  registerComponent<RichTextMesh, Renderer>("RichTextMesh")
      .field("font", &RichTextMesh::font)
      .field("textMaterial", &RichTextMesh::textMaterial)
      .field("filter", &RichTextMesh::filter)
      .field("color", &RichTextMesh::color)
      .field("size", &RichTextMesh::size)
      .field("queue", &RichTextMesh::queue)
      .field("usesResultCache", &RichTextMesh::usesResultCache)
      .property("text", &RichTextMesh::text, &RichTextMesh::setText);
}

}  // namespace

// No group names a base class from another group, so their order is free in that respect. Within a
// group a base precedes the classes built on it.
void registerEffects() {
  registerParticles();
  registerTrails();
  registerShadows();
  registerSprings();
  registerSky();
  registerText();
}

}  // namespace engine
