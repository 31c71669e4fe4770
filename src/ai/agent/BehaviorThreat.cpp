/*
 * Decides whom an agent fights, from a list of enemies with a threat for each. When an actor
 * appears, leaves or changes camp, the agents tell each other, so that they enter and leave one
 * another's lists. Hits and buffs change single entries and may make their source the target at
 * once, while ChooseThreatTarget compares the whole list. Update first drops sources that are
 * gone, then lets the entries age and forces a new choice if the target's entry has lapsed. On
 * compete maps the tree's own rule for cards picks the target instead.
 */
#include "ai/agent/BehaviorThreat.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/containers/ActorViewLists.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {
namespace {

// How long a target that still qualifies is kept before an unforced choice compares the list
// again.
constexpr VInt kThreatRefreshInterval = 5;

bool isCompeteMap() { return CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE); }
bool isCard(const SceneActor& actor) { return actor.GetSceneActorType() == ActorType::Player; }
std::string logIdOf(const SceneActor* actor) { return actor ? concat(actor->m_uniqueID) : "null"; }

/// Of a player's cards only the one that is steered counts in a lockstep battle.
bool isOnTheBench(const SceneActor& actor) {
  return LockStep::IsOn() && isCard(actor) && !CacheLuaVariable::Shared().m_isPeakednessPVP &&
         !BattleTeamMgr::Instance()->CheckIsMainCard(actor.m_SerialID);
}

/// Whether the actor may be listed by others.
bool CheckCanEnterThreat(const SceneActor& actor) {
  // A card needs neither sight nor an agent of its own. Others need both, and their agent's
  // consent.
  if (isCard(actor)) return !isCompeteMap();
  const BrBehaviorTree* agent = AiWorld::AgentOf(&actor);
  return actor.IsInSight() && agent && agent->CanEnterThreat();
}

// Hands tell the threat part and the actor for those that have an agent and are in sight; the rest
// are passed over.
template <class Tell>
void tellThoseInSight(const List<SceneActor*>& actors, Tell tell) {
  for (SceneActor* actor : walk(actors)) {
    BrBehaviorTree* agent = AiWorld::AgentOf(actor);
    if (agent && actor->IsInSight()) tell(agent->BehaviorThreatFunc(), *actor);
  }
}

}  // namespace

// ---- The owner's life

void BehaviorThreat::Init(BrBehaviorTree& agent) {
  // Must come first: the range, the consent and the list below all use the actor, data and tree
  // that it binds.
  BaseBehaviorFunction::Init(agent);
  GenerateMaxActiveAddOffsetDis();
  SetCanEnterThreat();
  // In lockstep the list is filled from the start, since no search among the actors in view makes
  // up for a missing entry later.
  if (!LockStep::IsOn()) return;
  for (SceneActor* enemy : AiWorld::Actors().GetEnemys(m_actor)) {
    if (!CheckCanEnterThreat(*enemy)) continue;
    AddInitThreatInfo(*enemy);
    AiWorld::LogFor(*m_actor, " SearchThreatInfo ", enemy->m_uniqueID);
  }
}

// Wipes the object without telling anyone. Taking the owner off its enemies' lists is the work of
// LeaveListsOf and needs the actor still bound.
void BehaviorThreat::Release() { *this = {}; }

// The answer is stored, so a later change of IgnoreDamage or camp has no effect until this runs
// again.
void BehaviorThreat::SetCanEnterThreat() {
  using enum MonsterTypeEnum;
  constexpr MonsterTypeEnum kThings[] = {Item, InvincibleTrap, RewardBox, Stone, Wind, Drop};
  constexpr CampType kBystanders[] = {CampType::BlueCamp, CampType::WhiteCamp, CampType::DragonCamp};
  const CampType camp = m_actor->attrCompCamp();
  // Once the earlier checks pass, behaviorComponent is used without a test and must exist.
  m_canEnterThreat = !std::ranges::count(kThings, m_md->m_type) && !std::ranges::count(kBystanders, camp) &&
                     m_actor->attributeComponent && !m_actor->attributeComponent->IgnoreDamage && !isCompeteMap() &&
                     !m_actor->behaviorComponent->IsLocalPilot();
  LockStep::Log(m_actor->m_uniqueID, " SetCanEnterThreat ", m_canEnterThreat, " ", camp);
}

