/*
 * Draws the scene as a mirror in the floor would show it and hands the picture to the floor's
 * materials. When the floor is about to be drawn, `onWillBeDrawn` gets a texture and a hidden
 * camera, copies the viewer's settings, lets `PlaneMirror` aim the camera and renders at once, so
 * the picture is ready for the same frame. `Init` must come first, as it supplies the viewer and
 * the renderer. Texture and cameras are kept from frame to frame until `onDisable` gives them up.
 */
#include "view/water/MirrorReflection.h"

#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/SkyBox.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderPropertyIDs.h"
#include "view/water/PlaneMirror.h"

namespace brelm {

namespace {

/// While one lives a mirror is being drawn, with simple shading; mirrors that it sees draw nothing of their own.
struct InsideMirror {
  struct State {
    bool s_InsideRendering = false;
  };
  static bool& IsInside() { return processState<State>().s_InsideRendering; }
  static void Set(bool isInside) {
    IsInside() = isInside;
    Shader::globals().setFloat("_enableSimpleRender", isInside ? 1 : 0);
  }
  InsideMirror() { Set(true); }
  // Sets false and not the former value, which is enough because `onWillBeDrawn` makes no second
  // one while one lives.
  ~InsideMirror() { Set(false); }
};

}  // namespace

void MirrorReflection::Init(const Ptr<Camera>& camera) {
  m_Camera = camera;
  m_Renderer = object()->component<Renderer>();
}

void MirrorReflection::onWillBeDrawn(const Ptr<Camera>&) {
  constexpr uint32_t kWaterLayer = 1u << 4;
  // The last condition ends a recursion: rendering the mirror camera can bring this call to other
  // floors, or to this one again.
  if (!m_Camera || !m_Renderer || !m_Renderer->enabled() || !m_Renderer->sharedMaterial() || InsideMirror::IsInside())
    return;

  const Ptr<Camera> mirror = CreateMirrorObjects(m_Camera);
  UpdateCameraModes(*m_Camera, *mirror);
  PlaneMirror::Aim(*mirror, *m_Camera, *transform(), m_ClipPlaneOffset);
  // Takes bit 4 out of whatever layers were chosen: 0xffffffff becomes 0xffffffef.
  mirror->cullingMask = m_ReflectLayers & ~kWaterLayer;
  mirror->target = m_ReflectionTexture;
  {
    // Both objects change global state that must hold for this one rendering alone. The block ends
    // their lives before anything else is drawn.
    const InsideMirror inside;
    const PlaneMirror::Drawing mirrored(m_DisablePixelLights);
    mirror->render();
  }
  mirror->transform()->setPosition(m_Camera->transform()->position());

  // Shared materials are written directly, so other objects that use them get these values too.
  for (const Ptr<Material>& material : m_Renderer->sharedMaterials()) {
    if (!material) continue;
    if (material->hasProperty(ShaderPropertyIDs::ReflectionTex))
      material->setTexture(ShaderPropertyIDs::ReflectionTex, m_ReflectionTexture);
    material->setFloat("_AlphaExp", m_ShadowAlphaExp);
    material->setFloat("_ShadowExp", m_ShadowColorExp);
  }
}

Ptr<Camera> MirrorReflection::CreateMirrorObjects(const Ptr<Camera>& viewer) {
  // The texture is square, so its width is enough to notice a new `m_TextureSize`. The old one is
  // given back before another is taken.
  if (!m_ReflectionTexture || m_ReflectionTexture->width() != m_TextureSize) {
    PlaneMirror::ReleaseTexture(m_ReflectionTexture);
    m_ReflectionTexture = RenderTexture::temporary(m_TextureSize, m_TextureSize, 16);
    m_ReflectionTexture->setName(concat("__MirrorReflection", object()->instanceId()));
  }
  Ptr<Camera>& mirror = m_ReflectionCameras[viewer];
  if (!mirror) {
    mirror = PlaneMirror::CreateCamera(
        concat("Mirror Refl Camera id", object()->instanceId(), " for ", viewer->object()->instanceId()), *transform());
    // `UpdateCameraModes` uses this component without asking whether it is there.
    mirror->object()->addComponent<SkyBox>();
  }
  return mirror;
}

// Runs before each rendering, so changes to the viewer show in the next picture. A viewer that
// clears to the sky but has no `SkyBox`, or one without a material, turns the mirror's own off.
void MirrorReflection::UpdateCameraModes(const Camera& source, Camera& destination) {
  destination.clearMode = source.clearMode;
  destination.background = source.background;
  if (source.clearMode == Camera::ClearMode::Sky) {
    const Ptr<SkyBox> sky = source.object()->component<SkyBox>(), own = destination.object()->component<SkyBox>();
    own->material = sky ? sky->material : nullptr;
    own->setEnabled(own->material != nullptr);
  }
  destination.far = source.far;
  destination.near = source.near;
  destination.orthographic = source.orthographic;
  destination.fieldOfView = source.fieldOfView;
  destination.orthographicSize = source.orthographicSize;
  destination.setAspect(source.aspect());
}

void MirrorReflection::onDisable() {
  // The materials are shared with other floors, which must not show what the pool's next user draws.
  for (const Ptr<Material>& material : m_Renderer ? m_Renderer->sharedMaterials() : List<Ptr<Material>>()) {
    // Compares first, because another floor may have put its own texture into a shared material by
    // now. This has to happen before `ReleaseTexture`, which sets the member to null.
    if (material && m_ReflectionTexture &&
        material->getTexture(ShaderPropertyIDs::ReflectionTex) == m_ReflectionTexture)
      material->setTexture(ShaderPropertyIDs::ReflectionTex, nullptr);
  }
  PlaneMirror::ReleaseTexture(m_ReflectionTexture);
  for (auto& [viewer, mirror] : m_ReflectionCameras) PlaneMirror::DestroyCamera(mirror);
  m_ReflectionCameras.clear();
}

}  // namespace brelm
