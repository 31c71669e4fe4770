/*
 * Keeps two command buffers going, one on the windows' camera that draws the background widgets
 * into a screen texture, and one on the model's camera that copies a slice of it into the view's
 * picture. Record empties and refills both, and m_bUIBgRendered1 tells it whether the texture has
 * had widgets recorded into it. Copying therefore starts one call after the widgets are first
 * recorded. Release undoes all of this but keeps the list of widgets.
 */
#include "ui/models/ModelBackground.h"

#include "core/tools/M2Util.h"
#include "engine/base/Log.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "engine/ui/widgets/UiTexture.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

namespace {

// The buffer is released even if its camera is gone. Both pointers end up null, so a second call
// does nothing and the next Record starts with a new buffer.
void takeBufferOff(Ptr<CommandBuffer>& buffer, Ptr<Camera>& camera, Camera::Event event) {
  if (buffer && camera) camera->removeBuffer(event, buffer);
  if (buffer) buffer->release();
  buffer = nullptr;
  camera = nullptr;
}

Ptr<Material> drawnMaterialOf(const Ptr<UiWidget>& widget) {
  return widget && widget->drawCall() ? widget->drawCall()->sharedMaterial() : nullptr;
}

}  // namespace

ModelBackground::ModelBackground() = default;
ModelBackground::~ModelBackground() = default;

void ModelBackground::Take(const Ptr<Transform>& root) {
  if (!root) return;
  m_UIBGWidgets1 = root->object()->componentsInChildren<UiWidget>();
  m_bgChanging1 = false;
}

// A table that lists nothing leaves both the earlier widgets and a pause as they were.
void ModelBackground::Take(const Ptr<ScriptTable>& extras) {
  const Ptr<ScriptTable> nodes = extras ? extras->findTable("stageBgTrans") : nullptr;
  if (!nodes || nodes->length() == 0) return;
  m_UIBGWidgets1.clear();
  // Script tables count from 1, so the last index is the length itself.
  for (int i = 1; i <= nodes->length(); ++i) {
    const auto node = nodes->get<Ptr<Transform>>(i);
    if (const Ptr<UiWidget> widget = node ? node->object()->component<UiWidget>() : nullptr) m_UIBGWidgets1.add(widget);
  }
  m_bgChanging1 = false;
}

// Forgetting that widgets were drawn keeps the old background from being copied after the next
// Take, until the new widgets have been recorded.
void ModelBackground::Pause() {
  m_bgChanging1 = true;
  m_bUIBgRendered1 = false;
}

// With alpha 0.25, blending gives a quarter of the view and three quarters of the window; covering
// gives 1 times the view and 0 times the window.
void ModelBackground::SetBlending(Material& material, bool covers) {
  constexpr int kZero = 0, kOne = 1, kSourceAlpha = 5, kOneMinusSourceAlpha = 10;
  material.setInt("__SrcBlend", covers ? kOne : kSourceAlpha);
  material.setInt("__DestBlend", covers ? kZero : kOneMinusSourceAlpha);
  material.setInt("_DirectClip", covers ? 1 : 0);
}

void ModelBackground::Record(const Ptr<Camera>& modelCamera, const Ptr<UiTexture>& view,
                             const Ptr<RenderTexture>& picture) {
  // Emptied before any of the checks, because the buffers stay on their cameras and would
  // otherwise repeat the last frame's commands after an early return.
  if (m_RenderBgCB1) m_RenderBgCB1->clear();
  if (m_SliceBlitBGCB1) m_SliceBlitBGCB1->clear();
  const Ptr<Material> shown = drawnMaterialOf(view);
  if (!shown || m_bgChanging1 || !modelCamera || !picture || m_UIBGWidgets1.empty()) return;
  SetBlending(*shown, /*covers=*/false);

  const auto& windows = BrelmWindowMgr::InstanceIfExists();
  const Ptr<Camera> uiCamera = windows ? windows->m_uicamera : nullptr;
  if (!uiCamera || !view->isVisible()) return;
  if (!m_SliceBlitMat1) {
    const Ptr<Shader> shader = M2Util::FindShader("trvn/SliceBlit");
    if (!shader) return Log::error("cann't  find sliceblit shader!");
    m_SliceBlitMat1 = make<Material>(shader);
  }

  // The first call records only the widgets, the second adds the copy and still blends, and from
  // the third on the view covers the window.
  if (m_bUIBgRendered1 && m_SliceBlitBGCB1) SetBlending(*shown, /*covers=*/true);
  if (m_UIcameraBGRT1) RecordCopy(modelCamera, *view, picture, *uiCamera);
  RecordWidgets(uiCamera, *picture);
}