void BehaviorThreat::OnActorInst() {
  if (isCompeteMap()) return;
  for (SceneActor* enemy : walk(AiWorld::Actors().GetAllEnemys(m_actor))) {
    if (!enemy->IsInSight() || !enemy->behaviorComponent) continue;
    BrBehaviorTree* agent = AiWorld::AgentOf(enemy);
    // Works in both directions: here the enemy hears of the owner, below the owner lists the
    // enemy. One can happen without the other.
    if (agent && m_canEnterThreat) agent->BehaviorThreatFunc().HandleEnemyInst(m_actor);
    const bool speaksForItself = agent && !enemy->behaviorComponent->IsLocalPilot();
    // An enemy with its own AI decides by its consent; a locally steered card or an actor without
    // an agent must be a player.
    if (speaksForItself ? !agent->CanEnterThreat() : !enemy->m_isPlayer()) continue;
    AddInitThreatInfo(*enemy);
    AiWorld::LogFor(*m_actor, speaksForItself ? " InitThreat1 " : " InitThreat2 ", enemy->m_uniqueID);
  }
}

// Works one way: the enemies hear of the actor, whose own list stays as it is.
void BehaviorThreat::SendThreatToOthers(SceneActor* actor) {
  tellThoseInSight(AiWorld::Actors().GetAllEnemys(actor), [&](BehaviorThreat& threat, const SceneActor& enemy) {
    threat.HandleEnemyInst(actor);
    LockStep::Log(actor->m_uniqueID, " SendThreat enemy:", enemy.m_uniqueID);
  });
}

void BehaviorThreat::OnActorInSight() {
  if (!m_canEnterThreat) return;
  tellThoseInSight(AiWorld::Actors().GetEnemys(m_actor),
                   [&](BehaviorThreat& threat, const SceneActor&) { threat.HandleEnemyInSight(m_actor); });
}

// The owner's list is emptied in any case, but the enemies are told only if the owner was allowed
// on their lists.
void BehaviorThreat::LeaveListsOf(const List<SceneActor*>& enemies) {
  ClearAllThreat();
  if (m_canEnterThreat)
    tellThoseInSight(enemies, [&](BehaviorThreat& threat, const SceneActor&) { threat.HandleEnemyUnInst(m_actor); });
}

void BehaviorThreat::OnActorUnInst() { LeaveListsOf(AiWorld::Actors().GetEnemys(m_actor)); }

void BehaviorThreat::OnChangeCamp(int oldCamp) {
  // The enemies of the old camp hold the owner, so they are the ones to ask. This must precede
  // SetCanEnterThreat, which overwrites the consent under which the owner was listed.
  LeaveListsOf(AiWorld::Actors().GetEnemys(static_cast<CampType>(oldCamp)));
  SetCanEnterThreat();
  OnActorInst();
}

// ---- The list

const TargetThreat* BehaviorThreat::ThreatOf(const SceneActor* actor) const {
  for (const TargetThreat& entry : m_targetsThreatInfo) {
    // An entry whose actor is gone holds null, so without the first test a null argument would
    // find it. The pointer returned is good until the list changes.
    if (actor && entry.m_actor.get() == actor) return &entry;
  }
  return nullptr;
}

BehaviorThreat::EThreatState BehaviorThreat::GetThreatInfoIndexByActor(SceneActor* actor) const {
  return ThreatOf(actor) ? EThreatState::Target : EThreatState::None;
}

void BehaviorThreat::AddInitThreatInfo(SceneActor& actor) {
  // Outside lockstep normal monsters get no entry in advance; GetTargetFromDefaultThreatList finds
  // them when the list yields nobody.
  if (!ThreatOf(&actor) && (LockStep::IsOn() || !TargetThreat::IsNormalMonster(actor)))
    AddThreatTarget({actor, *m_actor});
}

