#include "view/camera/effects/CameraEffect.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "tools/PerfDebugTool.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {

namespace {

constexpr int kTalkAperture = 30018, kMaxOccluders = 10, kOccluderTestInterval = 5;
/// Of a body's height.
constexpr float kChest = 0.5f, kHead = 0.9f;

Ptr<ColorAdjustModel> colorAdjustOf(const Ptr<Camera>& camera) {
  const Ptr<PostEffectsBehaviour> driver = camera ? camera->object()->component<PostEffectsBehaviour>() : nullptr;
  return driver && driver->profile ? driver->profile->colorAdjust : nullptr;
}

Vector3 correctionOf(const ColorAdjustModel& model) {
  return {model.settings.brightness, model.settings.saturation, model.settings.contrast};
}

}  // namespace

void CameraEffect::Init() {
  using Parameter = const Ptr<Object>&;
  m_Camera = object()->componentInChildren<Camera>();
  if (m_Camera) m_Camera->cullingMask |= 1u << LayerConstants::SafeArea();
  RefreshQualitySet();
  if (std::exchange(m_isInit, true)) return;

  const auto on = [this](EEventType event, auto handler) { EventSys::AddHandler(event, weakly(this, handler)); };
  on(EEventType::RadialBlur, [this](Parameter type, Parameter entry) {
    const auto* blur = dynamic_cast<CameraRadialBlur*>(entry.raw());
    if (blur && !CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
      HandleCameraRadialBlur(static_cast<RadialBlurType>(toInt64(type)), *blur);
  });
  on(EEventType::CameraGray, [this](Parameter gray, Parameter) {
    if (gray && !CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) HandleCameraGray(isTrue(gray));
  });
  on(EEventType::ScreenCorrectEffect, [this](Parameter list, Parameter) {
    const List<float> values = holds<List<float>>(list) ? unbox<List<float>>(list) : List<float>();
    if (values.count() >= 5) HandleScreenCorrect(values[0], values[1], values[2], values[3], values[4] > 0);
  });
  on(EEventType::SwitchCameraEventTarget, [this](Parameter actor, Parameter talks) {
    if (auto* partner = dynamic_cast<SceneActor*>(actor.raw()); partner && partner->viewComponent) target = partner;
    HandleCameraDOF(isTrue(talks));
  });
}

void CameraEffect::onStart() {
  if (!m_isInit) Init();
  CheckTarget();
}

void CameraEffect::onDestroy() {
  PostEffectsBehaviour::HandleDOF(false, 0, true, DepthOfFieldModel::KernelSize::Small, 0);
  HandleCameraGray(false);
  EventSys::RemoveHander(this);
}

void CameraEffect::onLateFrame() {
  if (!CheckTarget() || !m_Camera || !m_Camera->enabled()) return;
  if (Clock::frameCount() % kOccluderTestInterval == 0) HandleRaysHitAlpha();
  UpdateScreenCorrect();
}

bool CameraEffect::RefreshQualitySet() {
  using enum CameraEffectType;
  const PerfDebugTool::State& debug = PerfDebugTool::Shared();
  const auto allows = &QualitySys::CheckEnableCameraEffect;
  return PostEffectsBehaviour::IsLoaded() &&
         PostEffectsBehaviour::SwithPostEffects({.bloom = allows(CameraEffectType::Bloom) && debug.SEnableBloom,
                                                 .skin = allows(Skin) && debug.SEnableSkin,
                                                 .ambientOcclusion = allows(AO),
                                                 .sunShafts = allows(SunShaft) && debug.SEnableSunShaft,
                                                 .lensFlare = allows(LightFlare) && debug.SEnableSunShaft});
}

bool CameraEffect::CheckTarget() {
  if (target && target->viewComponent && target->viewComponent->m_isShow && target->StateType != 0) return true;
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  target = hero && hero->viewComponent ? hero : nullptr;
  return bool(target);
}

void CameraEffect::HandleCameraDOF(bool enable) {
  // It costs about what bloom does.
  if (enable && !QualitySys::CheckEnableCameraEffect(CameraEffectType::Bloom)) return;
  const float distance =
      target && target->gameObject() && m_Camera ? m_Camera->worldToScreen(target->GetPosition()).z : 2;
  PostEffectsBehaviour::HandleDOF(enable, ConstantsData::GetValue(kTalkAperture), true,
                                  DepthOfFieldModel::KernelSize::Small, distance);
}

void CameraEffect::HandleCameraGray(bool gray) { PostEffectsBehaviour::HandleScreenGray(gray); }

void CameraEffect::HandleCameraRadialBlur(RadialBlurType type, const CameraRadialBlur& blur) {
  if (!QualitySys::CheckEnableCameraEffect(CameraEffectType::RadiaBlur)) return;
  PostEffectsBehaviour::HandleRadialBlur(type, blur.maxBlurDist, (blur.m_time.y - blur.m_time.x).scalar(), 0.1f,
                                         blur.strength, blur.trans);
}

void CameraEffect::HandleScreenCorrect(float brightness, float saturation, float contrast, float fadeTime,
                                       bool fadingClose) {
  const Ptr<ColorAdjustModel> model = colorAdjustOf(m_Camera);
  if (!model) return;
  model->isEnabled = true;
  const Vector3 goal(brightness, saturation, contrast);
  m_fade = Fade{goal, fadeTime > 0 ? (goal - correctionOf(*model)) / fadeTime : Vector3::zero, fadeTime, fadingClose};
}

void CameraEffect::UpdateScreenCorrect() {
  const Ptr<ColorAdjustModel> model = m_fade ? colorAdjustOf(m_Camera) : nullptr;
  if (!model) return;
  const bool ends = (m_fade->timeLeft -= Clock::delta()) < 0;
  const Vector3 values = ends ? m_fade->goal : correctionOf(*model) + m_fade->speed * Clock::delta();
  model->settings.setColorCorrect = !(ends && m_fade->closes);
  model->settings.brightness = values.x;
  model->settings.saturation = values.y;
  model->settings.contrast = values.z;
  if (ends) m_fade.reset();
}

// ---- What hides the hero

void CameraEffect::HandleRaysHitAlpha() {
  const ActorMainModelComponent& body = *target->viewComponent->m_mainModelComponent;
  if (!body.m_mainModelTrans) return;
  const Vector3 foot = body.m_mainModelTrans->position(), eye = transform()->position();
  const Vector3 up = Vector3::up * body.height.scalar();
  List<Vector3> aims = {foot + up * kChest, foot + up * kHead};
  // A rider's body begins at the saddle, and his horse stands below it.
  if (target->viewComponent->m_isOnMount()) aims.add(target->GetPosition() + up * kChest);
  List<Ptr<SceneObject>> occluders, freed;
  for (const Vector3& aim : aims) {
    const Vector3 way = (aim - eye).normalized(), start = eye - way * 5;
    for (const PhysicsHit& hit : PhysicsQuery::rayAll({start, way}, Vector3::distance(start, aim), {}, kMaxOccluders)) {
      if (hit.collider->object()->tag() == OccluderTag) occluders.add(hit.collider->object());
    }
  }
  for (const Ptr<SceneObject>& occluder : occluders) SetCurrentObjectMaterial(occluder);
  for (const auto& [occluder, shader] : alphaHideDic) {
    if (!occluders.contains(occluder)) freed.add(occluder);
  }
  for (const Ptr<SceneObject>& occluder : freed) ResetCurrentObjectMaterial(occluder);
}

void CameraEffect::SetCurrentObjectMaterial(const Ptr<SceneObject>& occluder) {
  const Ptr<Renderer> renderer = occluder->componentInChildren<Renderer>();
  if (!renderer || alphaHideDic.contains(occluder) || !renderer->material()) return;
  alphaHideDic[occluder] = renderer->material()->shader();
  const Ptr<Shader> seeThrough = MaterialLoadManager::Instance()->FindShader(ShaderConstant::AlphaHideShader);
  for (const Ptr<Material>& material : renderer->materials()) {
    const Ptr<Texture> texture = material ? material->getTexture(ShaderPropertyIDs::MainTex) : nullptr;
    if (!texture || !seeThrough) continue;
    material->setShader(seeThrough);
    material->setTexture(ShaderPropertyIDs::MainTex1, texture);
  }
}

void CameraEffect::ResetCurrentObjectMaterial(const Ptr<SceneObject>& occluder) {
  const Ptr<Shader> shader = alphaHideDic[occluder];
  alphaHideDic.remove(occluder);
  const Ptr<Renderer> renderer = occluder ? occluder->componentInChildren<Renderer>() : nullptr;
  if (!renderer) return;
  for (const Ptr<Material>& material : renderer->materials()) {
    if (material) material->setShader(shader);
  }
}

}  // namespace brelm
