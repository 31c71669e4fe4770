#pragma once
#include "core/pools/ObjectPool.h"
#include "core/systems/TCoreSystem.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

/// Empty objects that fly in the place of models that could not be loaded.
class FailLoadBulletMgr : public TCoreSystem<FailLoadBulletMgr> {
 public:
  FailLoadBulletMgr();
  ~FailLoadBulletMgr() override;
  void Init() override;
  void Release() override;

  Ptr<SceneObject> GetReplaceBullet();
  void RecycleLoadFailBullet(const Ptr<SceneObject>& bullet);

 private:
  Ptr<SceneObject> CreateReplaceObject() const;

  Ptr<SceneObject> m_LoadFailRoot;
  std::unique_ptr<ObjectPool<SceneObject>> m_loadFailBulletPool;
};

/// One of them, as a bullet's model.
class FailBulletInstanceObject : public InstanceObject {
 public:
  FailBulletInstanceObject();
  void Recycle() override;
};

}  // namespace brelm
