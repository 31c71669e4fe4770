/*
 * Prepares the requested effects before the camera renders and puts them together in its image
 * pass: skin in a texture of its own, then smooth edges, then one blit in which tone mapping and
 * bloom share a material. The parts are made on demand around one context, which onDestroy lets go
 * last. Four flags hold what this camera asks for; the shared switches can still hold back skin
 * and tone mapping.
 */
#include "view/post/UICameraPostEffects.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "view/camera/Scene3DUICamera.h"
#include "view/passes/FXAA.h"
#include "view/post/CombinedEffects.h"
#include "view/post/DummyMotionBlurComponent.h"
#include "view/post/PostShaders.h"
#include "view/post/SkinRender.h"

namespace brelm {

void UICameraPostEffects::UpdateStatus() {
  setEnabled(m_enableBloom || m_enableSkin || m_enableMotionBlur || m_enableTonemapping);
}

const Ptr<PostEffectContext>& UICameraPostEffects::Context() {
  if (!m_postProcessingContext) {
    // The context's materials are found by shader name, so the shaders are loaded before it
    // exists.
    PostShaders::Load();
    m_postProcessingContext = make<PostEffectContext>(object()->component<Camera>());
  }
  return m_postProcessingContext;
}

// ---- Radial blur

void UICameraPostEffects::SetEnableUIMotionBlur(bool enable) {
  m_enableMotionBlur = enable;
  // The component is kept, so a later blur can start with it again.
  if (!enable && m_dummyMotionBlur) m_dummyMotionBlur->Disable();
  UpdateStatus();
}

void UICameraPostEffects::InitMotionBlur() {
  if (!m_dummyMotionBlur) m_dummyMotionBlur = make<DummyMotionBlurComponent>(Context(), make<DummyMotionBlurModel>());
}

void UICameraPostEffects::EnableMotionBlur(RadialBlurType type, float maxBlurDist, float toMaxTime, float toZeroTime,
                                           float strength, const Ptr<Transform>& target) {
  SetEnableUIMotionBlur(true);
  // The component must exist before SetBlurState is called on it, and a blur that is asked for
  // again reuses it.
  InitMotionBlur();
  m_dummyMotionBlur->SetBlurState(type, maxBlurDist, toMaxTime, toZeroTime, strength, target);
}

void UICameraPostEffects::onFrame() {
  UpdateStatus();
  if (!m_enableMotionBlur || !m_dummyMotionBlur) return;
  // A blur that has run out withdraws its own request, which also disables this component when no
  // other effect is wanted.
  m_dummyMotionBlur->active() ? m_dummyMotionBlur->UpdateProcess() : SetEnableUIMotionBlur(false);
}

// ---- Drawing

void UICameraPostEffects::onBeforeRender() {
  if (!Context()->camera) return;
  if (m_enableMotionBlur && m_dummyMotionBlur) {
    const Ptr<SceneColorDepthRT>& scene = Scene3DUICamera::Shared()._SceneRTGamma;
    m_dummyMotionBlur->Attach(scene ? scene->gammaRT : nullptr);
  }
  if (m_enableSkin) {
    // Init runs once, but width and direction are copied before each picture, so changes to the
    // public fields take effect at once.
    if (!m_skinRender) (m_skinRender = make<SkinRender>())->Init(Context()->camera);
    m_skinRender->sssWidth = skinWidth;
    m_skinRender->lightDir = skinLightDir;
    SkinRender::PreRender();
  }
  if (m_enableBloom) {
    if (!m_bloom) (m_bloom = make<Bloom>())->init(Context(), m_bloomModel = make<BloomModel>());
    m_bloomModel->isEnabled = true;
    m_bloomModel->settings = bloomSettings;
  }
  if (m_enableTonemapping) {
    if (!m_tonemapping)
      (m_tonemapping = make<ToneMappingComponent>())->init(Context(), m_tonemappingModel = make<ToneMappingModel>());
    // The camera's request is not enough: the quality level must allow tone mapping as well.
    m_tonemappingModel->isEnabled = Shared().EnableTonemapping;
    // The whole struct is replaced, so method and exposure return to their defaults, Filmic and 1.
    m_tonemappingModel->settings = {.white = tonemappingWhite, .bias = tonemappingBias};
  }
}

void UICameraPostEffects::onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) {
  PostEffectContext& context = *Context();
  const Ptr<RenderTexture> withSkin =
      m_enableSkin && m_skinRender && Shared().EnableSkin ? m_skinRender->Render(source, context) : nullptr;
  const Ptr<Material> combined =
      m_enableTonemapping || m_enableBloom ? context.materials.get(PostShaders::Combined) : nullptr;
  if (combined) {
    // Keywords are cleared before the two effects prepare the material; doing it later could undo
    // their setup.
    combined->setKeywords({});
    if (m_enableTonemapping && m_tonemapping && m_tonemapping->isActive()) m_tonemapping->prepare(source, combined);
    if (m_enableBloom && m_bloom) m_bloom->prepare(source, combined);
  }
  const Ptr<RenderTexture>& picture = withSkin ? withSkin : source;
  // Edges are smoothed in place: in the skin texture if there is one, otherwise in the source
  // itself.
  FXAA::DoFxaa(picture, picture, /*isUI=*/true);
  // With neither tone mapping nor bloom there is no material, and pass -1 goes with a plain copy.
  Graphics::blit(picture, destination, combined, combined ? 0 : -1);
  RenderTexture::giveBack(withSkin);
  context.textures.releaseAll();
}

void UICameraPostEffects::onDestroy() {
  // The blur was made with the context, so it is switched off while the context's materials still
  // exist.
  if (m_dummyMotionBlur) m_dummyMotionBlur->Disable();
  if (m_postProcessingContext) {
    m_postProcessingContext->materials.dispose();
    m_postProcessingContext->textures.releaseAll();
  }
  m_dummyMotionBlur = nullptr;
  m_skinRender = nullptr;
  m_bloom = m_tonemapping = nullptr;
  m_postProcessingContext = nullptr;
}

}  // namespace brelm
