#pragma once
#include "Ground.h"

namespace engine {
class TreeAgent;
class TreeInstance;
}  // namespace engine

namespace brelm {

/// Trees that are ready for an agent, for each AI number. The tree runtime takes them from here and gives them back.
class BehaviorTreeObjectPool {
 public:
  /// How many free trees a number keeps; half as many are made ahead.
  static constexpr int m_eliteCacheLimit = 10, m_monsterCacheLimit = 50;

  /// Creates the number's pool, or fills it again after `Clear`. Its first limit stays.
  static void InitPool(int aiNumber, bool elite);
  /// None when the number has no pool or no template.
  static Ptr<TreeInstance> Get(TreeAgent& agent);
  static void Return(const Ptr<TreeInstance>& tree);
  static void Clear();
  static int FreeCount(int aiNumber);

 private:
  struct BehaviorTreePool {
    int m_cacheLimit = 0;
    bool m_hasInit = false;
    List<Ptr<TreeInstance>> m_objectStack;
  };
  struct State {
    OrderedMap<int, BehaviorTreePool> m_behaviorTreeDic;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
