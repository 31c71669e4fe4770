/*
 * Keeps two sets of marching lists: one list for each queue id, and merged lists under a key made
 * of the bits of their queue ids. A member's index in a list is its place, with 0 as the leader,
 * and leaving moves up those behind. A leader switches its queue into and out of marching, and
 * QueueStateMove turns places into slots around it. Update joins formations whose leaders come
 * close; from then on the merged list decides place and leader, while the members stay listed in
 * their own queues too.
 */
#include "ai/MonsterQueueManager.h"

#include "actors/SceneActor.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "core/time/LockStep.h"

namespace brelm {
namespace {

/// Queues with higher ids march alone.
constexpr int kQueueIDLimit = 32;
// Squared raw VInt units, to compare with squared distances without taking a root.
constexpr int64_t kMergeDistanceSq = VInt(5).i * VInt(5).i;

// Ids 1 to 31 take the bit of their number and 32 wraps to bit 0. Id 31 sets the sign bit, so a
// key can be negative.
constexpr int queueBit(int queueID) { return static_cast<int>(1u << (queueID & 31)); }
// The range check must come first: id 33 would wrap to bit 1 and pass for id 1.
constexpr bool keyHolds(int key, int queueID) {
  return queueID >= 1 && queueID <= kQueueIDLimit && (key & queueBit(queueID)) != 0;
}
int queueIDOf(const BrBehaviorTree& agent) { return agent.m_monsterData->m_queueID; }

/// Tells those behind it their new places.
void leaveFormation(MonsterQueueManager::Agents* members, BrBehaviorTree& agent, void (BrBehaviorTree::*moveUp)(int)) {
  // A missing list and an agent that is not in it both give -1 and change nothing. When place 2 of
  // five leaves, the former 3 and 4 are told 2 and 3.
  const int index = members ? members->indexOf(&agent) : -1;
  if (index < 0) return;
  members->removeAt(index);
  for (int i = index; i < members->count(); ++i) ((*members)[i]->*moveUp)(i);
}

}  // namespace

void MonsterQueueManager::Init() {
  m_queueSpeedAddLimit = AiTuning::Thousandths(AiConstant::QueueSpeedLimit);
  m_QueueLinesNum = {AiTuning::Number(AiConstant::QueueFourInARow), AiTuning::Number(AiConstant::QueueFiveInARow)};
}

void MonsterQueueManager::Release() {
  m_queueDic.clear();
  m_combineQueueDic.clear();
}

// ---- Members

int MonsterQueueManager::AddQueueActor(BrBehaviorTree& agent, int queueID) {
  // The 0 returned here is also a leader's place, so the answer alone does not tell whether the
  // agent was listed.
  if (queueID < 1) return 0;
  Agents& queue = m_queueDic[queueID];
  if (!queue.contains(&agent)) queue.add(&agent);
  return queue.indexOf(&agent);
}

// The place is the count before the agent is added: joining seven members gives it place 7.
void MonsterQueueManager::CheckCombinStateInSight(BrBehaviorTree& agent) {
  for (auto& [key, members] : m_combineQueueDic) {
    if (!keyHolds(key, queueIDOf(agent))) continue;
    agent.SetCombineQueueInfo(members.count(), key);
    return members.add(&agent);
  }
}

// The agent can stand in its own queue and in a merged list, so it leaves both. A queue that
// becomes empty keeps its entry in m_queueDic.
void MonsterQueueManager::RemoveQueueActor(BrBehaviorTree& agent, int queueID) {
  if (queueID < 1) return;
  leaveFormation(m_queueDic.get(queueID), agent, &BrBehaviorTree::ChangeQueueIndex);
  for (auto& [key, members] : m_combineQueueDic) {
    leaveFormation(&members, agent, &BrBehaviorTree::ChangeCombineQueueIndex);
    // Its key would claim these queue ids on the next map.
    if (members.empty()) m_combineQueueDic.remove(key);
  }
}

bool MonsterQueueManager::HasCombineQueue(const BrBehaviorTree& agent) const {
  return HasCombineQueue(queueIDOf(agent));
}

bool MonsterQueueManager::HasCombineQueue(int queueID) const {
  for (const auto& [key, members] : m_combineQueueDic) {
    if (keyHolds(key, queueID)) return true;
  }
  return false;
}

// The index belongs to the list that is returned, and it is set even when that list is null.
const MonsterQueueManager::Agents* MonsterQueueManager::GetQueueActors(const BrBehaviorTree& agent, int& index) const {
  const bool isCombined = HasCombineQueue(agent);
  index = isCombined ? agent.m_combineQueueIndex : agent.m_queueIndex;
  return isCombined ? m_combineQueueDic.get(agent.m_combinQueueId) : m_queueDic.get(queueIDOf(agent));
}

// One row ahead is one row length less in the index: with three to a row, place 4 follows place 1,
// and places 0 to 2 follow nobody.
SceneActor* MonsterQueueManager::GetFololwActor(const BrBehaviorTree& agent) const {
  int index = 0;
  const Agents* members = GetQueueActors(agent, index);
  const int ahead = members ? index - GetQueueLines(members->count()) : -1;
  return ahead < 0 ? nullptr : (*members)[ahead]->m_actor;
}

// ---- Marching

bool MonsterQueueManager::CheckCanEnterQueueState(BrBehaviorTree& agent) {
  const Agents* queue = m_queueDic.get(queueIDOf(agent));
  if (!queue || agent.m_monsterData->m_quality >= Constants::ELITE_MIN_QULITY) return false;
  if (LockStep::IsOn() || agent.m_queueIndex != 0) return false;

  // One member that has come into a band of the ring is enough to end the march for its whole
  // queue.
  const auto hasArrived = [](BrBehaviorTree* member) { return member->CurAIPosType() != AIPosType::OutSide; };
  const bool marches = agent.m_target() && agent.m_target()->m_isHero() && std::ranges::none_of(*queue, hasArrived);
  ChangeQueueState(agent, marches);
  return marches;
}

// Stopping also dissolves the merged formation. The other queues in it are not told here, so while
// their leaders still march, Update can list them singly and merge them again.
void MonsterQueueManager::ChangeQueueState(BrBehaviorTree& agent, bool state) {
  const Agents* queue = m_queueDic.get(queueIDOf(agent));
  if (agent.m_queueState == state || agent.m_queueIndex != 0 || !queue) return;
  for (BrBehaviorTree* member : *queue) member->ChangeQueueState(state);
  if (!state) m_combineQueueDic.remove(agent.m_combinQueueId);
}

// The larger limit is tested first, and both are exclusive: a count equal to a limit still gets
// the shorter row.
int MonsterQueueManager::GetQueueLines(int count) const {
  return VInt(count) > m_QueueLinesNum.y ? 5 : VInt(count) > m_QueueLinesNum.x ? 4 : 3;
}

VInt3 MonsterQueueManager::GetQueuePos(const BrBehaviorTree& agent, SceneActor* leader, int count, int index) const {
  if (!leader) return agent.m_actor->GetLogicPosition();
  const int lines = GetQueueLines(count), row = index / lines, column = index % lines;
  // Columns 0 to 4 become 0, -1, 1, -2 and 2, where negative is the leader's left.
  const int lateral = column % 2 == 0 ? column / 2 : -(column / 2 + 1);
  // Row 0 lies 1.5 ahead, row 1 lies 0.5 ahead and row 2 lies 0.5 behind. With three to a row,
  // place 4 is row 1, column 1: half a unit ahead and one to the left.
  return leader->GetLogicPosition() - leader->GetLogicForward() * (static_cast<float>(row) - 1.5f) +
         leader->GetLogicRight() * VInt(lateral);
}

void MonsterQueueManager::QueueStateMove(BrBehaviorTree& agent) {
  constexpr VInt kStopDistance = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT * VInt::Num0_1;
  int index = 0;
  const Agents* formation = GetQueueActors(agent, index);
  // In a merged formation the leaders of the other queues have a place above 0 and stop here, so
  // followers get their orders from one leader.
  if (!formation || index != 0) return;
  // The setting counts from normal speed, the addition from zero: a setting of 1.5 allows 0.5
  // more.
  const VInt limit = m_queueSpeedAddLimit - VInt::One;
  for (int i = 1; i < formation->count(); ++i) {
    const BrBehaviorTree& member = *(*formation)[i];
    const VInt3 slot = GetQueuePos(member, agent.m_actor, formation->count(), i);
    // Who lags by more of its own bodies hurries more.
    const VInt body = member.m_monsterData->m_AvoidRadius * VInt::PointFive;
    const VInt lag = VInt3::Distance(slot, member.m_actor->GetLogicPosition());
    // With a body of 0.5 and a lag of 2 the addition is 4 * 0.05 = 0.2, if the limit allows it. A
    // body of zero takes the limit, as it cannot be divided by.
    const VInt speedAdd = body == VInt::zero ? limit : VInt::Min(lag / body * 0.05f, limit);
    ActorBehaviorTools::SetNavState(member.m_actor, slot, EMoveType::Run, speedAdd, kStopDistance);
  }
}

// ---- Merging

void MonsterQueueManager::Update() {
  if (LockStep::IsOn()) return;
  List<Formation> marching;
  for (const auto& [id, members] : m_queueDic) {
    // Emptied queues are still in the map, so the test for members must precede the look at the
    // leader. Queues inside a merged formation are left out, or their members would be listed
    // twice.
    if (!members.empty() && members[0]->m_queueState && !HasCombineQueue(id)) marching.add({id, false, &members});
  }
  for (const auto& [key, members] : m_combineQueueDic) marching.add({key, true, &members});
  for (int i = 1; i < marching.count(); ++i) {
    // The entries point into the maps, and a merge changes m_combineQueueDic, so the pass must end
    // here.
    if (CheckCombineQueues(marching[0], marching[i])) return;
  }
}

bool MonsterQueueManager::CheckCombineQueues(const Formation& first, const Formation& second) {
  for (const Formation& one : {first, second}) {
    // The limit applies to plain ids alone; a merged key is a bit pattern and may well be larger.
    // Both lists must have a leader for what follows.
    if (one.members->empty() || (!one.isCombined && one.id > kQueueIDLimit)) return false;
  }
  BrBehaviorTree &leader1 = *first.members->front(), &leader2 = *second.members->front();
  if (ActorBehaviorTools::GetDistanceSqrL(leader1.m_actor, leader2.m_actor) >= kMergeDistanceSq) return false;
  // The formation whose leader is nearer to its target goes first and provides the common leader.
  const bool isAhead = leader1.GetDisTanceToTargetSq() < leader2.GetDisTanceToTargetSq();
  CombineQueues(isAhead ? first : second, isAhead ? second : first);
  return true;
}

/// Whole rows of the two in turns, as long as both have one; then the rest of each.
void MonsterQueueManager::CombineQueues(const Formation& a, const Formation& b) {
  // The row length is that of the joint formation. With three to a row, seven and four members
  // share one full row: three of a, three of b, then the last four of a and the last one of b.
  const int lines = GetQueueLines(a.members->count() + b.members->count());
  const int rows = std::min(a.members->count(), b.members->count()) / lines;
  // A copy, finished before the old merged lists are removed below, since a.members and b.members
  // may point to those.
  Agents merged;
  for (int row = 0; row < rows; ++row) {
    for (const Agents* from : {a.members, b.members})
      merged.insert(merged.end(), from->begin() + row * lines, from->begin() + (row + 1) * lines);
  }
  for (const Agents* from : {a.members, b.members})
    merged.insert(merged.end(), from->begin() + rows * lines, from->end());

  // Queues 2 and 5 give 4 | 32 = 36. The old keys must go, or two entries would claim the same
  // queues.
  int key = 0;
  for (const Formation& one : {a, b}) {
    key |= one.isCombined ? one.id : queueBit(one.id);
    if (one.isCombined) m_combineQueueDic.remove(one.id);
  }
  // Places are told before the list is moved into the map, because it is not to be read
  // afterwards.
  for (int i = 0; i < merged.count(); ++i) merged[i]->SetCombineQueueInfo(i, key);
  m_combineQueueDic.add(key, std::move(merged));
}

}  // namespace brelm
