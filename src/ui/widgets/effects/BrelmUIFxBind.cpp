/*
 * Fetches an effect by its path when the object is enabled, and hangs it below.
 */
#include "ui/widgets/effects/BrelmUIFxBind.h"

#include "core/tools/BrelmTools/Scene.h"
#include "core/tools/M2Util.h"

namespace brelm {

void BrelmUIFxBind::onEnable() {
  const auto& find = M2Util::Shared().m_getEffectObjectCb;
  // An effect that still hangs here is kept, so enabling again does not fetch a second one.
  if (m_fxPath.empty() || !find || (m_fxTrans && m_fxTrans->parent() == transform())) return;
  const Ptr<SceneObject> effect = find(m_fxPath);
  if (!effect) return m_fxPath.clear();
  m_fxTrans = effect->transform();
  BrelmTools::SetParentKeepLocalState(m_fxTrans, transform());
  m_fxTrans->setLocalScale(Vector3::one);
  BrelmTools::SetLayerRecursive(m_fxTrans, object()->layer());
}

}  // namespace brelm
