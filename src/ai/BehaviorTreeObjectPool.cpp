/*
 * Keeps resting trees in one stack for each AI number, so that agents can reuse them instead of
 * having them built.
 */
#include "ai/BehaviorTreeObjectPool.h"

#include "engine/trees/TreeAgent.h"
#include "engine/trees/TreeRuntime.h"

namespace brelm {

void BehaviorTreeObjectPool::InitPool(int aiNumber, bool elite) {
  auto& pools = Shared().m_behaviorTreeDic;
  pools.add(aiNumber, {elite ? m_eliteCacheLimit : m_monsterCacheLimit});
  BehaviorTreePool& pool = pools.at(aiNumber);
  // A filled pool is left as it is until Clear resets the flag. The limit of 50 makes 25 trees
  // ahead, the elite limit of 10 makes 5.
  if (std::exchange(pool.m_hasInit, true)) return;
  // A number's pool is made before its template is known: the first time nothing comes of this.
  for (int made = 0; made < pool.m_cacheLimit / 2; ++made) {
    const Ptr<TreeInstance> tree = TreeRuntime::get().build(aiNumber);
    if (!tree) break;
    pool.m_objectStack.add(tree);
  }
}

Ptr<TreeInstance> BehaviorTreeObjectPool::Get(TreeAgent& agent) {
  BehaviorTreePool* pool = Shared().m_behaviorTreeDic.get(agent.treeKey);
  if (!pool) return nullptr;
  if (pool->m_objectStack.empty()) return TreeRuntime::get().build(agent.treeKey);
  Ptr<TreeInstance> tree = std::move(pool->m_objectStack.back());
  pool->m_objectStack.pop_back();
  return tree;
}

// With a full stack, such as 10 resting elite trees, the eleventh is dissolved. Otherwise the tree
// is put to rest before it is stacked, since Get hands it out without further preparation.
void BehaviorTreeObjectPool::Return(const Ptr<TreeInstance>& tree) {
  BehaviorTreePool* pool = Shared().m_behaviorTreeDic.get(tree->key());
  if (!pool || pool->m_objectStack.count() >= pool->m_cacheLimit) return TreeRuntime::get().dissolve(tree);
  tree->rest();
  pool->m_objectStack.add(tree);
}

void BehaviorTreeObjectPool::Clear() {
  for (auto& [aiNumber, pool] : Shared().m_behaviorTreeDic) {
    // The stack is emptied before its trees are dissolved. The pool's entry stays, so a tree still
    // in use can come back later.
    for (const Ptr<TreeInstance>& tree : std::exchange(pool.m_objectStack, {})) TreeRuntime::get().dissolve(tree);
    pool.m_hasInit = false;
  }
}

int BehaviorTreeObjectPool::FreeCount(int aiNumber) {
  const BehaviorTreePool* pool = Shared().m_behaviorTreeDic.get(aiNumber);
  return pool ? pool->m_objectStack.count() : 0;
}

}  // namespace brelm
