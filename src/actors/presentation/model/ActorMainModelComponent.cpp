#include "actors/presentation/model/ActorMainModelComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorLookAtController.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/LayerConstants.h"
#include "core/systems/SystemManager.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/WeaponTrail.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/kinds/SceneBlock.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/effects/SpringBoneSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

constexpr VInt kUsualModelHeight = 2;
constexpr char kSkinFolder[] = "Assets/Morva/Resources/Prefab/skin/";

}  // namespace

// ---- Life

ActorMainModelComponent::ActorMainModelComponent() : m_dySpringBoneSys(make<SpringBoneSys>()) {}

void ActorMainModelComponent::UnInitialize() {
  m_boxSize = Vector3::zero;
  m_zoom = 1;
  SceneActorComponent::UnInitialize();
}

void ActorMainModelComponent::InitData(const Ptr<CreateActorParam>& data) {
  if (!data) return;
  m_scale = data->m_scale;
  if (const auto monster = as<CreateMonsterParam>(data); monster && monster->m_boxSize != Vector3::zero)
    m_boxSize = monster->m_boxSize;
}

void ActorMainModelComponent::OnActorInst() {
  InitInstanceComponents();
  InitModelHeight();
  radius = m_OwnerActor->moveComponent->radius();
  AddNpcBoxClick();
}

void ActorMainModelComponent::OnActorAfterInst() {
  if (!m_sceneBlock) return;
  m_sceneBlock->enabled() ? m_sceneBlock->RefreshColliderArea() : m_sceneBlock->setEnabled(true);
}

void ActorMainModelComponent::OnLodChangeInst(bool) {
  SetSpringBoneEnable(false);
  InitInstanceComponents();
  AddNpcBoxClick();
}

void ActorMainModelComponent::OnActorUnInst() {
  ++m_modelNumber;
  m_dySpringBoneSys->Clear();
  StopLookAt();
  height = radius = -1;
  if (m_transCacher) m_transCacher->Clear();
  m_transCacher = nullptr;
  m_mainModelTrans = m_shadowTrans = m_rendererTrans = nullptr;
  m_BoxCollider = nullptr;
  m_mainCharacterController = nullptr;
  // What it blocks is free again.
  if (const auto block = std::exchange(m_sceneBlock, nullptr)) block->object()->setActive(false);
}

// ---- Taking a model over

void ActorMainModelComponent::InitInstanceComponents() {
  ++m_modelNumber;
  m_isModelShow = m_currentSpringBoneEnable = true;
  const Ptr<SceneObject> model = m_OwnerActor->gameObject();
  m_mainModelTrans = model->transform();
  m_mainModelTrans->setLocalScale(localScale());
  m_transCacher = ActorTransformCacher::Of(model);
  m_shadowTrans = m_transCacher->plane;
  SetShadowLocalPosition();
  m_rendererTrans = m_transCacher->IsBoneBaked() ? m_transCacher->BakedMeshRenderer : m_transCacher->MeshRenderer;

  m_BoxCollider = model->component<BoxCollider>();
  if (m_BoxCollider && m_boxSize != Vector3::zero) m_BoxCollider->size = m_boxSize;
  if ((m_mainCharacterController = model->component<CharacterController>())) {
    m_mainCharacterController->center = m_OwnerActor->viewComponent->m_isOnMount() ? Vector3::zero : Vector3::up;
    m_mainCharacterController->setEnabled(IsCharacterControllerEnable());
  }
  BrelmTools::SetActive(GetTrans("SkillCollider"), false);

  ReplaceSkinnedMeshRendererMaterial();
  InitSceneBlock();
  InitSpringBones();
  StartLookAt();
  SetSpringBoneEnable(true);
}

void ActorMainModelComponent::InitModelHeight() {
  if (const auto& body = m_mainCharacterController) {
    m_ownHeight = VInt(body->center.y + body->height * 0.5f) * m_scale.y;
  } else if (const auto& box = m_BoxCollider) {
    m_ownHeight = VInt(box->center.y + box->size.y * 0.5f) * m_scale.y;
  } else {
    m_ownHeight = kUsualModelHeight;
  }
  height = m_ownHeight * m_zoom;
  // Who is in the air just now stays there, but has not grown by it.
  const SceneActor* actor = GetOwner();
  SetRootNodePosition(0, actor && actor->m_ActorController ? actor->m_ActorController->height().scalar() : 0, 0);
}

