#include "actors/creation/ActorBuilders.h"

#include "actors/BaseSceneActor.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "view/camera/shots/MoveCameraEvent.h"

namespace brelm {

const CardBuilder* CardBuilder::GetInstance() {
  static constexpr CardBuilder Self;
  return &Self;
}

void CardBuilder::Build(BaseSceneActor* actor) const {
  const Ptr<SceneObject> model = actor->gameObject();
  model->setTag("Player");
  model->setLayer(LayerConstants::Player());
  if (CacheLuaVariable::GetMapTypeState(MapKind::SINGLEDUNGEON)) {
    const auto agent = BrelmTools::GetOrAddComponent<NavigationAgent>(model);
    agent->avoidsObstacles = false;
    agent->radius = 0.7f;
    agent->setEnabled(false);
  }
  MoveCameraEvent::LoadYunJingTouPrefab();
}

const NPCBuilder* NPCBuilder::GetInstance() {
  static constexpr NPCBuilder Self;
  return &Self;
}

void NPCBuilder::Build(BaseSceneActor* actor) const { actor->gameObject()->setTag("Enemy"); }

}  // namespace brelm
