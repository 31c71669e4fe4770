/*
 * Draws a source camera's view once more, through a replacement shader, into a texture of the
 * owner's. Init builds a separate camera, RenderBeforeUse lines it up with the source and draws,
 * and Clear destroys it. The two derived kinds differ in how they look up the shader, in
 * background and in culling. The component at the end works apart from them and sets the depth
 * flags of the camera on its own object.
 */
#include "view/passes/DepthCameras.h"

#include "core/tools/M2Util.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

// Named in full because a destructor does not reach a derived override: that part of the object is
// already gone.
DepthCameraBase::~DepthCameraBase() { DepthCameraBase::Clear(); }

bool DepthCameraBase::Init(const Setup& setup, Ptr<Shader> (*findShader)(const std::string&)) {
  // Runs before the checks, so a failed Init also leaves the earlier camera gone. The call is
  // virtual and uses the kind's own way of clearing.
  Clear();
  if (!setup.source || !setup.texture || setup.shaderName.empty()) {
    Log::error("CustomDepthCamera: invalid init parameters!");
    return false;
  }
  m_depthShader = findShader(setup.shaderName);
  if (!m_depthShader) {
    Log::error("CustomDepthCamera: don't find shader: " + setup.shaderName);
    return false;
  }

  m_replaceTag = setup.replaceTag;
  m_orgCamera = setup.source;
  m_depthCamera = SceneObject::create("_CustomDepthCameraGO")->addComponent<Camera>();
  // It stays switched off because RenderBeforeUse draws it by hand.
  m_depthCamera->setEnabled(false);
  // The copy comes before the settings below, which replace parts of it; copied later, it would
  // overwrite them.
  m_depthCamera->copySettings(*setup.source);
  m_depthCamera->occlusionCulling = setup.occlusionCulling;
  m_depthCamera->cullingMask = setup.cullingMask;
  m_depthCamera->depth = setup.depth;
  m_depthCamera->depthTextures = Camera::NoDepth;
  m_depthCamera->clearMode = Camera::ClearMode::Color;
  m_depthCamera->background = setup.background;
  m_depthCamera->target = setup.texture;
  m_depthCamera->depthTarget = nullptr;
  return true;
}

void DepthCameraBase::SetRenderTexture(const Ptr<RenderTexture>& texture) {
  if (m_depthCamera) m_depthCamera->target = texture;
}

void DepthCameraBase::SetCullingMask(uint32_t mask) {
  if (m_depthCamera) m_depthCamera->cullingMask = mask;
}

void DepthCameraBase::RenderBeforeUse() {
  if (!m_depthCamera || !m_orgCamera) return;
  m_depthCamera->transform()->setPosition(m_orgCamera->transform()->position());
  m_depthCamera->transform()->setRotation(m_orgCamera->transform()->rotation());
  // Read afresh at each drawing, so a zoom of the source after Init is followed.
  m_depthCamera->fieldOfView = m_orgCamera->fieldOfView;
  m_depthCamera->renderWith(m_depthShader, m_replaceTag);
}

void DepthCameraBase::Clear() {
  if (m_depthCamera) destroy(m_depthCamera->object());
  // With the pointers empty, a second Clear finds nothing to destroy and RenderBeforeUse returns
  // at once.
  m_depthCamera = m_orgCamera = nullptr;
  m_depthShader = nullptr;
}

// ---- The two kinds

bool CustomDepthCamera::Init(const Ptr<Camera>& source, const Ptr<RenderTexture>& texture,
                             const std::string& shaderName, const std::string& replaceTag, uint32_t cullingMask, bool,
                             float cameraDepth) {
  // The occlusion argument is ignored, hence unnamed: false is passed whatever the caller says.
  return DepthCameraBase::Init({source, texture, shaderName, replaceTag, cullingMask, false, cameraDepth, Color::black},
                               &M2Util::FindShader);
}

void CustomDepthCamera::RenderBeforeUse() {
  if (!m_depthCamera || !m_orgCamera) return;
  // The clip distances must be set before the base method, which draws.
  m_depthCamera->near = m_orgCamera->near;
  m_depthCamera->far = m_orgCamera->far;
  DepthCameraBase::RenderBeforeUse();
}

void CustomDepthCamera::Clear() {
  // The owner's texture is detached before the camera that draws into it is destroyed.
  SetRenderTexture(nullptr);
  if (m_depthCamera) destroyNow(m_depthCamera->object());
  DepthCameraBase::Clear();
}

bool CustomDepthNormalCamera::Init(const Ptr<Camera>& source, const Ptr<RenderTexture>& texture,
                                   const std::string& shaderName, const std::string& replaceTag, uint32_t cullingMask,
                                   bool occlusionCulling, float cameraDepth) {
  return DepthCameraBase::Init(
      {source, texture, shaderName, replaceTag, cullingMask, occlusionCulling, cameraDepth, Color::white},
      &Shader::find);
}

// ---- The engine's own depth

void EnableDepthInForwardCamera::onEnable() { object()->component<Camera>()->depthTextures |= Camera::Depth; }
// Assigns where onEnable adds, so from the first frame on other depth flags are dropped, even if
// something sets them again.
void EnableDepthInForwardCamera::onFrame() { object()->component<Camera>()->depthTextures = Camera::Depth; }

}  // namespace brelm
