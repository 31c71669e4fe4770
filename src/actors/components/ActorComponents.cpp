#include "actors/components/ActorComponents.h"

#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/FollowComponent.h"
#include "actors/states/ActorStateType.h"
#include "engine/base/TypeRegistry.h"

namespace brelm {

void registerActorComponents() {
  using Move = ActorMoveComponent;
  TypeBuilder<Move>("ActorMoveComponent")
      .method("GetPosition", &Move::GetPosition)
      .method("SetPostion", &Move::SetPostion, true)
      .method("SetForword", &Move::SetForword)
      .method("CalculateNavPath", &Move::CalculateNavPath);

  TypeBuilder<FollowComponent>("FollowComponent").base<Component>();

  TypeBuilder<ActorStateType> states("ActorStateType");
  int bit = 0;
  for (const char* name :
       {"Idle", "Move", "Skill", "Damage", "Dead", "Appear", "UnControl", "Victory", "Revive", "Zipline", "Fail",
        "Sightseeing", "Collapse", "Climb", "Block", "RollUp", "Jump", "Compete"}) {
    states.constant(name, 1 << bit++);
  }
  states.constant("Count", ActorStateType::Count).constant("All", ActorStateType::All);
}

}  // namespace brelm