// Does not look for duplicates; the callers check first that the source has no entry.
void BehaviorThreat::AddThreatTarget(const TargetThreat& entry) {
  m_targetsThreatInfo.add(entry);
  LockStep::Log(m_actor->m_uniqueID, " AddThreatTarget target:", entry.m_actor->m_uniqueID);
}

void BehaviorThreat::RemoveThreatInfo(SceneActor* actor) {
  // With null this removes the entries whose actor no longer exists.
  m_targetsThreatInfo.removeIf([actor](const TargetThreat& entry) { return entry.m_actor.get() == actor; });
}

/// A card that no AI steers has nobody to take it off its enemies' lists.
void BehaviorThreat::DropDestroyedSources() { RemoveThreatInfo(nullptr); }

void BehaviorThreat::ClearDamageThreat() {
  for (TargetThreat& entry : m_targetsThreatInfo) entry.Clear();
}

void BehaviorThreat::ReplaceThreatTarget(SceneActor* cur, SceneActor* next) {
  if (!ThreatOf(cur) || !next) return Log::error("=======>>>>>     ReplaceThreatTarget fail, no found target");
  // A copy, because removing the entry invalidates the pointer that ThreatOf gave.
  TargetThreat moved = *ThreatOf(cur);
  moved.m_actor = next;
  RemoveThreatInfo(cur);
  // If next was listed already, its own threat is overwritten by the one taken over, not added to
  // it.
  if (TargetThreat* old = Find(next)) {
    *old = moved;
  } else {
    m_targetsThreatInfo.add(moved);
  }
  if (m_bTree->m_target() == cur) m_bTree->SetTarget(next);
}

void BehaviorThreat::Update() {
  // Besides clearing up, this keeps a vanished source, which reads as null, from matching an agent
  // without a target below.
  DropDestroyedSources();
  bool hasTargetLapsed = false;
  for (TargetThreat& entry : m_targetsThreatInfo) {
    if (entry.Update(*m_bTree) && entry.m_actor.get() == m_bTree->m_target()) hasTargetLapsed = true;
  }
  // Waits until the loop is over, because choosing may remove entries from the same list. It is
  // forced, as the refresh interval could otherwise keep the lapsed target.
  if (hasTargetLapsed) ChooseThreatTarget(true);
}

// ---- Hits and buffs

void BehaviorThreat::HandleDamageThreat(SceneActor* attacker, VInt threatCoef, VInt damageValue) {
  if (!attacker || !CheckCanEnterThreat(*attacker)) return;
  // Remembered before the entry is made: a first hit puts the attacker on the list, but a takeover
  // is checked from its next hit on.
  const bool wasListed = ThreatOf(attacker);
  if (!wasListed) AddThreatTarget({*attacker, *m_actor});
  Find(attacker)->AddDamageThreatInfo(damageValue, threatCoef);
  if (wasListed) CheckCanChangeTarget(*attacker);
}

const TargetThreat& BehaviorThreat::GetMaxThreatValueTargetThreat() const {
  // The list must not be empty, or the end would be dereferenced. Among equals the first entry is
  // taken.
  return *std::ranges::max_element(m_targetsThreatInfo, std::less<>(), &TargetThreat::m_threatSum);
}

