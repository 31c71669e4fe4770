/*
 * Finds a camera, a batch and the flares below its object, then switches between those flares and
 * fades them. Waking publishes the component through Instance(), and Init fills the pointers and
 * the list that the other methods work on, so before it they find nothing to change. The noted
 * index and two flags let an unforced repeat pass without touching the scene.
 */
#include "view/lighting/rigs/LensFlareSetUpController.h"

#include "core/settings/LayerConstants.h"
#include "engine/effects/LensFlare.h"
#include "engine/effects/LensFlareBatch.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Ptr<LensFlareSetUpController>& LensFlareSetUpController::Instance() {
  return processState<Ptr<LensFlareSetUpController>>();
}

void LensFlareSetUpController::onWake() { Instance() = this; }

void LensFlareSetUpController::onDestroy() {
  // A later controller may already have put itself here, and the end of the older one must not
  // clear that entry.
  if (Instance().identity() == this) Instance() = nullptr;
}

void LensFlareSetUpController::Init() {
  m_lensFlareCamera = object()->componentInChildren<Camera>(true);
  m_lensFlareBatch = object()->componentInChildren<LensFlareBatch>(true);
  m_lensFlares = object()->componentsInChildren<LensFlare>(true);

  const int layer = LayerConstants::HeadName();
  if (m_lensFlareCamera) m_lensFlareCamera->cullingMask = Layers::mask({"3DName"});
  if (m_lensFlareBatch) m_lensFlareBatch->object()->setLayer(layer);
  for (const Ptr<LensFlare>& flare : m_lensFlares) {
    flare->object()->setLayer(layer);
    flare->limitsDistance = false;
  }
  if (!m_lensFlares.empty()) {
    if (const Ptr<Transform>& holder = m_lensFlares[0]->transform()->parent()) holder->object()->setLayer(layer);
  }
  // Forced, because the index is compared with itself here and would otherwise count as unchanged.
  ShowEffectNum(m_curWorkIndex, true);
  OpenEffect(true, true);
}

void LensFlareSetUpController::ShowEffectNum(int index, bool force) {
  // The index is stored before the range check: with three flares, 5 is noted and the flare shown
  // before stays. -1 passes the check and matches no i, which turns them all off.
  if (std::exchange(m_curWorkIndex, index) == index && !force) return;
  if (index >= m_lensFlares.count()) return;
  for (int i = 0; i < m_lensFlares.count(); ++i) m_lensFlares[i]->object()->setActive(i == index);
}

void LensFlareSetUpController::OpenEffect(bool open, bool forceRefresh) {
  if (std::exchange(m_enabled, open) != open) object()->setActive(open);
  if (open && forceRefresh && m_lensFlareBatch) m_lensFlareBatch->refresh();
}

void LensFlareSetUpController::OpenFlareCamera(bool enabled) {
  if (m_lensFlareCamera && std::exchange(m_cameraEnabled, enabled) != enabled) m_lensFlareCamera->setEnabled(enabled);
}

void LensFlareSetUpController::SetFlareAlpha(float alpha) {
  if (!m_lensFlareBatch || !m_lensFlareBatch->sharedMaterial()) return;
  OpenFlareCamera(alpha > 0);
  if (alpha > 0) m_lensFlareBatch->material()->setFloat("_Alpha", alpha);
}

void LensFlareSetUpController::TestEffect() {
  // With three flares the index runs 0, 1, 2, -1 and then 0 again.
  ShowEffectNum(m_curWorkIndex < m_lensFlares.count() - 1 ? m_curWorkIndex + 1 : -1, false);
}

}  // namespace brelm
