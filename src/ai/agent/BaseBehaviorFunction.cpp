/*
 * Binds a part to its agent, with shortcuts to actor and monster data, and clears all three on
 * release.
 */
#include "ai/agent/BaseBehaviorFunction.h"

#include "ai/agent/BrBehaviorTree.h"

namespace brelm {

void BaseBehaviorFunction::Init(BrBehaviorTree& agent) {
  m_bTree = &agent;
  m_actor = agent.m_actor;
  m_md = agent.m_monsterData;
}

void BaseBehaviorFunction::Release() {
  m_bTree = nullptr;
  m_actor = nullptr;
  m_md = nullptr;
}

}  // namespace brelm
