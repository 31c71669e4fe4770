/*
 * Drives the screen effects of one camera, from the texture the scene is drawn into to the final
 * picture. Enabled drivers form a list whose last one is active; the static functions change that
 * driver's profile or read its target. onWake builds the effect stack and its helpers, onFrame
 * fits the target and moves the radial blur, onBeforeRender prepares decals, depth pictures and
 * command buffers, and onImagePass applies skin, FXAA, blur and the stack in that order. Without a
 * camera or profile there is no stack, and pictures are copied through unchanged.
 */
#include "view/post/PostEffectsBehaviour.h"

#include "engine/device/DeviceFacts.h"
#include "engine/device/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "view/camera/Scene3DUICamera.h"
#include "view/passes/DecalRenderer.h"
#include "view/passes/FXAA.h"
#include "view/post/CombinedEffects.h"
#include "view/post/DepthPictures.h"
#include "view/post/DummyBlurComponent.h"
#include "view/post/DummyMotionBlurComponent.h"
#include "view/post/PostShaders.h"
#include "view/post/SkinRender.h"
#include "view/quality/ResolutionSys.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {
namespace {

/// In the order in which they were switched on.
List<Ptr<PostEffectsBehaviour>>& enabledDrivers() { return processState<List<Ptr<PostEffectsBehaviour>>>(); }

// None either when no driver is enabled or when the active one has no profile, so callers need a
// single check.
Ptr<PostEffectsProfile> activeProfile() {
  const auto driver = PostEffectsBehaviour::GetActivePostEffects();
  return driver ? driver->profile : nullptr;
}

}  // namespace

// The driver enabled last wins. With A and then B enabled, B is active, and once B is disabled A
// is active again.
Ptr<PostEffectsBehaviour> PostEffectsBehaviour::GetActivePostEffects() {
  return enabledDrivers().empty() ? nullptr : enabledDrivers().back();
}

// ---- Effects

bool PostEffectsBehaviour::SwithPostEffects(const PostEffectsProfile::Switches& switches) {
  const auto profile = activeProfile();
  if (!profile) return false;
  profile->switches = switches;
  profile->bloom->isEnabled = switches.bloom;
  profile->depthNormals->isEnabled = switches.ambientOcclusion;
  profile->sunShaft->isEnabled = switches.sunShafts;
  profile->toneMapping->isEnabled = switches.colorGrading;
  return true;
}

void PostEffectsBehaviour::HandleDOF(bool enable, float aperture, bool useCameraFov,
                                     DepthOfFieldModel::KernelSize kernelSize, float focusDistance) {
  const auto profile = activeProfile();
  if (!profile) return;
  DepthOfFieldModel& model = *profile->depthOfField;
  // The values below are stored even when the effect is switched off.
  model.isEnabled = enable;
  model.aperture = aperture;
  model.useCameraFov = useCameraFov;
  model.kernelSize = kernelSize;
  model.focusDistance = focusDistance;
}

void PostEffectsBehaviour::HandleRadialBlur(RadialBlurType type, float maxBlurDist, float rampUpTime,
                                            float rampDownTime, float strength, const Ptr<Transform>& centre) {
  // A driver that woke without a camera or profile has no motion blur component, so the call is
  // dropped.
  if (const auto driver = GetActivePostEffects(); driver && driver->motionBlurComponent)
    driver->motionBlurComponent->SetBlurState(type, maxBlurDist, rampUpTime, rampDownTime, strength, centre);
}

void PostEffectsBehaviour::HandleScreenGray(bool gray) {
  const auto profile = activeProfile();
  if (!profile) return;
  ColorAdjustModel& model = *profile->colorAdjust;
  model.settings.setGray = gray;
  // Colour correction shares this model, so taking the grey away leaves the model enabled while
  // the correction is still set.
  model.isEnabled = gray || model.settings.setColorCorrect;
}

// ---- The scene's target

Ptr<SceneColorDepthRT> PostEffectsBehaviour::GetRenderTexture() {
  const auto driver = GetActivePostEffects();
  return driver ? driver->m_target.Textures() : nullptr;
}

int PostEffectsBehaviour::SceneRTWidth() {
  const auto textures = GetRenderTexture();
  // Without a target the scene is as large as the screen.
  return textures ? textures->gammaRT->width() : DeviceFacts::current().screenWidth;
}

int PostEffectsBehaviour::SceneRTHeight() {
  const auto textures = GetRenderTexture();
  return textures ? textures->gammaRT->height() : DeviceFacts::current().screenHeight;
}

void PostEffectsBehaviour::SetNeedSceneRT(bool need) {
  m_needSceneRT = need;
  // A disabled driver only keeps the wish; onEnable fits the target later.
  if (isActive()) FitTarget();
}

Ptr<RenderTexture> PostEffectsBehaviour::GetRenderRT() const {
  return m_target.Textures() ? m_target.Textures()->gammaRT : nullptr;
}

void PostEffectsBehaviour::FitTarget() {
  if (!m_camera) return;
  const DeviceFacts& device = DeviceFacts::current();
  // The driver's own texture does not count as elsewhere. Otherwise a camera already drawing into
  // it would lose it at the next fit.
  const bool drawsElsewhere = m_camera->target && m_camera->target != GetRenderRT();
  if (!drawsElsewhere && (m_needSceneRT || device.isMobile())) {
    // The chosen resolution falls back to the screen's size, and at least one pixel is kept each
    // way should zero or less be stored.
    m_target.Fit(m_camera, std::max(Preferences::integer(ResolutionSys::WidthKey, device.screenWidth), 1),
                 std::max(Preferences::integer(ResolutionSys::HeightKey, device.screenHeight), 1));
  } else {
    m_target.Drop(m_camera);
  }
  // An older driver that is still enabled fits its own target too, but must not overwrite what the
  // active one has published.
  if (GetActivePostEffects() == this) Publish();
}