void ModelBackground::RecordCopy(const Ptr<Camera>& modelCamera, const UiTexture& view,
                                 const Ptr<RenderTexture>& picture, const Camera& uiCamera) {
  // The buffer stays with the camera it was first given, so LeaveCamera must come before a change
  // of model camera.
  if (!m_SliceBlitBGCB1) {
    m_SliceBlitBGCB1 = make<CommandBuffer>("_sliceBlitBGCB");
    m_modelCamera = modelCamera;
    modelCamera->addBuffer(Camera::Event::BeforeOpaque, m_SliceBlitBGCB1);
  }
  if (!m_bUIBgRendered1) return;

  const auto share = [](auto part, int whole) { return static_cast<float>(part) / static_cast<float>(whole); };
  const DeviceFacts& device = DeviceFacts::current();
  const Vector3 corner = uiCamera.worldToScreen(view.worldCorners()[0]);
  // Offset and size as shares of the screen: on 1920 by 1080, a corner at (480, 270) and a picture
  // of 960 by 540 give (0.25, 0.25, 0.5, 0.5).
  const Vector4 slice(share(corner.x, device.screenWidth), share(corner.y, device.screenHeight),
                      share(picture->width(), m_UIcameraBGRT1->width()),
                      share(picture->height(), m_UIcameraBGRT1->height()));
  m_SliceBlitMat1->setVector("_sliceParam", m_bForceFullScreenBg1 ? Vector4(0, 0, 1, 1) : slice);
  m_SliceBlitBGCB1->blit(m_UIcameraBGRT1, picture, m_SliceBlitMat1, 0);
}

void ModelBackground::RecordWidgets(const Ptr<Camera>& uiCamera, const RenderTexture& picture) {
  if (!m_UIcameraBGRT1) {
    const DeviceFacts& device = DeviceFacts::current();
    m_UIcameraBGRT1 = RenderTexture::temporary(device.screenWidth, device.screenHeight, 0, picture.format());
    m_UIcameraBGRT1->setName("_uicameraBGRT");
  }
  if (!m_RenderBgCB1) {
    m_RenderBgCB1 = make<CommandBuffer>("_renderUIBgCB");
    m_uiCamera = uiCamera;
    uiCamera->addBuffer(Camera::Event::AfterTransparent, m_RenderBgCB1);
  }

  m_RenderBgCB1->setTarget(m_UIcameraBGRT1);
  // Widgets that have gone since Take must be out before the sort, which dereferences both sides.
  m_UIBGWidgets1.removeIf([](const Ptr<UiWidget>& widget) { return !widget; });
  m_UIBGWidgets1.sort([](const Ptr<UiWidget>& a, const Ptr<UiWidget>& b) { return UiWidget::isDrawnBefore(*a, *b); });
  for (const Ptr<UiWidget>& widget : m_UIBGWidgets1) {
    const Ptr<Material> material = drawnMaterialOf(widget);
    if (!material) continue;
    m_RenderBgCB1->draw(Ptr<Renderer>(widget->drawCall()), material);
    // Set only once something is really drawn; if no widget has a material yet, the copy goes on
    // waiting.
    m_bUIBgRendered1 = true;
  }
}

// The screen texture and its flag stay, so with another camera the next Record can copy straight
// away.
void ModelBackground::LeaveCamera() { takeBufferOff(m_SliceBlitBGCB1, m_modelCamera, Camera::Event::BeforeOpaque); }

void ModelBackground::Release() {
  LeaveCamera();
  takeBufferOff(m_RenderBgCB1, m_uiCamera, Camera::Event::AfterTransparent);
  // The texture goes back only after both buffers that refer to it are off their cameras.
  if (m_UIcameraBGRT1) RenderTexture::giveBack(std::exchange(m_UIcameraBGRT1, nullptr));
  m_bUIBgRendered1 = false;
}

}  // namespace brelm
