#include "map/props/kinds/SceneNavgationBlock.h"

#include "battle/triggers/SceneTriggerComponent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/scene/SceneObject.h"
#include "map/MapPoint.h"

namespace brelm {

void SceneNavgationBlock::OnEnable() {
  SceneProp::OnEnable();
  if (!gameObject()) return;
  m_obstacle = gameObject()->component<NavigationObstacle>();
  PlaceAtPoint();
}

void SceneNavgationBlock::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  m_obstacle = nullptr;
}

void SceneNavgationBlock::OnGameStateChange(const Ptr<GamePassState>& state) {
  if (m_obstacle) m_obstacle->setEnabled(SceneTriggerComponent::ActiveInCurState(m_reqItem->GetState(), state, false));
}

}  // namespace brelm
