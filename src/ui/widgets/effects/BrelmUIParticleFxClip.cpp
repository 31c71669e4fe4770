/*
 * Cuts an effect to a rate by setting shader values on all materials below the object. `SetRate`
 * collects the materials at its first effective call and then writes the values; `onFrame` writes
 * them again when the object has moved or changed its scale, since the cut is given in world
 * coordinates.
 */
#include "ui/widgets/effects/BrelmUIParticleFxClip.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"

namespace brelm {

// The start value -1 differs from every clamped rate, so even a first rate of 0 gets through. A
// rate given while the object is asleep is not remembered.
void BrelmUIParticleFxClip::SetRate(float rate) {
  // A copy of a tree is given the rate of its original while its renderers have no materials yet.
  if (object()->isAsleep() || clamp01(rate) == m_clipValue) return;
  Init();
  m_clipValue = clamp01(rate);
  SetClipValue(m_clipValue);
}

void BrelmUIParticleFxClip::Init() {
  if (m_materialList) return;
  m_materialList.emplace();
  for (const auto& renderer : object()->componentsInChildren<Renderer>(true))
    m_materialList->add(renderer->materials());
}

// The size is scaled to the world and centred on the position. At (0, 0) with the scale 0.01, a
// size of 100 by 100 and the rate 0.25 give (-0.5, -0.5, 0.5, -0.25): only the top edge follows
// the rate.
Vector4 BrelmUIParticleFxClip::GetClipRect(const Transform& trans, float width, float height, float rate) const {
  if (m_clipType != BrelmUIParticleFxClipType::BOTTOM_TO_TOP) return {-1, -1, 1, 1};
  const Vector2 size = Vector2::scale({width, height}, trans.scale().xy()), min = trans.position().xy() - size / 2;
  return {min.x, min.y, min.x + size.x, min.y + size.y * rate};
}

void BrelmUIParticleFxClip::SetClipValue(float rate) const {
  if (!m_materialList) return;
  ShaderValues values;
  // The shader gets the enumerator's number, 0 or 1, so the order in `BrelmUIParticleFxClipType`
  // matters.
  values.setInt("_ClipType", static_cast<int>(m_clipType));
  if (m_clipType == BrelmUIParticleFxClipType::RADIAL) {
    // The rate becomes degrees: 0.25 gives 90.
    values.setFloat("_ClipRadial", rate * 360);
    values.setVector("_RadialCenter", Vector4(transform()->position()));
  } else {
    values.setVector("_ClipRect", GetClipRect(*transform(), m_size.x, m_size.y, rate));
  }
  for (const auto& materials : *m_materialList) {
    for (int i = 0; i < materials.count(); ++i) {
      if (materials[i]) {
        materials[i]->setAll(values);
      } else {
        Log::error(concat(object()->name(), " , materials is null, index : ", i));
      }
    }
  }
}

void BrelmUIParticleFxClip::onFrame() {
  if (m_clipValue < 0 || (transform()->position() == m_pos && transform()->scale() == m_scale)) return;
  // Particles that are in the air would stay behind.
  const Ptr<Transform> parent = transform()->parent();
  // Switching the parent off and on starts its effects anew at the new place. This also touches
  // everything else under that parent.
  BrelmTools::SetActive(parent, false);
  BrelmTools::SetActive(parent, true);
  SetClipValue(m_clipValue);
  m_pos = transform()->position();
  m_scale = transform()->scale();
}

}  // namespace brelm
