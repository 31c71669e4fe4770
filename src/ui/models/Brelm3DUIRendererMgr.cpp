#include "ui/models/Brelm3DUIRendererMgr.h"

#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/LatePlace.h"
#include "ui/models/ModelParts.h"
#include "ui/models/views/Brelm3DHeroWithMountRenderer.h"
#include "ui/models/views/Brelm3DMonsterRenderer.h"
#include "ui/models/views/Brelm3DMountRenderer.h"
#include "ui/models/views/Brelm3DWeaponRenderer.h"
#include "ui/models/views/BrelmMulti3DUIRenderer.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

ModelShadow affordableShadow(ShadowType type, const List<float>& parameters) {
  return {QualitySys::isLowQuality() ? ShadowType::PlaneShadow : type, parameters};
}

}  // namespace

Brelm3DUIRendererMgr::Brelm3DUIRendererMgr() = default;
Brelm3DUIRendererMgr::~Brelm3DUIRendererMgr() = default;

void Brelm3DUIRendererMgr::Init() {
  EventSys::AddHandler(EEventType::OnStartLoadingScene, bind(this, &Brelm3DUIRendererMgr::OnStartLoadingScene));
}

void Brelm3DUIRendererMgr::Release() {
  EventSys::RemoveHander(this);
  OnStartLoadingScene(nullptr, nullptr);
}

void Brelm3DUIRendererMgr::OnStartLoadingScene(const Ptr<Object>&, const Ptr<Object>&) {
  for (const auto& [texture, renderer] : m_rendererDic) Destroy(renderer);
}

// ---- The register

template <class View>
Ptr<View> Brelm3DUIRendererMgr::GetOrAdd3DView(Node texture) {
  if (!texture) throw InvalidArgument("A model view needs a texture widget");
  // A view on an object that was never active is not told of its end.
  for (const auto& [widget, renderer] : m_rendererDic) {
    if (!renderer) Destroy(renderer);
  }
  if (const Ptr<View> known = as<View>(m_rendererDic.valueOr(texture, nullptr))) return known;
  DestroyRenderer(texture);

  const Ptr<View> view = BrelmTools::GbGetOrAddComponent<View>(texture->object());
  m_rendererDic[texture] = view;
  view->SaveRootPosition(GetRootPosition(view));
  return view;
}

template <class View>
Ptr<View> Brelm3DUIRendererMgr::Find(Node texture) const {
  const Ptr<Brelm3DUIRenderer> renderer = m_rendererDic.valueOr(texture, nullptr);
  const Ptr<View> view = as<View>(renderer);
  if (renderer && !view)
    throw InvalidCast(concat("The view of ", texture->object()->name(), " is no ", readableName(typeid(View).name())));
  return view;
}

Vector3 Brelm3DUIRendererMgr::GetRootPosition(const Ptr<Brelm3DUIRenderer>& renderer) {
  if (!renderers.contains(nullptr)) renderers.add(nullptr);
  const int slot = renderers.indexOf(nullptr);
  renderers[slot] = renderer;
  return CalRootPosition(slot);
}

void Brelm3DUIRendererMgr::DestroyRenderer(Node texture) {
  if (const Ptr<Brelm3DUIRenderer>* renderer = m_rendererDic.get(texture)) Destroy(*renderer);
}

void Brelm3DUIRendererMgr::Destroy(Ptr<Brelm3DUIRenderer> renderer) {
  // Also one that is gone still holds its texture and its parts.
  guard([&] { renderer.raw()->Dispose(); });
  OnRendererDestroy(renderer);
}

void Brelm3DUIRendererMgr::OnRendererDestroy(const Ptr<Brelm3DUIRenderer>& renderer) {
  if (const int slot = renderers.indexOf(renderer); slot >= 0) renderers[slot] = nullptr;
  for (const auto& [texture, known] : m_rendererDic) {
    if (known.raw() == renderer.raw()) m_rendererDic.remove(texture);
  }
}

// ---- Views

