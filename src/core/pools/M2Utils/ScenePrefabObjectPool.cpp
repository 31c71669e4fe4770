#include "core/pools/M2Utils/ScenePrefabObjectPool.h"

namespace brelm::M2Utils::Pool {

void ScenePrefabObjectPool::onWake() {
  // The component holds its pool: a delegate that held the component would keep both for ever.
  InnerPool = make<ObjectPool<SceneObject>>([this] { return CreateObjectFromPrefab(); }, 100);
}

Ptr<SceneObject> ScenePrefabObjectPool::CreateObjectFromPrefab() {
  if (!Prefab) return {};
  const Ptr<SceneObject> clone = Prefab->clone();
  clone->setActive(false);
  return clone;
}

Ptr<SceneObject> ScenePrefabObjectPool::Get() {
  const Ptr<SceneObject> object = InnerPool->Get();
  if (object) object->setActive(true);
  return object;
}

bool ScenePrefabObjectPool::Return(const Ptr<SceneObject>& o) {
  if (o) o->setActive(false);
  return InnerPool->Return(o);
}

}  // namespace brelm::M2Utils::Pool
