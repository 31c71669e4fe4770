#include "view/lighting/DenseFog.h"

#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void DenseFog::onStart() {
  const DeviceFacts& device = DeviceFacts::current();
  m_maskRenderTexutre = make<RenderTexture>(device.screenWidth / 2, device.screenHeight / 2);
  transform()->child(0)->object()->component<Camera>()->target = m_maskRenderTexutre;
  if (const Ptr<Shader> shader = M2Util::FindShader(M_DENSE_FOG_SHADER)) m_maskMat = make<Material>(shader);
}

void DenseFog::onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) {
  if (m_maskMat) m_maskMat->setTexture("_MaskTex", m_maskRenderTexutre);
  Graphics::blit(source, destination, m_maskMat);
}

}  // namespace brelm
