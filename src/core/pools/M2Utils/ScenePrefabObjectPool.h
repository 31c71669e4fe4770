#pragma once
#include "core/pools/M2Utils/ObjectPool.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace brelm::M2Utils::Pool {

/// Clones of a template object, switched off while they are idle. The pool never destroys a clone: what it drops stays
/// in the scene.
class ScenePrefabObjectPool : public Component {
 public:
  void onWake() override;

  /// A clone, switched on.
  Ptr<SceneObject> Get();
  bool Return(const Ptr<SceneObject>& o);
  void PreWarm(int warmCount) { InnerPool->PreWarm(warmCount); }
  void Shutdown() { InnerPool->Shutdown(); }
  int Count() const { return InnerPool->Count(); }

  Ptr<SceneObject> Prefab;

 private:
  Ptr<SceneObject> CreateObjectFromPrefab();
  Ptr<ObjectPool<SceneObject>> InnerPool;
};

}  // namespace brelm::M2Utils::Pool