void Brelm3DUIRendererMgr::Create3DView_Hero(Node texture, Text stageName, bool dragable, Action clickCB, int monsterID,
                                             Text modelPath, MonsterAnimType animTypeIndex, ShadowType shadowType,
                                             const List<float>& shadowParams, int weaponBsicID, int level,
                                             bool hideEffect, int skin, Text flagName, const Vector3& flagPos,
                                             const Vector3& flagRot, float flagScale, Node bgTrans, const Vector2&,
                                             const Vector2&, HeroShown successCallback, Table otherParam) {
  const HeroShow show{
      .stageName = stageName,
      .monsterID = monsterID,
      .modelPath = modelPath,
      .weapon = {.m_weaponBasicId = weaponBsicID, .m_level = level, .m_weaponSkinId = skin, .m_hideEffect = hideEffect},
      .shadow = affordableShadow(shadowType, shadowParams),
      .flag = {flagName, flagPos, flagRot, flagScale},
      .dragable = dragable,
      .clickCB = clickCB,
      .bgTrans = bgTrans,
      .otherParam = otherParam};
  GetOrAdd3DView<Brelm3DHeroRenderer>(texture)->Create(texture, show, animTypeIndex, successCallback);
}

void Brelm3DUIRendererMgr::Create3DView_HeroWithMount(
    Node texture, Text stageName, bool dragable, Action clickCB, int monsterID, bool, Text modelPath, MonsterAnimType,
    const List<int>& mountGeneList, const Vector3& mountRot, const Vector3& mountScale, ShadowType shadowType,
    const List<float>& shadowParams, const Vector3& camPos, const Vector3& camRot, float nearClipPlane,
    float farClipPlane, float fieldOfView, int weaponBsicID, int level, bool hideEffect, int skin, Text flagName,
    const Vector3& flagPos, const Vector3& flagRot, int flagScale, Node bgTrans, const Vector2&, const Vector2&,
    Shown successCallback, Table otherParam) {
  const HeroShow rider{
      stageName,
      monsterID,
      modelPath,
      {.m_weaponBasicId = weaponBsicID, .m_level = level, .m_weaponSkinId = skin, .m_hideEffect = hideEffect},
      affordableShadow(shadowType, shadowParams),
      {flagName, flagPos, flagRot, static_cast<float>(flagScale)},
      dragable,
      clickCB,
      bgTrans,
      otherParam};
  const MountShow mount{
      mountGeneList, mountRot, mountScale, {camPos, camRot, nearClipPlane, farClipPlane, fieldOfView}};
  GetOrAdd3DView<Brelm3DHeroWithMountRenderer>(texture)->Create(texture, rider, mount, successCallback);
}

void Brelm3DUIRendererMgr::Create3DView_Mount(Node texture, Text stageName, const List<int>& geneArray,
                                              const Vector3& modelRotation, const Vector3& modelScale,
                                              const Vector3& camPos, const Vector3& camRot, float nearClipPlane,
                                              float farClipPlane, float fieldOfView, Node bgTrans, const Vector2&,
                                              const Vector2&, Shown successCallBack, Action) {
  const MountShow mount{
      geneArray, modelRotation, modelScale, {camPos, camRot, nearClipPlane, farClipPlane, fieldOfView}};
  GetOrAdd3DView<Brelm3DMountRenderer>(texture)->Create(texture, stageName, mount, bgTrans, successCallBack);
}

void Brelm3DUIRendererMgr::Create3DView_Mount_WithShadow(Node texture, Text stageName, const List<int>& geneArray,
                                                         const Vector3& modelRotation, const Vector3& modelScale,
                                                         ShadowType shadowType, const List<float>& shadowParams,
                                                         const Vector3& camPos, const Vector3& camRot,
                                                         float nearClipPlane, float farClipPlane, float fieldOfView,
                                                         Node bgTrans, const Vector2&, const Vector2&,
                                                         Shown successCallBack, Action) {
  const MountShow mount{
      geneArray, modelRotation, modelScale, {camPos, camRot, nearClipPlane, farClipPlane, fieldOfView}};
  GetOrAdd3DView<Brelm3DMountRenderer>(texture)->CreateWithShadow(
      texture, stageName, mount, affordableShadow(shadowType, shadowParams), bgTrans, successCallBack);
}