void BehaviorThreat::ChangeThreatByBuff(SceneActor* source, int changeValue, int effectParam) {
  if (!source) return;
  // Otherwise a source that is gone could be the top that the others are measured against.
  DropDestroyedSources();
  const bool goesToTop = effectParam != 0 && !m_targetsThreatInfo.empty();
  if (TargetThreat* entry = Find(source)) {
    const TargetThreat& top = GetMaxThreatValueTargetThreat();
    // Lifts the source level with the top, and the change then decides the side: with a top of 50
    // and an own threat of 20 it gets 30, then the change.
    if (goesToTop && entry != &top) entry->AddThreatValue(top.m_threatSum() - entry->m_threatSum());
    entry->AddThreatValue(changeValue);
    return CheckNeedChangeTargetByBuff(*source, changeValue);
  }

  // The entry is tried out first and listed only if the checks below let it through.
  TargetThreat entry(*source, *m_actor);
  entry.AddThreatValue(changeValue);
  if (goesToTop) {
    // The change is already in the sum here. With a top of 50 and an entry at 10 after a change of
    // 10, the gap is 40; that and a second 10 are added.
    const VInt gap = GetMaxThreatValueTargetThreat().m_threatSum() - entry.m_threatSum();
    // An entry that stands above the top despite a loss is not listed at all.
    if (gap < VInt::zero && changeValue < 0) return;
    entry.AddThreatValue(VInt::Max(gap, VInt::zero));
    entry.AddThreatValue(changeValue);
  } else if (changeValue <= 0) {
    // Without the lift to the top, a source that would gain nothing is not worth an entry.
    return;
  }
  AddThreatTarget(entry);
  CheckNeedChangeTargetByBuff(*source, changeValue);
}

void BehaviorThreat::CheckNeedChangeTargetByBuff(SceneActor& source, int changeValue) {
  const bool isTarget = m_bTree->m_target() == &source;
  // A gain matters if the source is not yet the target, a loss if it is; the other two cases
  // cannot change who should lead.
  if (changeValue > 0 && !isTarget) CheckCanChangeTarget(source);
  if (changeValue <= 0 && isTarget) ChooseThreatTarget();
}

/// The source takes over when its threat passes the target's by a margin.
void BehaviorThreat::CheckCanChangeTarget(SceneActor& source) {
  const TargetThreat* challenger = ThreatOf(&source);
  if (isCompeteMap() || !challenger) return;
  // This limit holds for stalking monsters too, unlike the one in IsInRange.
  if (ActorBehaviorTools::GetDistanceSqrL(&source, m_actor) > m_maxActiveAddOffsetDisSq) return;
  if (const SceneActor* target = m_bTree->m_target()) {
    const TargetThreat* holder = ThreatOf(target);
    const VInt margin = VInt::One + AiTuning::Thousandths(AiConstant::ThreatChangeFactor);
    // With a factor of 0.2 and a target at 100, the challenger needs more than 120, which stops
    // the target from flipping between near equals. A target without an entry is not replaced
    // here; with no target at all the challenger takes over at once.
    if (!holder || challenger->m_threatSum() <= holder->m_threatSum() * margin) return;
  }
  m_bTree->SetTarget(&source);
}

// ---- The choice

void BehaviorThreat::GenerateMaxActiveAddOffsetDis() {
  const VInt range = m_bTree->m_maxActiveDis() + AiTuning::Thousandths(AiConstant::ThreatRangeOffset);
  // Raw units squared, ready for GetDistanceSqrL. It is computed from the range at this moment and
  // does not follow later changes.
  m_maxActiveAddOffsetDisSq = range.i * range.i;
}

bool BehaviorThreat::CheckTargetDisEnable() const {
  return m_bTree->GetDisTanceToTargetSq() <= m_maxActiveAddOffsetDisSq;
}

/// A stalking monster never loses the scent.
bool BehaviorThreat::IsInRange(int64_t distanceSq) const {
  return m_md->m_slinkMonster || distanceSq <= m_maxActiveAddOffsetDisSq;
}

bool BehaviorThreat::KeepsTarget(const List<SceneActor*>* excluded) const {
  // All four must hold; a target that leaves the range or is excluded is given up even within the
  // interval.
  return m_bTree->TargetExist() && m_nextRefreshTime > m_bTree->m_curTime &&
         IsInRange(m_bTree->GetDisTanceToTargetSq()) && !(excluded && excluded->contains(m_bTree->m_target()));
}