void ActorMainModelComponent::ReplaceSkinnedMeshRendererMaterial() {
  const auto& monster = m_OwnerActor->GetMonsterData();
  if (!monster || !monster->m_isReplaceSkin || monster->m_skin.empty() ||
      !as<SkinnedRenderer>(m_transCacher->RendererComponent))
    return;
  const std::string skin = QualitySys::GetMonsterMatNameByQuality(
      monster->m_skin, QualitySys::GetQualityLevelByType(QualityType::PlayerQuality));
  const auto wear = [this, model = m_modelNumber](const auto& loaded, const auto&...) {
    const auto material = as<Material>(loaded);
    if (model == m_modelNumber && material && m_transCacher && m_transCacher->RendererComponent)
      m_transCacher->RendererComponent->setMaterial(material);
  };
  MaterialLoadManager::Instance()->LoadMaterialAsync(concat(kSkinFolder, skin, ".mat"), weakly(this, wear));
}

/// A pet in the main city is tapped by a box, and its body is in nobody's way.
void ActorMainModelComponent::AddNpcBoxClick() {
  const auto& monster = m_OwnerActor->GetMonsterData();
  if (!monster || monster->m_type != MonsterTypeEnum::MainCityPet ||
      !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    return;
  if (m_mainCharacterController) m_mainCharacterController->setEnabled(false);
  const auto box = BrelmTools::GetOrAddComponent<BoxCollider>(m_mainModelTrans->object());
  box->size = {radius.scalar(), height.scalar(), radius.scalar()};
  box->center = {0, height.scalar() * 0.5f, 0};
}

void ActorMainModelComponent::InitSceneBlock() {
  const auto node = m_transCacher->GetTransform("SceneBlock", {}, 1);
  if (node) node->object()->setLayer(LayerConstants::Building());
  m_sceneBlock = node ? BrelmTools::GetOrAddComponent<SceneBlock>(node->object()) : nullptr;
}

// ---- Parts

Ptr<Transform> ActorMainModelComponent::GetTrans(std::string_view boneName, std::string_view excludePath) const {
  return GetTrans(m_mainModelTrans, boneName, excludePath);
}

Ptr<Transform> ActorMainModelComponent::GetTrans(const Ptr<Transform>& findRoot, std::string_view boneName,
                                                 std::string_view excludePath) const {
  if (!m_transCacher) return nullptr;
  return boneName.empty() ? m_mainModelTrans : m_transCacher->GetTransform(findRoot, boneName, excludePath);
}

Ptr<Transform> ActorMainModelComponent::GetTransFromRootNode(std::string_view boneName,
                                                             std::string_view excludePath) const {
  return m_transCacher ? GetTrans(m_transCacher->Root_node, boneName, excludePath) : nullptr;
}

List<Ptr<WeaponTrail>> ActorMainModelComponent::GetTrailComponents() const {
  return m_mainModelTrans ? m_mainModelTrans->object()->componentsInChildren<WeaponTrail>(true)
                          : List<Ptr<WeaponTrail>>();
}

// ---- Measures

void ActorMainModelComponent::SetLocalScale(const Vector3& scale) {
  m_scale = scale;
  if (m_mainModelTrans) m_mainModelTrans->setLocalScale(localScale());
}

void ActorMainModelComponent::SetZoom(float zoom) {
  m_zoom = zoom;
  if (!m_mainModelTrans) return;
  m_mainModelTrans->setLocalScale(localScale());
  height = m_ownHeight * zoom;
}

void ActorMainModelComponent::SetRootNodePosition(float x, float y, float z) {
  if (!m_transCacher) return;
  BrelmTools::SetLocalPosition(m_transCacher->CachedRootNodeTrans(), x, y, z);
  BrelmTools::SetLocalPosition(m_transCacher->Root_node, x, y, z);
}

void ActorMainModelComponent::UpdateCharacterControllerOnMount(bool on) {
  if (!m_mainCharacterController) return;
  m_mainCharacterController->center.y = on ? 0 : 1;
  const float shift = m_mainCharacterController->height * (on ? -0.5f : 0.5f);
  for (const auto& box : m_mainModelTrans->object()->componentsInChildren<BoxCollider>(true)) box->center.y += shift;
  InitModelHeight();
}

// ---- Looks

int ActorMainModelComponent::rendererLayer() const { return m_rendererTrans ? m_rendererTrans->object()->layer() : 0; }

void ActorMainModelComponent::SetRendererLayer(int layer) {
  if (m_rendererTrans) m_rendererTrans->object()->setLayer(layer);
}

void ActorMainModelComponent::SetActorLayer(int meshRendererLayer, int shadowLayer) {
  if (!m_transCacher) return;
  SetRendererLayer(meshRendererLayer);
  if (m_shadowTrans) m_shadowTrans->object()->setLayer(shadowLayer);
  for (const auto& hand : {m_transCacher->weaponNodeLeft, m_transCacher->weaponNodeRight}) {
    if (hand) BrelmTools::SetLayerRecursive(hand, meshRendererLayer);
  }
}

void ActorMainModelComponent::HideRenderHandle(bool show) {
  if (!m_transCacher) return;
  for (const auto& renderer :
       {m_transCacher->RendererComponent, m_shadowTrans ? m_shadowTrans->object()->component<Renderer>() : nullptr}) {
    if (renderer) renderer->setEnabled(show);
  }
}

void ActorMainModelComponent::SetPlaneShadow(bool show) { BrelmTools::SetActive(m_shadowTrans, show); }

void ActorMainModelComponent::SetShadowLocalPosition() {
  BrelmTools::SetLocalPosition(m_shadowTrans, ShadowLocalPosition);
}

bool ActorMainModelComponent::CheckIsInCamera() const {
  const auto renderer = m_transCacher ? m_transCacher->CachedMeshRenderer() : nullptr;
  return renderer && renderer->isSeen();
}

// ---- Hair and cloth

void ActorMainModelComponent::InitSpringBones() {
  const ActorType type = m_OwnerActor->GetSceneActorType();
  if (type != ActorType::NPC && type != ActorType::Player) return;
  m_dySpringBoneSys->Init(m_transCacher->springMgrArray);
  m_dySpringBoneSys->SetEnable(ESpringManagerType::AllRibbon, /*smooth=*/true);
  m_dySpringBoneSys->ForceStopUpdate(CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) &&
                                     !LockStepRoles::IsHeroHere(m_OwnerActor));
}

