/*
 * Supplies the water's shaders with the depth of the scene in the way that the shared setting asks
 * for. For `customCamera` it renders depth into a texture as large as the viewer's picture; for
 * the other methods it just switches the keywords and the grab of the post effects. `Render` calls
 * `InitResource` before `Draw`, which relies on the camera, shader and texture being there. These
 * are kept between frames until `Clear`.
 */
#include "view/water/WaterDepthRender.h"

#include "core/settings/LayerConstants.h"
#include "core/tools/M2Util.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Transform.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"
#include "view/water/PlaneMirror.h"

namespace brelm {

void WaterDepthRender::Render(const WaterRenderer& water, const Ptr<Camera>& cam) {
  using Method = WaterRenderer::RenderDepthMethod;
  const Method method = WaterRenderer::Shared().CurRenderDepthMethod;
  if (!cam) return;
  if (method == Method::customCamera) {
    // The camera is asked for first: another one has another size, and the texture would be made anew for each.
    if (cam != Camera::main() || !InitResource(*cam)) return;
    Draw(*cam);
    water.SetTexture(ShaderPropertyIDs::CustomCameraDepthTex, m_depthTexture);
  }
  PostEffectsBehaviour::Shared().DoGrabSceneTexture = method != Method::none;
  water.SetKeyword(ShaderKeywords::UseDepth_On, method != Method::none);
  // With `none` this keyword keeps its old value, as `UseDepth_On` is already off.
  if (method != Method::none) water.SetKeyword(ShaderKeywords::UseCustomDepth, method == Method::customCamera);
}

// `InitResource` copies the settings only when it makes the camera, so whatever may change from
// frame to frame is taken over here.
void WaterDepthRender::Draw(const Camera& cam) {
  m_depthCamera->transform()->setPosition(cam.transform()->position());
  m_depthCamera->transform()->setRotation(cam.transform()->rotation());
  m_depthCamera->fieldOfView = cam.fieldOfView;
  m_depthCamera->near = cam.near;
  m_depthCamera->far = cam.far;
  m_depthCamera->renderWith(m_depthShader, "RenderType");
}

// Makes only what is missing or no longer fits, and is called before each drawing. After a failure
// it returns false, and the next call tries again.
bool WaterDepthRender::InitResource(const Camera& cam) {
  if (!m_depthShader) m_depthShader = M2Util::FindShader("Unlit/CustomDepthOnly");
  if (!m_depthShader) {
    Log::error("don't find 'Unlit/CustomDepthOnly' shader");
    return false;
  }

  // A view without area still gets a texture of 1 by 1.
  const int width = std::max(cam.pixelWidth(), 1), height = std::max(cam.pixelHeight(), 1);
  if (!m_depthTexture || m_depthTexture->width() != width || m_depthTexture->height() != height) {
    PlaneMirror::ReleaseTexture(m_depthTexture);
    m_depthTexture = RenderTexture::temporary(width, height, 16, PixelFormat::Depth);
    m_depthTexture->setName("_CustomCameraDepthTexture");
  }
  if (!m_depthTexture->create()) {
    Log::error("create depth texture failed!");
    return false;
  }

  if (!m_depthCamera) {
    m_depthCamera = PlaneMirror::CreateCamera("_depthCameraGO", *cam.transform());
    // The copy must come first, or it would overwrite the mask and the other settings below.
    m_depthCamera->copySettings(cam);
    m_depthCamera->occlusionCulling = false;
    m_depthCamera->cullingMask = Layers::mask({"TransparentFX"});
    m_depthCamera->depthTextures = Camera::NoDepth;
    m_depthCamera->depthTarget = nullptr;
  }
  // Set on every call, because the texture may have been replaced above while the camera stayed.
  m_depthCamera->target = m_depthTexture;
  return true;
}

// The materials let go of the texture before it returns to the pool. The grab flag is shared, so
// it goes off for every water; one that is still drawn sets it again in `Render`.
void WaterDepthRender::Clear(const WaterRenderer& water) {
  water.SetKeyword(ShaderKeywords::UseDepth_On, false);
  water.SetKeyword(ShaderKeywords::UseCustomDepth, false);
  water.SetTexture(ShaderPropertyIDs::CustomCameraDepthTex, nullptr);
  PlaneMirror::DestroyCamera(m_depthCamera);
  PlaneMirror::ReleaseTexture(m_depthTexture);
  m_depthShader = nullptr;
  PostEffectsBehaviour::Shared().DoGrabSceneTexture = false;
}

}  // namespace brelm