void BehaviorThreat::ChooseThreatTarget(bool force, const List<SceneActor*>* excluded) {
  if (isCompeteMap()) return m_bTree->SetCardCompeteTarget();
  if (!force && KeepsTarget(excluded)) return;
  m_nextRefreshTime = m_bTree->m_curTime + kThreatRefreshInterval;
  // The old target competes afresh and without the margin that CheckCanChangeTarget grants it.
  m_bTree->SetTarget(nullptr);
  // Must come before the search, which dereferences the actor of an entry without a test.
  DropDestroyedSources();

  std::string trace;
  SceneActor* target = GetTargetFromThreatList(excluded, LockStep::IsLogging() ? &trace : nullptr);
  if (!target && !LockStep::IsOn()) target = GetTargetFromDefaultThreatList();
  m_bTree->SetTarget(target);
  if (LockStep::IsLogging()) AiWorld::LogFor(*m_actor, " ThreatTarget target:", logIdOf(target), " ", trace);
}

SceneActor* BehaviorThreat::GetTargetFromThreatList(const List<SceneActor*>* excluded, std::string* log) const {
  SceneActor* best = nullptr;
  VInt bestThreat;
  int64_t bestDistance = INT64_MAX;
  for (const TargetThreat& entry : m_targetsThreatInfo) {
    SceneActor* source = entry.m_actor.get();
    if (isOnTheBench(*source) || !m_bTree->CheckCanBeTarget(*source) || (excluded && excluded->contains(source)))
      continue;
    // Both must agree on whether they can execute logic, or one would fight somebody who does not
    // take part.
    const bool isElsewhere = source->CanExecuteLogic() != m_actor->CanExecuteLogic();
    if (isElsewhere || source->StateType == ActorStateType::Dead || source->IsDead()) {
      if (log) *log += concat("[", source->m_uniqueID, isElsewhere ? ",notInView]" : ",dead]");
      continue;
    }

    const VInt threat = entry.m_threatSum();
    const int64_t distance = ActorBehaviorTools::GetDistanceSqrL(m_actor, source);
    if (log) *log += concat("[", source->m_uniqueID, ",", threat.ToString(), ",", distance, "]");
    if (!best || threat > bestThreat) {
      // A greater threat that is out of range is passed over and the best so far stays.
      if (!IsInRange(distance)) continue;
    } else {
      // The order of the list may differ between the clients of a lockstep battle; the ids do not.
      const bool winsTie = distance == bestDistance && LockStep::IsOn() && source->m_uniqueID < best->m_uniqueID;
      // At equal threat the nearer wins: of two with threat 5 at squared distances 9 and 4 the
      // second is taken. The range needs no check, as the best so far is within it and this one is
      // no farther.
      if (threat < bestThreat || (distance >= bestDistance && !winsTie)) continue;
    }
    best = source;
    bestThreat = threat;
    bestDistance = distance;
  }
  return best;
}

/// Among the small fry in view. The player's allies take the nearest, monsters the first.
SceneActor* BehaviorThreat::GetTargetFromDefaultThreatList() const {
  const CampType camp = m_actor->attrCompCamp();
  const bool isAlly = camp == CampType::GreenCamp && !LockStepRoles::AreCampsRelative();
  SceneActor* best = nullptr;
  VInt bestThreat;
  int64_t bestDistance = INT64_MAX;
  // Searches the actors in view and not the threat list, so enemies without an entry can be found.
  for (const auto& list : AiWorld::Actors().GetInViewActors()) {
    for (BaseSceneActor* inView : list) {
      auto* actor = dynamic_cast<SceneActor*>(inView);
      // Cards are left out, since they are chosen through the threat list.
      if (!actor || actor->attrCompCamp() == camp || isCard(*actor) || !CheckCanEnterThreat(*actor)) continue;
      if (actor->StateType == ActorStateType::Dead || !m_bTree->CheckCanBeTarget(*actor)) continue;
      const VInt threat = TargetThreat::GetNormalMonsterDefaultThreatValue(*actor);
      const int64_t distance = ActorBehaviorTools::GetDistanceSqrL(m_actor, actor);
      const bool isNearer = threat == bestThreat && isAlly && distance < bestDistance;
      // A greater default threat needs the range as well; distance counts between equals alone.
      if (!isNearer && !(threat > bestThreat && IsInRange(distance))) continue;
      best = actor;
      bestThreat = threat;
      bestDistance = distance;
    }
  }
  return best;
}

}  // namespace brelm
