/*
 * Hands out the environment that a scene keeps as its part; `current` dereferences the active
 * scene, so there must be one.
 */
#include "engine/render/lights/Environment.h"

#include "engine/render/lights/Light.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Scene.h"

namespace engine {

Environment& Environment::current() { return of(*SceneSet::active()); }
Environment& Environment::of(Scene& scene) { return scene.part<Environment>(); }

}  // namespace engine
