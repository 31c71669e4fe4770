#pragma once
#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace brelm {

class BrBehaviorTree;
class SceneActor;

/// Lets the monsters of one queue id march in formation while they chase the hero. Only the first of a queue thinks
/// then: its chase steers the others to their slots. Formations that meet merge, row by row in turns. Not in lockstep
/// battles.
///
/// Agents join when they are bound to their actor and leave when they are released.
class MonsterQueueManager : public TCoreSystem<MonsterQueueManager>, public IUpdateable {
 public:
  using Agents = List<BrBehaviorTree*>;

  void Init() override;
  void Release() override;
  /// Merges at most one pair of formations.
  void Update() override;

  /// Answers the member's place. An id below 1 is no queue.
  int AddQueueActor(BrBehaviorTree& agent, int queueID);
  /// A latecomer joins the merged formation that its queue is part of.
  void CheckCombinStateInSight(BrBehaviorTree& agent);
  void RemoveQueueActor(BrBehaviorTree& agent, int queueID);

  /// Asked by a leader: decides whether its queue marches, and makes it so.
  bool CheckCanEnterQueueState(BrBehaviorTree& agent);
  /// For the whole queue; only its leader can.
  void ChangeQueueState(BrBehaviorTree& agent, bool state);
  /// Sends the leader's followers to their slots.
  void QueueStateMove(BrBehaviorTree& agent);

  bool HasCombineQueue(const BrBehaviorTree& agent) const;
  bool HasCombineQueue(int queueID) const;
  /// The formation that the agent marches in, or none, and its place there.
  const Agents* GetQueueActors(const BrBehaviorTree& agent, int& index) const;
  /// Who marches one row ahead in the same column, or none.
  SceneActor* GetFololwActor(const BrBehaviorTree& agent) const;
  /// The first row walks ahead of the leader; columns go from the middle to the left and right in turns.
  VInt3 GetQueuePos(const BrBehaviorTree& agent, SceneActor* leader, int count, int index) const;
  /// Members in a row.
  int GetQueueLines(int count) const;

 private:
  /// One queue, or several that have merged.
  struct Formation {
    /// The queue's id or the merged formation's key.
    int id = 0;
    bool isCombined = false;
    const Agents* members = nullptr;
  };

  bool CheckCombineQueues(const Formation& first, const Formation& second);
  void CombineQueues(const Formation& a, const Formation& b);

  VInt m_queueSpeedAddLimit;
  /// Above so many members a row has four, and five.
  VInt2 m_QueueLinesNum;
  OrderedMap<int, Agents> m_queueDic;
  /// By a key with one bit for each queue.
  OrderedMap<int, Agents> m_combineQueueDic;
};

}  // namespace brelm
