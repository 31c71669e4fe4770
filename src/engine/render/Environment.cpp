/*
 * Looks up the Environment held as a part of a scene; current() dereferences the active scene, so
 * there must be one.
 */
#include "engine/render/Environment.h"

#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"

namespace engine {

Environment& Environment::current() { return of(*SceneSet::active()); }
Environment& Environment::of(Scene& scene) { return scene.part<Environment>(); }

}  // namespace engine