void ActorMainModelComponent::SetSpringBoneEnable(bool enable) {
  m_springBoneEnable = enable;
  if (m_dySpringBoneSys->m_enableSpringNum > 0) m_dySpringBoneSys->SetInSightStatus(enable);
}

void ActorMainModelComponent::SetSpringBoneShowState(bool show) {
  m_isModelShow = show;
  UpdateModelSpringBoneShowState();
}

void ActorMainModelComponent::UpdateModelSpringBoneShowState() {
  if (m_dySpringBoneSys->m_enableSpringNum <= 0 || !m_springBoneEnable) return;
  const bool swings = m_isModelShow && m_OwnerActor->m_DistHeroSq < MaxEnableSpringBoneDis;
  if (std::exchange(m_currentSpringBoneEnable, swings) != swings) m_dySpringBoneSys->SetInSightStatus(swings);
}

// ---- The hero's glance

void ActorMainModelComponent::StartLookAt() {
  StopLookAt();
  if (!ActorLookAtController::Shared().EnableActorLookAt || !m_OwnerActor->m_isHero()) return;
  m_lookAtController = make<ActorLookAtController>();
  m_lookAtController->Init(m_transCacher->Root_node);
  SystemManager::Instance()->RegisterLateUpdate(bind(this, &ActorMainModelComponent::UpdateLookAt));
}

void ActorMainModelComponent::StopLookAt() {
  if (!m_lookAtController) return;
  SystemManager::Instance()->UnRegisterLateUpdate(bind(this, &ActorMainModelComponent::UpdateLookAt));
  std::exchange(m_lookAtController, nullptr)->Close();
}

void ActorMainModelComponent::UpdateLookAt() {
  if (const auto& camera = FollowCamera::Shared().m_Camera) m_lookAtController->UpdateLookAt(camera->transform());
}

}  // namespace brelm
