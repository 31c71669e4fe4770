#include "resources/instances/InstanceObject.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/BakedPlayer.h"
#include "engine/scene/Transform.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/instances/InstanceObjectModelParams.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {
InstanceObject::InstanceObject() = default;
InstanceObject::~InstanceObject() = default;

Ptr<InstanceObject> InstanceObject::Of(const Ptr<SceneObject>& gb) {
  const Ptr<GBInstanceComponent> mark = gb ? gb->component<GBInstanceComponent>() : nullptr;
  return mark ? mark->GetInstanceObj() : nullptr;
}

void InstanceObject::Recycle() {
  if (m_eState == State::Instantiated) PrefabLoaderManager::Instance()->RecycleInstance(Ptr<InstanceObject>(this));
}

void InstanceObject::SetGoParent(const Ptr<Transform>& parentTrans) {
  Transform& place = *m_GameObject->transform();
  place.setParent(parentTrans, !parentTrans);
  if (parentTrans) {
    place.setLocalPosition({});
    place.setLocalScale(Vector3::one);
    place.setLocalRotation({});
  }
  m_GameObject->setActive(true);
}

// ---- Animation

const Ptr<Animator>& InstanceObject::GetAnimator() {
  if (!m_animator && m_GameObject) m_animator = m_GameObject->component<Animator>();
  return m_animator;
}

const Ptr<BakedPlayer>& InstanceObject::GetGPUSkinningPlayer() {
  if (!m_gpuSkinningPlayer && m_GameObject) m_gpuSkinningPlayer = m_GameObject->component<BakedPlayer>();
  return m_gpuSkinningPlayer;
}

void InstanceObject::SetAnimator(const Ptr<SceneObject>& gb, const Ptr<Animator>& animator) {
  if (const Ptr<InstanceObject> instance = Of(gb)) instance->m_animator = animator;
}

void InstanceObject::InitAnimator(InstanceObjectParamsID id) {
  if (id == InstanceObjectParamsID::MonsterAnim) GetAnimator();
}

const Ptr<Animator>& InstanceObject::InitAnimatorSetting() {
  GetAnimator()->updateMode = Animator::UpdateMode::Normal;
  if (m_cullingModeSave == kNoneSaved) {
    m_animator->cullingMode = CullingMode::CullUpdateTransforms;
  } else {
    m_cullingModeSave = static_cast<int>(CullingMode::CullUpdateTransforms);
  }
  return m_animator;
}

void InstanceObject::SetAnimatorCullingModeToAlways() {
  if (GetAnimator())
    m_cullingModeSave = static_cast<int>(std::exchange(m_animator->cullingMode, CullingMode::AlwaysAnimate));
}

void InstanceObject::RevertAnimatorCullingMode() {
  const int saved = std::exchange(m_cullingModeSave, kNoneSaved);
  // A restart destroys the models before it clears their actors.
  if (saved == kNoneSaved || !m_GameObject) return;
  if (m_animator) {
    m_animator->cullingMode = static_cast<CullingMode>(saved);
  } else {
    Log::error(concat("=========>>>>>>>>>       InstanceObject RevertAnimatorCullingMode m_animator == null : ",
                      m_ResourcePrefabPath, "     m_GameObject == null is False"));
  }
}

void InstanceObject::EnableAnimator(bool enable) {
  if (m_animator) EnableAnimatorHandle(enable);
}

void InstanceObject::EnableAnimatorHandle(bool enable) {
  m_animator->setEnabled(enable);
  if (GetGPUSkinningPlayer()) m_gpuSkinningPlayer->setEnabled(enable);
  SetWeaponAnimatorEnable(enable);
}

void InstanceObject::SetWeaponAnimatorEnable(bool enable) {
  if (m_param) m_param->SetWeaponAniamtorEnable(enable);
}

void InstanceObject::FindController() {
  const Ptr<SceneObject> holder = GetPart(InstanceObjectParamsID::MonsterAnim);
  const SceneObject& kept = holder ? *holder : GBInstanceComponent::Of(*this).Copy().original();
  const Ptr<Animator> source = kept.component<Animator>();
  if (!source || !GetAnimator()) return;
  if (holder) InitAnimatorSetting();
  m_animator->setController(source->controller());
}

// ---- Parts

void InstanceObject::SetDependObject(InstanceObjectParamsID id, const Ptr<InstanceObject>& obj) {
  if (!m_param) m_param = std::make_unique<InstanceObjectModelParams>();
  InitAnimator(id);
  m_param->SetDependObject(id, obj);
}

void InstanceObject::SetDependObject(InstanceObjectParamsID id, const Ptr<SceneObject>& gb) {
  SetDependObject(id, Of(gb));
}

Ptr<SceneObject> InstanceObject::GetPart(InstanceObjectParamsID id) const {
  return m_param ? m_param->GetPart(id) : nullptr;
}

bool InstanceObject::HadPart(InstanceObjectParamsID id, const std::string& path) {
  if (!m_param || !m_param->HadPart(id, path)) return false;
  return id != InstanceObjectParamsID::MonsterAnim || (GetAnimator() && m_animator->controller());
}

void InstanceObject::ReleasePart(InstanceObjectParamsID id) {
  if (m_param) m_param->ReleasePart(id);
  if (id == InstanceObjectParamsID::MonsterAnim && Of(m_GameObject)) FindController();
}

void InstanceObject::ReleaseWeapon() {
  if (m_param) m_param->ReleaseWeapon();
}

void InstanceObject::Release() {
  if (const auto parts = std::move(m_param)) parts->Release();
}

void InstanceObject::Destroy() {
  if (const auto parts = std::move(m_param)) parts->Destroy();
}

void InstanceObject::ExceptionDestroyHandle() {
  m_cullingModeSave = kNoneSaved;
  Destroy();
}

void InstanceObject::ForgetUser() {
  m_instanceID = 0;
  m_goesWithHost = false;
  m_cullingModeSave = kNoneSaved;
  m_animator = nullptr;
  m_gpuSkinningPlayer = nullptr;
}

}  // namespace brelm
