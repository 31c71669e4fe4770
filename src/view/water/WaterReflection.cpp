/*
 * Renders a mirrored picture of the scene for the water and tells its materials how to lay it on
 * the surface. `Render` turns away all but the main perspective camera, makes sure of texture and
 * camera, aims through `PlaneMirror`, and calls `Draw`. Only then does it switch the keyword on
 * and pass the texture and the projection, so the materials get a finished picture. `Clear` undoes
 * this, and a later `Render` builds everything anew.
 */
#include "view/water/WaterReflection.h"

#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Transform.h"
#include "view/lighting/SceneShaderController.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"
#include "view/water/PlaneMirror.h"

namespace brelm {

namespace {

/// From a point of the water, in its own space without its scale, to where the viewer sees it: 0 to 1.
Matrix4 textureProjection(const Camera& viewer, const Transform& water) {
  // Read from right to left: water to world, world to viewer, viewer to clip space, and then
  // halved and moved by a half, so that -1, 0 and 1 become 0, 0.5 and 1. The viewer's matrices
  // serve for the mirrored picture too, since a point on the mirror is its own image.
  const Vector3 half = Vector3::one / 2;
  return Matrix4::placement(half, Rotation::identity, half) * viewer.projection() * viewer.worldToCamera() *
         Matrix4::placement(water.position(), water.rotation());
}

}  // namespace

void WaterReflection::Render(const WaterRenderer& water, const Ptr<Camera>& cam) {
  if (!cam || cam != Camera::main() || cam->orthographic) return;
  // The keyword goes off on every such call, so a change of method takes effect at the next
  // drawing; texture and camera are kept for a change back.
  if (WaterRenderer::Shared().CurReflectMethod != WaterRenderer::ReflectMethod::realtimeMirror)
    return water.SetKeyword(ShaderKeywords::UseRealReflection_On, false);
  if (!CreateMirrorObjects(water)) return;

  UpdateCameraModes(*cam, *m_reflectCamera);
  PlaneMirror::Aim(*m_reflectCamera, *cam, *water.transform(), water.reflectClipPlaneOffset);
  m_reflectCamera->occlusionCulling = false;
  m_reflectCamera->cullingMask = water.reflectLayers;
  m_reflectCamera->target = m_ReflectionTexture;
  Draw();

  water.SetKeyword(ShaderKeywords::UseRealReflection_On, true);
  water.SetTexture(ShaderPropertyIDs::ReflectionTex, m_ReflectionTexture);
  const Matrix4 projection = textureProjection(*cam, *water.transform());
  for (const Ptr<Material>& material : water.Materials()) {
    if (material) material->setMatrix(ShaderPropertyIDs::ReflectProjMatrix, projection);
  }
}

// Shadows and full shading are global switches, and either may be on or off beforehand. Both are
// noted first and put back afterwards, or the rest of the frame would be drawn with the mirror's
// settings.
void WaterReflection::Draw() {
  const PlaneMirror::Drawing mirrored(true);
  const bool hadShadows = Shader::isKeywordEnabled(ShaderKeywords::CSMShadow_ON);
  const bool wasSimple = SceneShaderController::IsEnableSimpleRender();
  Shader::disableKeyword(ShaderKeywords::CSMShadow_ON);
  SceneShaderController::EnableSimpleRender(true);
  guard([&] { m_reflectCamera->render(); });
  SceneShaderController::EnableSimpleRender(wasSimple);
  Shader::setKeyword(ShaderKeywords::CSMShadow_ON, hadShadows);
}

bool WaterReflection::CreateMirrorObjects(const WaterRenderer& water) {
  const int size = water.reflecTexSize;
  if (!m_ReflectionTexture || m_ReflectionTexture->width() != size) {
    // Checked before the old texture is released, so with a bad size the old one is still held,
    // though nothing is drawn.
    if (size < 1) {
      Log::error("create m_ReflectionTexture faild!");
      return false;
    }
    PlaneMirror::ReleaseTexture(m_ReflectionTexture);
    // Two bytes a pixel in place of four: at 512 by 512 that is 524288 bytes and not 1048576. The
    // short format has no alpha.
    const bool hasShortColors = GraphicsDevice::current().supports(PixelFormat::Rgb565);
    m_ReflectionTexture =
        RenderTexture::temporary(size, size, 16, hasShortColors ? PixelFormat::Rgb565 : PixelFormat::Argb32);
    m_ReflectionTexture->setName("_MirrorReflectionRT");
  }
  if (!m_reflectCamera) m_reflectCamera = PlaneMirror::CreateCamera("waterRefCamera", *water.transform());
  return true;
}

void WaterReflection::UpdateCameraModes(const Camera& source, Camera& destination) {
  destination.far = std::max(0.05f, source.far);
  destination.near = std::max(source.near, 100.f);
  destination.fieldOfView = source.fieldOfView;
  destination.setAspect(source.aspect());
}

void WaterReflection::Clear(const WaterRenderer& water) {
  // The pool's next user would draw on the water.
  water.SetKeyword(ShaderKeywords::UseRealReflection_On, false);
  water.SetTexture(ShaderPropertyIDs::ReflectionTex, nullptr);
  // The camera goes first, as `DestroyCamera` takes the texture off it before the texture returns
  // to the pool.
  PlaneMirror::DestroyCamera(m_reflectCamera);
  PlaneMirror::ReleaseTexture(m_ReflectionTexture);
}

}  // namespace brelm
