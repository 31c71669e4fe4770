#include "ui/models/Brelm3DUIRenderer.h"

#include <limits>

#include "core/tools/BrelmTools/Scene.h"
#include "core/tools/M2Util.h"
#include "engine/base/Log.h"
#include "engine/device/DeviceFacts.h"
#include "engine/effects/PlaneShadowReceiver.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "ui/models/CDragRotate.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "ui/windows/BrWindow.h"
#include "view/post/UICameraPostEffects.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/UIModelFollowOffset.h"
#include "view/shadows/UIModelShadowRender.h"
#include "view/water/MirrorReflection.h"

namespace brelm {

namespace {

constexpr float kNotGiven = std::numeric_limits<float>::lowest();

constexpr ResType kModelTypes[] = {ResType::Light,
                                   ResType::Character,
                                   ResType::CharacterAnimator,
                                   ResType::CharacterShadow,
                                   ResType::CharacterWeapon,
                                   ResType::Weapon1,
                                   ResType::Weapon2,
                                   ResType::WeaponFX1,
                                   ResType::WeaponFX2,
                                   ResType::Mount,
                                   ResType::Flag};

/// The camera is that of a scripted scene, or two levels below an object of that name.
bool isCloseUp(const Camera& camera, std::string_view grandparentName) {
  const Ptr<Transform>& parent = camera.transform()->parent();
  if (!parent) return false;
  return parent->object()->name() == "CG_camera" ||
         (parent->parent() && parent->parent()->object()->name() == grandparentName);
}

}  // namespace

Brelm3DUIRenderer::Brelm3DUIRenderer() = default;
Brelm3DUIRenderer::~Brelm3DUIRenderer() = default;

Brelm3DUIRenderer::Borrowed::Borrowed(const Ptr<Transform>& node)
    : node(node), position(node->localPosition()), angles(node->localEulerAngles()), scale(node->localScale()) {}

void Brelm3DUIRenderer::Borrowed::Restore() const {
  if (!node) return;
  node->setLocalPosition(position);
  node->setLocalEulerAngles(angles);
}

// ---- The stage

void Brelm3DUIRenderer::LoadCommonResAsync(Creator& creator, ResType type, const std::string& path,
                                           const PartCallback& onLoaded) {
  ModelParts::LoadCommon(creator, type, path, onLoaded);
}

void Brelm3DUIRenderer::CreateStageAsync(const Ptr<Transform>& textureTrans, const std::string& path,
                                         const PartCallback& onLoaded) {
  LoadCommonResAsync(*m_mainCreator, ResType::P_Stage, path, [=, this](const Ptr<SceneObject>& stage) {
    Transform& place = *stage->transform();
    CachePrefabRoot(&place);
    place.setParent(textureTrans);
    place.setLocalRotation({});
    m_stage = &place;
    HoldStage();
    if (onLoaded) onLoaded(stage);
    InitRenderCamera(textureTrans, ModelParts::NodeOf(stage, "camera"));
  });
}

void Brelm3DUIRenderer::HoldStage() {
  const Vector3 scale = transform()->scale();
  const bool hasExtent = scale.x * scale.y * scale.z != 0;
  if (!hasExtent || !m_stage || m_stage->parent() != transform()) return;
  m_stage->setLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
  m_stage->setPosition(m_prefabRootPos);
}

void Brelm3DUIRenderer::onLateFrame() {
  const uint32_t version = transform()->version();
  if (std::exchange(m_heldAt, version) != version) HoldStage();
}

void Brelm3DUIRenderer::CachePrefabRoot(const Ptr<Transform>& stage) {
  m_prefabRoot = BrelmUITools::GetTrans(stage, "prefabRoot");
  if (m_prefabRoot && !m_oriPrefabRoot.node) m_oriPrefabRoot = Borrowed(m_prefabRoot);
}

void Brelm3DUIRenderer::RevertPrefabRoot() {
  const Borrowed root = std::exchange(m_oriPrefabRoot, {});
  root.Restore();
  if (root.node) root.node->setLocalScale(root.scale);
}

/// The stage goes back to its pool. Whoever gets it next must find it as it came, and its camera free.
void Brelm3DUIRenderer::LeaveStage() {
  if (!m_mainCreator || !Part(ResType::P_Stage)) return;
  RevertPrefabRoot();
  std::exchange(m_oriCamera, {}).Restore();
  m_background.LeaveCamera();
  if (m_camera) m_camera->target = nullptr;
  m_camera = nullptr;
  m_stage = m_prefabRoot = nullptr;
}

void Brelm3DUIRenderer::InitLayer(const Ptr<SceneObject>& object) {
  if (object) UiTools::setLayerExcept(object, ModelLayers::kModel, ModelLayers::kFlag);
}

void Brelm3DUIRenderer::ShowStage(const Ptr<Transform>& textureTrans) {
  InitLayer(Part(ResType::P_Stage));
  if (m_texture) m_texture->setEnabled(true);
  ClearCreator(textureTrans);
}

// ---- Camera and texture

void Brelm3DUIRenderer::InitRenderCamera(const Ptr<Transform>& textureTrans, const Ptr<Transform>& cameraTrans) {
  m_camera = cameraTrans ? cameraTrans->object()->component<Camera>() : nullptr;
  m_texture = textureTrans->object()->component<UiTexture>();
  if (!m_camera) return;

  if (m_oriCamera.node != cameraTrans) m_oriCamera = Borrowed(cameraTrans);
  if (!m_oriTexture.node && textureTrans->localEulerAngles() != Vector3::zero) {
    m_oriTexture = Borrowed(textureTrans);
    textureTrans->setLocalPosition({});
    textureTrans->setLocalRotation({});
  }
  const Borrowed& pose = m_oriTexture.node ? m_oriTexture : m_oriCamera;
  cameraTrans->setLocalPosition(pose.position);
  cameraTrans->setLocalEulerAngles(pose.angles);
  InitCameraTexture();
}

void Brelm3DUIRenderer::InitCameraTexture() {
  if (!m_camera) return;
  if (const Ptr<BrWindow> window = m_camera->object()->componentInParents<BrWindow>(true))
    BrelmUILayerMgr::Instance()->Add3DViewCamera(window, m_camera);

  if (!m_camera->target) {
    if (m_allowHDR && !QualitySys::isLowQuality()) m_camera->hdr = false;
    m_camera->target = GetRenderTexture(/*hdr=*/false);
    m_camera->background = Color::clear;
    m_camera->clearMode = Camera::ClearMode::Color;
    m_camera->object()->setActive(true);
  }
  InitPostEffects();
  const Camera::Notice notice = weakly(this, &Brelm3DUIRenderer::OnUIPreRender1);
  Camera::beforeRenderOfAny() -= notice;
  Camera::beforeRenderOfAny() += notice;

  m_camera->setAspect(static_cast<float>(m_texture->width()) / static_cast<float>(std::max(m_texture->height(), 1)));
  const bool showsWidgets = BrelmWindowMgr::Instance()->CheckWindowOpen("AsyncPVPMainNewWindow");
  m_camera->cullingMask =
      1u << ModelLayers::kModel |
      (showsWidgets ? 1u << ModelLayers::kWindows
                    : 1u << ModelLayers::kFlag | 1u << ModelLayers::kBackdrop | 1u << ModelLayers::kTimeline);

  const auto material = make<Material>(M2Util::FindShader("Unlit/Transparent Colored"));
  ModelBackground::SetBlending(*material, /*covers=*/false);
  m_texture->setShader(nullptr);
  m_texture->setMaterial(material);
  if (m_RenderTexture1) m_texture->setMainTexture(m_RenderTexture1);
}

void Brelm3DUIRenderer::InitPostEffects() {
  UICameraPostEffects& effects = *BrelmTools::GetOrAddComponent<UICameraPostEffects>(m_camera->object());
  const bool hasSkin = UICameraPostEffects::Shared().EnableSkin && m_enableSkin;
  effects.SetEnableUISkin(hasSkin);
  if (hasSkin) effects.skinWidth = isCloseUp(*m_camera, "monster_ui_view_root(Clone)") ? 0.02f : 0.004f;

  if (!UICameraPostEffects::Shared().EnableBloom || !m_enableBloom) return;
  const bool glows = isCloseUp(*m_camera, "roleObject");
  effects.SetEnableUIBloom(glows);
  if (!glows) return;
  if (effects.bloomSettings.antiFlicker)
    effects.bloomSettings = {.intensity = 0.6f, .threshold = 0.9f, .softKnee = 0, .radius = 4.16f};
  effects.bloomSettings.antiFlicker = true;
}

void Brelm3DUIRenderer::OnUIPreRender1(const Ptr<Camera>& camera) {
  if (camera == m_camera) InitStageBgCommandBuffer();
}

void Brelm3DUIRenderer::SetCamera(const ModelCameraPose& pose) {
  if (!m_camera) return;
  m_camera->transform()->setLocalPosition(pose.position);
  m_camera->transform()->setLocalEulerAngles(pose.rotation);
  m_camera->near = pose.nearClipPlane;
  m_camera->far = pose.farClipPlane;
  m_camera->fieldOfView = pose.fieldOfView;
}

const Ptr<RenderTexture>& Brelm3DUIRenderer::GetRenderTexture(bool hdr) {
  return GetRenderTexture21(hdr, m_texture->width(), m_texture->height());
}

const Ptr<RenderTexture>& Brelm3DUIRenderer::GetRenderTexture21(bool hdr, int width, int height) {
  constexpr int kDepthBits = 24;
  if (m_RenderTexture1) return m_RenderTexture1;
  const float scale = static_cast<float>(DeviceFacts::current().screenHeight) /
                      static_cast<float>(BrelmWindowMgr::Instance()->GetScreenHeight());
  const auto pixels = [scale](int units) { return std::max(truncateTo<int>(scale * static_cast<float>(units)), 1); };
  m_RenderTexture1 = RenderTexture::temporary(pixels(width), pixels(height), kDepthBits,
                                              hdr ? PixelFormat::RgbaHalf : PixelFormat::Rgba32);
  m_RenderTexture1->setName("Brelm3DView");
  return m_RenderTexture1;
}

void Brelm3DUIRenderer::ReleaseRenderTexture() {
  if (m_camera) m_camera->target = nullptr;
  m_background.Release();
  if (m_texture) {
    m_texture->setMainTexture(nullptr);
    // Without a texture of its own the widget would show the material's, which is white.
    m_texture->setMaterial(nullptr);
  }
  if (!m_RenderTexture1) return;
  // A camera that was replaced must not draw over what the texture's next owner shows.
  for (const Ptr<Camera>& camera : Camera::all()) {
    if (camera->target != m_RenderTexture1) continue;
    camera->target = nullptr;
    camera->setEnabled(false);
  }
  RenderTexture::giveBack(std::exchange(m_RenderTexture1, nullptr));
}

// ---- Shadows

void Brelm3DUIRenderer::CreateProjectorShadowAsync(Creator& creator) {
  LoadCommonResAsync(creator, ResType::CharacterShadow, ResourcePathHelper::GetProjectorShadowPath());
}

void Brelm3DUIRenderer::CreateMirrorPlaneAsync(Creator& creator) {
  LoadCommonResAsync(creator, ResType::MirrorPlane, ResourcePathHelper::GetMirrorPlanePath());
}

void Brelm3DUIRenderer::CreateShadowAsync(const ModelShadow& shadow) {
  if (shadow.type == ShadowType::ProjectorShadow) CreateProjectorShadowAsync(*m_mainCreator);
  if (shadow.type == ShadowType::Image) CreateMirrorPlaneAsync(*m_mainCreator);
}

void Brelm3DUIRenderer::InitShadow(const ModelShadow& shadow, const Ptr<Transform>& plane,
                                   const Ptr<Transform>& mirrorParent, ResType model) {
  BrelmTools::SetActive(plane, shadow.type == ShadowType::PlaneShadow);
  if (shadow.type == ShadowType::ProjectorShadow) InitProjectorShadow(*m_mainCreator, shadow.parameters, model);
  if (shadow.type == ShadowType::Image) InitMirrorPlane(*m_mainCreator, mirrorParent);
}

float Brelm3DUIRenderer::GetFloatParam(const List<float>& parameters, int index) {
  return index >= 0 && index < parameters.count() ? parameters[index] : kNotGiven;
}

void Brelm3DUIRenderer::InitProjectorShadow(Creator& creator, const List<float>& parameters, ResType model) {
  enum { kOffsetX, kOffsetY, kOffsetZ, kTurnX, kTurnY, kSize, kDarkness, kAlpha, kBlurRadius };
  const Ptr<SceneObject> rig = creator.GetResInstance(ResType::CharacterShadow), caster = creator.GetResInstance(model),
                         stage = creator.GetResInstance(ResType::P_Stage);
  if (!rig || !caster || !stage) return;
  const auto follower = rig->component<UIModelFollowOffset>();
  const auto shadow = rig->component<UIModelShadowRender>();
  const auto receiver = rig->componentInChildren<PlaneShadowReceiver>();
  if (!follower || !shadow || !receiver) Log::error("初始化投射阴影失败，请检查阴影投射组件");

  const auto p = [&](int index) { return GetFloatParam(parameters, index); };
  if (follower) follower->SetProjector({p(kOffsetX), p(kOffsetY), p(kOffsetZ)}, p(kSize));
  if (shadow) {
    shadow->xRotation = p(kTurnX);
    shadow->yRotation = p(kTurnY);
    if (p(kDarkness) > kNotGiven) shadow->SetDarkness(p(kDarkness));
    if (p(kAlpha) > kNotGiven) shadow->SetAlpha(p(kAlpha));
    if (p(kBlurRadius) > kNotGiven) shadow->SetBlurRadius(p(kBlurRadius));
  }
  if (receiver) receiver->target = caster->transform();
  ModelParts::PutUnder(rig, stage->transform());
  rig->transform()->setLocalEulerAngles({60, 0, 0});
}

void Brelm3DUIRenderer::InitMirrorPlane(Creator& creator, const Ptr<Transform>& parent) {
  const Ptr<SceneObject> plane = creator.GetResInstance(ResType::MirrorPlane);
  if (!plane || !m_prefabRoot || !m_camera) return;
  ModelParts::PutUnder(plane, parent);
  if (const auto mirror = plane->componentInChildren<MirrorReflection>(true)) mirror->Init(m_camera);
}

// ---- The finger

void Brelm3DUIRenderer::SetCDragRotate(const Ptr<Transform>& trans, ModelType type, const DragSetup& setup) {
  if (!trans) return;
  CDragRotate& control = *BrelmTools::GetOrAddComponent<CDragRotate>(trans->object());
  const auto node = [&](const char* name, bool isWanted = true) {
    return isWanted ? BrelmUITools::GetTrans(trans, name) : nullptr;
  };
  if (type == ModelType::Weapon) {
    if (const Ptr<Transform> turned = node("prefabRoot"))
      control.InitWeaponModel(trans, turned, setup.dragBoxRoot, setup.isScale, node("modelItem1", setup.isScale),
                              setup.needDouble, node("modelItem2", setup.needDouble), setup.weaponId, setup.viewId);
  } else if (type != ModelType::Scene) {
    const Ptr<Transform> turned = node("modelRoot") ? node("modelRoot") : node("prefabRoot");
    if (!turned && type == ModelType::Monster) return;
    BrelmTools::SetLocalRotation(turned, {});
    control.InitPlayerModel(trans, turned, "", setup.animList, setup.callback, setup.defaultAniName);
  }
}

/// What it turns is about to go back to the pool.
void Brelm3DUIRenderer::ReleaseDragRotate() {
  if (const Ptr<CDragRotate> control = object() ? object()->component<CDragRotate>() : nullptr) control->Release();
}

// ---- Creations

void Brelm3DUIRenderer::StartCreateProcess(const Ptr<Transform>& binder, const Routine& routine) {
  if (!binder) throw InvalidArgument("A model needs a node to be shown at");
  Ptr<Creator> creator = m_creatorDic.valueOr(binder, nullptr);
  if (creator) {
    if (creator == m_mainCreator) {
      ReleaseDragRotate();
      LeaveStage();
    }
    creator->Interrupt();
  } else {
    creator = m_creatorDic[binder] = make<Creator>(binder);
  }
  if (m_creatorDic.count() == 1) m_mainCreator = creator;
  creator->StartProcess(routine);
}

void Brelm3DUIRenderer::ClearCreator(const Ptr<Transform>& binder) {
  if (const Ptr<Creator>* creator = m_creatorDic.get(binder)) (*creator)->Clear();
}

void Brelm3DUIRenderer::StopCreator(const Ptr<Transform>& binder) {
  if (const Ptr<Creator>* creator = m_creatorDic.get(binder)) (*creator)->StopCreate();
}

void Brelm3DUIRenderer::StopAllCreator() {
  for (const auto& [binder, creator] : m_creatorDic) creator->StopCreate();
}

void Brelm3DUIRenderer::StopLoad(ResType type) {
  for (const auto& [binder, creator] : m_creatorDic) creator->StopLoad(type);
}

void Brelm3DUIRenderer::StopAllLoad() {
  for (const auto& [binder, creator] : m_creatorDic) creator->StopAllLoad();
}

void Brelm3DUIRenderer::RecycleInstanceByType(ResType type) {
  for (const auto& [binder, creator] : m_creatorDic) creator->RecycleInstanceByType(type);
}

void Brelm3DUIRenderer::RecycleAllResInstance() {
  ReleaseDragRotate();
  LeaveStage();
  for (const auto& [binder, creator] : m_creatorDic) creator->RecycleAllInstance();
}

void Brelm3DUIRenderer::ClearModel() {
  ReleaseDragRotate();
  for (const ResType type : kModelTypes) {
    StopLoad(type);
    RecycleInstanceByType(type);
  }
}

void Brelm3DUIRenderer::Dispose() {
  std::exchange(m_oriTexture, {}).Restore();
  Camera::beforeRenderOfAny() = Camera::beforeRenderOfAny().withoutTarget(this);
  ReleaseRenderTexture();
  RevertPrefabRoot();
  StopAllCreator();
  RecycleAllResInstance();
  m_camera = nullptr;
  m_texture = nullptr;
}

void Brelm3DUIRenderer::onDestroy() {
  guard([&] { Dispose(); });
  if (const auto& registry = Brelm3DUIRendererMgr::InstanceIfExists()) registry->OnRendererDestroy(this);
}

}  // namespace brelm