void Brelm3DUIRendererMgr::Create3DView_Weapon(Node texture, int weaponID, Text modelName1, Text modelName2,
                                               Text fxName1, Text fxName2, int viewID, bool isDragable,
                                               Node dragBoxRoot, bool isScalable, Node bgTrans, const Vector2&,
                                               const Vector2&, Shown successCallback) {
  const WeaponShow show{weaponID,    viewID, {modelName1, modelName2}, {fxName1, fxName2}, isDragable, isScalable,
                        dragBoxRoot, bgTrans};
  GetOrAdd3DView<Brelm3DWeaponRenderer>(texture)->Create(texture, show, successCallback);
}

void Brelm3DUIRendererMgr::Create3DView_Monster(Node texture, Text stageName, Text modelName, bool dragable,
                                                Shown successCallback) {
  GetOrAdd3DView<Brelm3DMonsterRenderer>(texture)->Create(texture, stageName, modelName, dragable, successCallback);
}

void Brelm3DUIRendererMgr::Create3DView_Buliding(Node texture, Text stageName, Text modelName, bool dragable,
                                                 Shown successCallback) {
  GetOrAdd3DView<Brelm3DBuildingRenderer>(texture)->Create(texture, stageName, modelName, dragable, successCallback);
}

Ptr<BrelmMulti3DUIRenderer> Brelm3DUIRendererMgr::CreateMulti3DUIRenderer(Node texture, Node cameraTrans) {
  const Ptr<BrelmMulti3DUIRenderer> view = GetOrAdd3DView<BrelmMulti3DUIRenderer>(texture);
  view->InitRootPos(texture);
  view->InitRenderCamera(texture, cameraTrans);
  return view;
}

void Brelm3DUIRendererMgr::ClearHeroModel(Node texture) {
  if (const auto view = Find<Brelm3DUIRenderer>(texture)) view->ClearModel();
}

void Brelm3DUIRendererMgr::ClearUIBgRender1(Node texture) {
  if (const auto view = Find<Brelm3DUIRenderer>(texture)) view->ClearUIBgRender1();
}

void Brelm3DUIRendererMgr::SetUIRenderBackground(Node texture, Table extraParams) {
  if (const auto view = Find<Brelm3DMonsterRenderer>(texture)) view->SetupStageBg(extraParams);
}

void Brelm3DUIRendererMgr::SetWeaponUIRenderBackground(Node texture, Table extraParams) {
  if (const auto view = Find<Brelm3DWeaponRenderer>(texture)) view->SetupStageBg(extraParams);
}

void Brelm3DUIRendererMgr::ChangeUISuperWeaponShow(Node texture, bool showSuperWeapon) {
  if (const auto view = Find<Brelm3DHeroRenderer>(texture)) view->ChangeSuperWeapon(showSuperWeapon);
}

// ---- Models without a view

void Brelm3DUIRendererMgr::CreateNPCAtScene(Node parent, Text npcPath, Shown initCallback) {
  constexpr int kPlayerLayer = 8;
  if (npcPath.empty()) return;
  const auto place = [where = LatePlace(parent), initCallback](const Ptr<SceneObject>& npc, const Ptr<Object>&) {
    if (!where) return ResourceMgr::DestroyInstance(npc);
    BrelmTools::SetLayer(npc, kPlayerLayer, true);
    ModelParts::PutUnder(npc, where.get());
    ModelParts::ShadeForWindow(npc, /*wholeTree=*/true);
    if (initCallback) initCallback(npc);
  };
  ResourceMgr::CreateInstanceAsync(RessType::RT_MonsterPrefab, QualitySys::GetHighQualityPrefabName(npcPath),
                                   ResourceMgr::ObjectParamCallback(place));
}

void Brelm3DUIRendererMgr::SetGlow(const Ptr<ShaderControllerDLL>& controller, float enable, const Vector4& tintColor,
                                   float texture, float exponent, float intensity, float opacity) {
  if (!controller) return;
  for (const Ptr<Material>& material : controller->CacheMaterials()) {
    if (!material) continue;
    material->setFloat("_isGlow", enable);
    material->setVector("_TintColor", tintColor);
    material->setFloat("_Tex", texture);
    material->setFloat("_Exp", exponent);
    material->setFloat("_Intensity", intensity);
    material->setFloat("_Opacity", opacity);
  }
}

}  // namespace brelm
