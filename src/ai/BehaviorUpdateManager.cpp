/*
 * Spreads the work of the behaviour trees over many frames. AddUpdateObject puts an AI into a
 * waiting table, UpdateReadyStart moves it to an active one, and Update walks that. There Visit
 * runs its frame logic, ticks it when its frame and its type's quota allow, and may then move it
 * between `Low` and `OutSide`. Calls into an AI can remove entries in the middle of a walk, so
 * Drop marks them dead and the code looks at that mark before it goes on. m_normalUpdateNumber
 * must agree with the m_holdsSlot flags, so both change together.
 */
#include "ai/BehaviorUpdateManager.h"

#include <optional>

#include "actors/SceneActor.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiWorld.h"
#include "ai/BehaviorTreeObjectPool.h"
#include "ai/agent/BrBehaviorTree.h"
#include "core/events/EventSys.h"
#include "core/systems/UpdateData.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Scene.h"
#include "engine/trees/TreeRuntime.h"

namespace brelm {
namespace {

struct UpdateTypeData {
  /// Frames between two ticks of one AI.
  int m_interval;
  /// Ticks of this type in one pass.
  int m_limitNum;
};
// Indexed by the update type, so the rows must keep the order of the enum. `Low` ticks 2 a frame
// over 15 frames and so serves 30 AIs. The 0 of `OutView` means no ticks at all, though its frame
// logic still runs.
constexpr UpdateTypeData kTypeDatas[] = {
    {1, INT32_MAX},  // EveryFrame
    {5, 2},          // High
    {15, 2},         // Low
    {150, 0},        // OutView
    {45, 2},         // OutSide
};
constexpr const UpdateTypeData& dataOf(BehaviorUpdateType type) { return kTypeDatas[static_cast<int>(type)]; }

/// As many as the quota of `Low` can serve within its interval.
constexpr int kNormalUpdateLimit =
    dataOf(BehaviorUpdateType::Low).m_interval * dataOf(BehaviorUpdateType::Low).m_limitNum;
// Compared with a squared distance: 25 stands for 5 units.
constexpr float kNormalUpdateDisSqr = 25;
constexpr VInt kStartDelayTime = VInt::One;
constexpr int kStartsInAPass = 2;
constexpr int kAgentObjects = 130;

}  // namespace

struct BehaviorUpdateManager::UpdateObject : Object {
  UpdateObject(int key, BehaviorUpdateType type, IUpdateManagerUpdateable* obj)
      : m_key(key),
        m_data(static_cast<int>(type)),
        m_obj(obj),
        m_component(dynamic_cast<ActorBehaviorComponent*>(obj)) {}

  BehaviorUpdateType Type() const { return static_cast<BehaviorUpdateType>(m_data.m_type); }
  void SetType(BehaviorUpdateType type) { m_data.m_type = static_cast<int>(type); }

