#include "ui/models/BlurBackgroundRender.h"

#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "resources/textures/TextureManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/post/DummyBlurComponent.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

constexpr int kBlurBegins = 1, kLastBlurEnds = 2;

}  // namespace

void BlurBackgroundRender::onEnable() {
  if (m_isRender) return;
  m_uiRoot = UiRoot::of(transform());
  OnStartRender();
  UiCamera::resizeNotice() += weakly(this, &BlurBackgroundRender::OnChangeSize);
  OnChangeSize();
}

void BlurBackgroundRender::onDisable() {
  if (!m_isRender) return;
  UiCamera::resizeNotice() = UiCamera::resizeNotice().withoutTarget(this);
  OnEndRender();
}

void BlurBackgroundRender::OnStartRender() {
  Shared().m_backgroundRenderList.add(this);
  EventSys::AddEventNow(EEventType::UIBlur, box(kBlurBegins));
  m_isRender = true;
  m_uiTexture = BrelmTools::GetOrAddComponent<UiTexture>(object());
  m_uiTexture->setMainTexture(nullptr);

  const Ptr<PostEffectsBehaviour> effects = PostEffectsBehaviour::GetActivePostEffects();
  if (effects && effects->profile) m_BlurPostprocess = effects->dummyBlurComponent;
  if (m_BlurPostprocess && QualitySys::CheckEnableCameraEffect(CameraEffectType::BlurOptimized))
    m_BlurPostprocess->model->isEnabled = true;
}

void BlurBackgroundRender::OnEndRender() {
  constexpr float kUsualDownsample = 2;
  m_isRender = false;
  if (m_uiTexture) m_uiTexture->setMainTexture(nullptr);
  Shared().m_backgroundRenderList.remove(this);
  if (!Shared().m_backgroundRenderList.empty()) return;

  DummyBlurComponent::Shared().m_DownsampleMax = kUsualDownsample;
  if (m_BlurPostprocess) m_BlurPostprocess->model->isEnabled = false;
  if (EventSys::InstanceIfExists()) EventSys::AddEventNow(EEventType::UIBlur, box(kLastBlurEnds));
}

void BlurBackgroundRender::OnChangeSize() {
  if (!m_uiRoot || !m_uiTexture) return;
  const DeviceFacts& device = DeviceFacts::current();
  const int height = m_uiRoot->activeHeight();
  m_uiTexture->setSize(height * device.screenWidth / std::max(device.screenHeight, 1), height);
}

void BlurBackgroundRender::onLateFrame() {
  if (!m_BlurPostprocess || !m_uiTexture) return;
  const Ptr<RenderTexture> blurred = m_BlurPostprocess->BlurRT();
  if (!blurred || m_uiTexture->mainTexture() == blurred) return;
  m_uiTexture->setEnabled(true);
  m_uiTexture->setMainTexture(blurred);
}

void BlurBackgroundRender::SetTexture() {
  if (!m_uiTexture) return;
  const Ptr<Texture> blurred = m_BlurPostprocess ? m_BlurPostprocess->BlurRT() : nullptr;
  if (!blurred && !isShowBlurBgOnLowPerformanceDevice && IsMainCameraEnabled()) return m_uiTexture->setEnabled(false);
  m_uiTexture->setEnabled(true);
  m_uiTexture->setMainTexture(blurred ? blurred : TextureManager::Instance()->LoadTexture("fade_blur"));
  m_uiTexture->markChanged();
}

bool BlurBackgroundRender::IsMainCameraEnabled() {
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  return camera && camera->cullingMask != 0;
}

}  // namespace brelm
