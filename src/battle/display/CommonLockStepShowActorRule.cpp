/*
 * On each update, hands the hero's view position to the scene actors in view so that they refresh
 * their distance; without a hero or in the starting phase it does nothing.
 */
#include "battle/display/CommonLockStepShowActorRule.h"
#include "battle/Fight.h"
#include "engine/base/SharedLogic.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

void CommonLockStepShowActorRule::RefreshActorsDistOnLockStep() {
  // Named, so it lasts until the method returns.
  const SharedLogic::ForTheView onlySeen;
  const SceneActor* hero = Fight::Hero();
  if (!hero || LockStepNetMsgLogic::IsInStartingPhase()) return;
  const Vector3 viewer = hero->GetViewPosition();
  for (const EnumActorViewType type : kLowestFirst) {
    for (BaseSceneActor* actor : walk((*m_ViewTypedActors)[type])) {
      if (auto* one = dynamic_cast<SceneActor*>(actor)) one->RefreshDistSignOnLockStep(viewer);
    }
  }
}

}  // namespace brelm
