#include "combat/summons/bullets/FailLoadBulletMgr.h"

#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

FailLoadBulletMgr::FailLoadBulletMgr() = default;
FailLoadBulletMgr::~FailLoadBulletMgr() = default;

void FailLoadBulletMgr::Init() {
  m_LoadFailRoot = SceneObject::create("LoadFailBulletRoot");
  SceneSet::keep(m_LoadFailRoot);
  m_loadFailBulletPool = std::make_unique<ObjectPool<SceneObject>>(5, 5000, [this] { return CreateReplaceObject(); });
}

void FailLoadBulletMgr::Release() {
  m_loadFailBulletPool.reset();
  destroy(std::exchange(m_LoadFailRoot, nullptr));
}

Ptr<SceneObject> FailLoadBulletMgr::CreateReplaceObject() const {
  const Ptr<SceneObject> bullet = SceneObject::create("LoadFailBullet");
  BrelmTools::SetLayer(bullet, LayerConstants::SkillCaster(), false);
  BrelmTools::SetParent(bullet->transform(), m_LoadFailRoot->transform());
  return bullet;
}

Ptr<SceneObject> FailLoadBulletMgr::GetReplaceBullet() { return m_loadFailBulletPool->Fetch(); }

void FailLoadBulletMgr::RecycleLoadFailBullet(const Ptr<SceneObject>& bullet) {
  // One that has gone with its scene is not handed out again.
  if (!bullet || !m_loadFailBulletPool) return;
  BrelmTools::SetParent(bullet->transform(), m_LoadFailRoot->transform());
  m_loadFailBulletPool->Store(bullet);
}

FailBulletInstanceObject::FailBulletInstanceObject() {
  m_GameObject = FailLoadBulletMgr::Instance()->GetReplaceBullet();
}

void FailBulletInstanceObject::Recycle() {
  const Ptr<SceneObject> bullet = std::exchange(m_GameObject, nullptr);
  if (const auto& manager = FailLoadBulletMgr::InstanceIfExists()) manager->RecycleLoadFailBullet(bullet);
}

}  // namespace brelm
