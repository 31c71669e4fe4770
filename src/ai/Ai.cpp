/*
 * Tells the engine by name of the tree asset, the AI tasks and the agent component. Scripts that
 * write `m_target` or `m_currentAiStateType` go through the setters given here, while `m_curTime`
 * has none and can only be read.
 */
#include "ai/Ai.h"

#include "ai/BehaviorTreeAsset.h"
#include "ai/agent/BrBehaviorTree.h"
#include "ai/tasks/BrelmTask.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

void registerAi() {
  TypeBuilder<BehaviorTreeAsset>("BehaviorTree").base<Asset>();
  tasks::registerTasks();
  // What the tasks that are scripts need of their agent.
  registerComponent<BrBehaviorTree>("BrBehaviorTree")
      .readOnly("m_curTime", &BrBehaviorTree::m_curTime)
      .property("m_target", &BrBehaviorTree::m_target, &BrBehaviorTree::SetTarget)
      .property("m_currentAiStateType", &BrBehaviorTree::m_currentAiStateType, &BrBehaviorTree::SetCurrentAiStateType)
      .method("GetDisTanceToTarget", &BrBehaviorTree::GetDisTanceToTarget)
      .method("AddSign", &BrBehaviorTree::AddSign);
}

}  // namespace brelm