  const int m_key;
  UpdateData m_data;
  IUpdateManagerUpdateable* const m_obj;
  /// What is no AI component never starts.
  ActorBehaviorComponent* const m_component;
  // While false, an active entry gets neither frame logic nor ticks.
  bool m_update = true;
  /// Removed; a pass that still has it leaves it alone.
  bool m_isDead = false;
  /// Counted among the regular ones, whatever type it has for the moment.
  bool m_holdsSlot = false;
  // Empty when there is no change to take back.
  std::optional<BehaviorUpdateType> m_typeBefore;
};

BehaviorUpdateManager::BehaviorUpdateManager() = default;
BehaviorUpdateManager::~BehaviorUpdateManager() = default;

void BehaviorUpdateManager::Init() {
  BrBehaviorTree::InitStatic();
  TreeRuntime::get().setPool(
      {&BehaviorTreeObjectPool::InitPool, &BehaviorTreeObjectPool::Get, &BehaviorTreeObjectPool::Return});
  EventSys::AddHandler(EEventType::SetSkillPeerlessPlayState, &SetCanUsePeerless);

  // CreateAIBehavior hangs its objects beneath this root, so it has to exist before the pool makes
  // any.
  m_AIRoot = SceneObject::create("AIRoot");
  m_AIRoot->setTag("AutoAdd");
  SceneSet::keep(m_AIRoot);
  m_AIBehaviorPool =
      std::make_unique<ObjectPool<SceneObject>>(kAgentObjects, kAgentObjects, [this] { return CreateAIBehavior(); });
}

void BehaviorUpdateManager::OnRelease() {
  if (EventSys::InstanceIfExists())
    EventSys::RemoveHandleByEventType(EEventType::SetSkillPeerlessPlayState, &SetCanUsePeerless);
  // The next start may bring other trees under the same numbers.
  BehaviorTreeObjectPool::Clear();
}

void BehaviorUpdateManager::LeaveScene() { BehaviorTreeObjectPool::Clear(); }

void BehaviorUpdateManager::SetCanUsePeerless(const Ptr<Object>& param1, const Ptr<Object>&) {
  // Permission needs a value of exactly 1; no value, or another number, takes it away.
  Shared().canUsePeerless = param1 && toInt64(param1) == 1;
}

Ptr<TreeVariable> BehaviorUpdateManager::FindGlobalVariable(const std::string& name) {
  return TreeRuntime::get().globals().valueOr(name, nullptr);
}

// ---- Agent objects

Ptr<SceneObject> BehaviorUpdateManager::CreateAIBehavior() const {
  const Ptr<SceneObject> object = SceneObject::create("AIBehavior", m_AIRoot->transform());
  object->addComponent<BrBehaviorTree>();
  return object;
}

Ptr<SceneObject> BehaviorUpdateManager::GetBehaviorObject() {
  if (!m_AIBehaviorPool) throw InvalidOperation("The AI has not been initialised");
  return m_AIBehaviorPool->Fetch();
}

void BehaviorUpdateManager::StoreBehaviorObject(const Ptr<SceneObject>& object) {
  if (!object || !m_AIRoot) return;
  // Back beneath the root first, so that a stored object does not stay attached to its last user.
  BrelmTools::SetParent(object->transform(), m_AIRoot->transform());
  m_AIBehaviorPool->Store(object);
}

// ---- Registration

void BehaviorUpdateManager::AddUpdateObject(int key, BehaviorUpdateType type, IUpdateManagerUpdateable* obj,
                                            bool IsAutoBattleCard) {
  // The type later serves as an index into kTypeDatas and m_updatedNum, so a value outside the
  // enum must not get in.
  if (type < BehaviorUpdateType::EveryFrame || type >= BehaviorUpdateType::Num)
    throw InvalidArgument(concat("There is no update type ", type));
  Table& waiting = IsAutoBattleCard ? m_AutoBattleReadyDic : m_readyStartList;
  // Replaces an entry that still waits under this key. One that is already active goes on ticking
  // until Start puts the new one in its place.
  Drop(waiting, key);
  const Ptr<UpdateObject> object = waiting[key] = make<UpdateObject>(key, type, obj);

  if (!LockStep::IsLogging() || !object->m_component) return;
  const SceneActor& actor = *object->m_component->GetOwner();
  LockStep::Log(actor.m_uniqueID, " AddBehavior pos:", actor.GetLogicPosition().GetHashCodeString(),
                " fwd:", actor.GetLogicForward().GetHashCodeString());
}

void BehaviorUpdateManager::RemoveUpdateObject(int key, bool IsAutoBattleCard) {
  Drop(IsAutoBattleCard ? m_AutoBattleReadyDic : m_readyStartList, key);
  Drop(IsAutoBattleCard ? m_AutoBattleUpdateDic : m_updateObjectes, key);
}

// The dead mark reaches a walk that still holds the object, and a slot it held becomes free. Only
// m_updateObjectes has keys in m_canReplaceDic, so dropping from another table must leave that set
// alone.
void BehaviorUpdateManager::Drop(Table& table, int key) {
  const auto entry = table.extract(key);
  if (!entry) return;
  entry.mapped()->m_isDead = true;
  m_normalUpdateNumber -= entry.mapped()->m_holdsSlot;
  if (&table == &m_updateObjectes) m_canReplaceDic.remove(key);
}

void BehaviorUpdateManager::SetUpdataEnable(int key, bool enable, bool isAutoBattle) {
  const Table& table = isAutoBattle ? m_AutoBattleUpdateDic : m_updateObjectes;
  if (const auto found = table.find(key); found != table.end()) found->second->m_update = enable;
}

// The slot stays taken under the new type, so that the way back needs no recount. The key leaves
// m_canReplaceDic, whose members must be of type `Low`. After Low, High, OutView a revert gives
// High, and a second revert does nothing.
void BehaviorUpdateManager::ChangeUpdateType(int key, BehaviorUpdateType type) {
  const auto found = m_updateObjectes.find(key);
  if (found == m_updateObjectes.end()) return;
  m_canReplaceDic.remove(key);
  found->second->m_typeBefore = found->second->Type();
  found->second->SetType(type);
}

void BehaviorUpdateManager::RevertUpdateType(int key) {
  const auto found = m_updateObjectes.find(key);
  if (found == m_updateObjectes.end() || !found->second->m_typeBefore) return;
  m_canReplaceDic.remove(key);
  found->second->SetType(*std::exchange(found->second->m_typeBefore, std::nullopt));
}

// ---- A pass

/// Visits those that are in the table now and still there in their turn, until `visit` says false.
template <class Visitor>
void BehaviorUpdateManager::Walk(const Table& table, Visitor visit) {
  // The list's own references keep an object alive when its visit removes it from the table. The
  // storage is borrowed from m_walked and given back for the next walk.
  List<Ptr<UpdateObject>> objects = std::move(m_walked);
  for (const auto& [key, object] : table) objects.add(object);
  for (const Ptr<UpdateObject>& object : objects) {
    if (!object->m_isDead && !visit(*object)) break;
  }
  objects.clear();
  m_walked = std::move(objects);
}

void BehaviorUpdateManager::Update(VInt deltaTime) {
  UpdateReadyStart();
  // The quotas count anew in each pass.
  m_updatedNum = {};
  const VInt gameTime = AiWorld::Now();
  Walk(m_AutoBattleUpdateDic, [&](UpdateObject& card) {
    // It stands in for the player's hands: in a lockstep battle its choices go round by the server like his.
    const SharedLogic::ForTheView ownChance;
    if (card.m_update) card.m_obj->UpdateFrameLogic(deltaTime, gameTime);
    // Asked again because the frame logic may have paused or removed the card. Cards know no
    // interval and no quota.
    if (card.m_update && !card.m_isDead) card.m_obj->UpdateManagerUpdate(deltaTime);
    return true;
  });
  const int curFrame = LockStep::Frame();
  Walk(m_updateObjectes, [&](UpdateObject& object) {
    if (object.m_update) Visit(object, deltaTime, curFrame, gameTime);
    return true;
  });
}

void BehaviorUpdateManager::UpdateReadyStart() {
  Walk(m_AutoBattleReadyDic, [&](UpdateObject& card) {
    Start(card, m_AutoBattleReadyDic, m_AutoBattleUpdateDic);
    return true;
  });
  int started = 0;
  const VInt now = AiWorld::Now();
  Walk(m_readyStartList, [&](UpdateObject& object) {
    // What is no AI component is never due and stays in the table. With an m_initTime of 10 the
    // start comes once the clock is past 11.
    const bool isDue = object.m_component && object.m_component->m_initTime + kStartDelayTime < now;
    // A start that fails does not use up one of the two that a pass allows.
    if (!isDue || !Start(object, m_readyStartList, m_updateObjectes)) return true;
    object.m_holdsSlot = object.Type() == BehaviorUpdateType::Low;
    // A slot is taken here even when all 30 are gone; the checks after a visit bring the number
    // down again.
    m_normalUpdateNumber += object.m_holdsSlot;
    return ++started < kStartsInAPass;
  });
}

/// One that has no AI is dropped.
bool BehaviorUpdateManager::Start(UpdateObject& object, Table& waiting, Table& active) {
  bool hasAI = false;
  guard([&] { hasAI = object.m_component && object.m_component->InitBehavior(); });
  // InitBehavior may have removed this entry and registered another under the same key, which the
  // erase below would then hit.
  if (object.m_isDead) return false;
  // Erased rather than dropped, since Drop would mark it dead. The walk's list holds it until the
  // active table does.
  waiting.erase(object.m_key);
  if (!hasAI) return false;
  // An older active entry of this key gives up its slot here.
  Drop(active, object.m_key);
  active[object.m_key] = &object;
  return true;
}

void BehaviorUpdateManager::Visit(UpdateObject& object, VInt deltaTime, int curFrame, VInt gameTime) {
  const BehaviorUpdateType type = object.Type();
  object.m_obj->UpdateFrameLogic(deltaTime, gameTime);
  if (object.m_isDead || curFrame < object.m_data.m_nextUpdateFrame) return;

  int& ticks = m_updatedNum[static_cast<size_t>(type)];
  const bool isItsTurn = ticks < dataOf(type).m_limitNum;
  // Two `Low` AIs that tick in frame 100 are due again in 115. A third that is due finds the quota
  // used up and tries again in 101.
  object.m_data.m_nextUpdateFrame = curFrame + (isItsTurn ? dataOf(type).m_interval : 1);
  if (isItsTurn) {
    ++ticks;
    object.m_obj->UpdateManagerUpdate(deltaTime);
  }
  if (object.m_isDead) return;
  if (LockStep::IsOn()) return CheckChangeUpdateTypeLogic(object, curFrame);
  CheckChangeUpdateType(object, curFrame);
}

// ---- Who holds the regular slots

void BehaviorUpdateManager::CheckChangeUpdateTypeLogic(UpdateObject& object, int curFrame) {
  using enum BehaviorUpdateType;
  // Going up needs fewer than 30 taken slots and going down more than 30, so at exactly 30 nobody
  // moves back and forth.
  if (object.Type() == OutSide && m_normalUpdateNumber < kNormalUpdateLimit) {
    Reclassify(object, Low, curFrame);
  } else if (object.Type() == Low && m_normalUpdateNumber > kNormalUpdateLimit) {
    Reclassify(object, OutSide, curFrame);
  }
}

void BehaviorUpdateManager::CheckChangeUpdateType(UpdateObject& object, int curFrame) {
  using enum BehaviorUpdateType;
  const bool isNear = object.m_component->GetOwner()->m_DistHeroSq <= kNormalUpdateDisSqr;
  if (object.Type() == OutSide) {
    if (m_normalUpdateNumber >= kNormalUpdateLimit) {
      if (!isNear || m_canReplaceDic.empty()) return;
      // The lookup relies on Drop and ChangeUpdateType taking their keys out of m_canReplaceDic.
      UpdateObject& far = *m_updateObjectes.at(*m_canReplaceDic.begin());
      m_canReplaceDic.remove(far.m_key);
      // Subtracting the old interval gives the frame from which the far one was waiting: due in
      // 115, it counts from 100 and is now due in 145.
      Reclassify(far, OutSide, far.m_data.m_nextUpdateFrame - dataOf(Low).m_interval);
    }
    Reclassify(object, Low, curFrame);
    if (!isNear) m_canReplaceDic.add(object.m_key);
  } else if (object.Type() == Low) {
    if (isNear) {
      m_canReplaceDic.remove(object.m_key);
    } else if (m_normalUpdateNumber <= kNormalUpdateLimit) {
      // Far holders are listed while the slots suffice. Beyond 30, a far one that is not listed
      // yet falls back to `OutSide`, while near ones keep their slots.
      m_canReplaceDic.add(object.m_key);
    } else if (!m_canReplaceDic.contains(object.m_key)) {
      Reclassify(object, OutSide, curFrame);
    }
  }
}

void BehaviorUpdateManager::Reclassify(UpdateObject& object, BehaviorUpdateType type, int lastFrame) {
  const bool holdsSlot = type == BehaviorUpdateType::Low;
  // The difference of the two flags is 1 for a slot gained, -1 for one given up and 0 for no
  // change.
  m_normalUpdateNumber += holdsSlot - std::exchange(object.m_holdsSlot, holdsSlot);
  object.SetType(type);
  object.m_data.m_nextUpdateFrame = lastFrame + dataOf(type).m_interval;
}

}  // namespace brelm
