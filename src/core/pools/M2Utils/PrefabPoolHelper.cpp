/*
 * Keeps prefab pools by key in process-wide state. Registering by path builds a scene object with
 * a pool component and then goes through the same replacement step as a ready-made pool.
 */
#include "core/pools/M2Utils/PrefabPoolHelper.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/scene/Scene.h"

namespace brelm::M2Utils::Pool {
namespace {

struct PrefabPools {
  OrderedMap<std::string, Ptr<ScenePrefabObjectPool>> pools;
};

}  // namespace

Ptr<SceneObject> PrefabPoolHelper::GetPrefabObject(const std::string& key) {
  const auto* pool = processState<PrefabPools>().pools.get(key);
  return pool ? (*pool)->Get() : nullptr;
}

void PrefabPoolHelper::RegisterPrefabPool(const std::string& key, const Ptr<ScenePrefabObjectPool>& p) {
  // The index adds an empty entry for a new key, so a null here means that the key was free.
  Ptr<ScenePrefabObjectPool>& registered = processState<PrefabPools>().pools[key];
  if (registered) {
    Logger::Debug(concat("exist key:", key, ", destroy origin and use new instead"));
    destroy(registered);
  }
  SceneSet::keep(p->object());
  registered = p;
}

void PrefabPoolHelper::RegisterPrefabPool(const std::string& key, const std::string& prefabPath) {
  const auto pool = SceneObject::create("PrefabPool-" + key)->addComponent<ScenePrefabObjectPool>();
  // A failed load does not stop the registration: the new pool still replaces the earlier one, and
  // its `Get` returns none because it has no `Prefab` to clone.
  if (const auto prefab = AssetStore::load<Template>(prefabPath)) {
    pool->Prefab = prefab->object();
  } else {
    Logger::Debug("prefab load failed");
  }
  RegisterPrefabPool(key, pool);
}

}  // namespace brelm::M2Utils::Pool
