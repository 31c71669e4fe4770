/*
 * Has the map's blocked cells worked out anew from the colliders found at waking, each time the
 * object is switched on or off.
 */
#include "map/props/kinds/SceneBlock.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "map/MapDatas.h"

namespace brelm {

void SceneBlock::onWake() {
  m_allColliders = object()->componentsInChildren<Collider>(true);
  for (const auto& collider : m_allColliders) m_collidersEnable.add(collider->enabled());
}

void SceneBlock::RefreshColliderArea() {
  for (const auto& collider : m_allColliders) {
    // The update sees even those that began disabled. Afterwards each gets its first state back by
    // index, so the two lists must keep the same order.
    if (collider) collider->setEnabled(true);
  }
  MapDatas::UpdateColliderAreaDataByColliders(m_allColliders);
  for (int i = 0; i < m_allColliders.count(); ++i) {
    if (m_allColliders[i]) m_allColliders[i]->setEnabled(m_collidersEnable[i]);
  }
}

}  // namespace brelm
