/*
 * Registers two component classes, each under a string name and with a chain of fields that pair a
 * string with a pointer to a member.
 */
#include "view/water/Waters.h"

#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/ComponentClass.h"
#include "view/water/MirrorReflection.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

void registerWaters() {
  // String and member pointer are independent: renaming a member stops the compile here, while a
  // mistyped string goes unnoticed. The private members of WaterRenderer cannot be named from this
  // function, so they stay unregistered.
  registerComponent<WaterRenderer>("WaterRenderer")
      .field("handleByTrigger", &WaterRenderer::handleByTrigger)
      .field("reflecTexSize", &WaterRenderer::reflecTexSize)
      .field("reflectClipPlaneOffset", &WaterRenderer::reflectClipPlaneOffset)
      .field("reflectLayers", &WaterRenderer::reflectLayers)
      .field("m_materials", &WaterRenderer::m_materials);
  registerComponent<MirrorReflection>("MirrorReflection")
      .field("m_DisablePixelLights", &MirrorReflection::m_DisablePixelLights)
      .field("m_TextureSize", &MirrorReflection::m_TextureSize)
      .field("m_ClipPlaneOffset", &MirrorReflection::m_ClipPlaneOffset)
      .field("m_ReflectLayers", &MirrorReflection::m_ReflectLayers)
      .field("m_Camera", &MirrorReflection::m_Camera)
      .field("m_ShadowAlphaExp", &MirrorReflection::m_ShadowAlphaExp)
      .field("m_ShadowColorExp", &MirrorReflection::m_ShadowColorExp);
}

}  // namespace brelm