void PostEffectsBehaviour::Publish() const { Scene3DUICamera::Shared() = {m_target.Textures(), m_camera}; }

// ---- Life

void PostEffectsBehaviour::onWake() {
  m_camera = object()->component<Camera>();
  // Leaving here keeps the stack and all helpers null together, which is why the other methods
  // test for them.
  if (!m_camera || !profile) return;
  PostShaders::Load();
  m_stack = make<PostEffectStack>(m_camera, PostShaders::Combined);
  m_stack->add(make<DepthOfFieldComponent>(), profile->depthOfField);
  m_stack->add(make<SunShaftComponent>(), profile->sunShaft);
  m_stack->add(make<Bloom>(), profile->bloom);
  m_stack->add(make<ToneMappingComponent>(), profile->toneMapping);
  m_stack->add(make<ColorAdjustComponent>(), profile->colorAdjust);
  m_depthPictures = make<DepthPictures>(m_camera, profile);
  // Both blurs take their materials and camera from the stack's context, so the stack has to exist
  // first.
  dummyBlurComponent = make<DummyBlurComponent>(m_stack->context(), profile->blur);
  motionBlurComponent = make<DummyMotionBlurComponent>(m_stack->context(), profile->radialBlur);
}

void PostEffectsBehaviour::onEnable() {
  // The driver must be in the list before the fit, since FitTarget publishes only for the active
  // one.
  enabledDrivers().add(this);
  FitTarget();
}

void PostEffectsBehaviour::onFrame() {
  TryReleaseDelayDestroyRTs();
  // Fitting in every frame picks up a changed resolution, or a camera that was given another
  // target.
  FitTarget();
  if (motionBlurComponent) motionBlurComponent->UpdateProcess();
}

void PostEffectsBehaviour::onDisable() {
  // Leaving the list first makes GetActivePostEffects below find the remaining driver instead of
  // this one.
  enabledDrivers().remove(this);
  m_target.Drop(m_camera);
  GrabScene(false);
  if (m_depthPictures) m_depthPictures->Clear();
  if (motionBlurComponent) motionBlurComponent->Disable();
  if (dummyBlurComponent) dummyBlurComponent->Release();
  // The camera draws on without effects, and the names must follow it to the screen.
  Publish();
  // The last call to Publish stands, so a remaining driver replaces the names that this one has
  // just set.
  if (const auto next = GetActivePostEffects()) next->Publish();
}

void PostEffectsBehaviour::onDestroy() {
  DecalRenderer::Instance().Close();
  if (m_stack) m_stack->dispose();
  // Without a driver nobody would come for them.
  if (!IsLoaded()) ReleaseDelayDestroyRTs();
}

// ---- Drawing

void PostEffectsBehaviour::onBeforeRender() {
  // The depth pictures and the motion blur are made along with the stack, so this check covers
  // them too.
  if (!m_stack) return;
  if (DecalRenderer& decals = DecalRenderer::Instance(); decals.active()) decals.RenderDecals(m_camera);
  Shader::globals().setFloat(ShaderPropertyIDs::EnableFxaa, FXAA::Shared().FxaaEnabled ? 1 : 0);
  m_depthPictures->Render();
  // The buffer is built anew before each render, so changes of the switch, the ratio or the
  // camera's size take effect at once.
  GrabScene(Shared().DoGrabSceneTexture);
  // No source means that the blur works on what the camera itself has drawn.
  motionBlurComponent->Attach(nullptr);
  if (profile && profile->switches.skin) SkinRender::PreRender();
}

void PostEffectsBehaviour::GrabScene(bool isWanted) {
  // The old buffer has to leave the camera before the pointer is dropped, or it would go on
  // copying beside the new one.
  if (m_grab && m_camera) m_camera->removeBuffer(Camera::Event::AfterOpaque, m_grab);
  m_grab = nullptr;
  if (!isWanted) return;
  const PropertyId copy = "_GrabSceneTexture";
  const auto share = [](int pixels) {
    // A ratio of 0.5 makes 1080 pixels 540. The floor of 1 keeps a very small ratio from asking
    // for an empty texture.
    return std::max(truncateTo<int>(static_cast<float>(pixels) * Shared().GrabSceneResRatio), 1);
  };
  m_grab = make<CommandBuffer>("Grab Scene");
  m_grab->takeTemporary(copy, share(m_camera->pixelWidth()), share(m_camera->pixelHeight()));
  m_grab->blit(nullptr, copy);
  // The copy is published inside the buffer, so the name is set after the opaque things are drawn
  // and before the transparent ones that may read it.
  m_grab->setGlobalTexture(copy, copy);
  m_camera->addBuffer(Camera::Event::AfterOpaque, m_grab);
}

void PostEffectsBehaviour::onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) {
  if (!m_stack) return Graphics::blit(source, destination);
  Ptr<RenderTexture> withSkin;
  if (profile && profile->switches.skin) {
    // The skin renderer is made only when a profile first asks for skin, and is kept afterwards.
    if (!m_skinRender) (m_skinRender = make<SkinRender>())->Init(m_camera);
    withSkin = m_skinRender->Render(source, *m_stack->context());
  }
  const Ptr<RenderTexture>& picture = withSkin ? withSkin : source;
  // Source and destination are the same, so the steps below read the smoothed picture.
  FXAA::DoFxaa(picture, picture, /*isUI=*/false);
  // While the blur is off its Render hands back the picture itself, so the stack reads the right
  // input either way.
  m_stack->render(dummyBlurComponent->Render(picture), destination);
  // The texture is given back only now because the blur and the stack have been reading it.
  RenderTexture::giveBack(withSkin);
}

}  // namespace brelm
