#include "ai/agent/BrBehaviorTree.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/BehaviorUpdateManager.h"
#include "ai/MonsterQueueManager.h"
#include "ai/PatrolPosData.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/trees/TreeRuntime.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapTools.h"
#include "schema/enums/AILockType.h"
#include "schema/enums/PatrolType.h"
#include "schema/enums/PointType.h"
#include "schema/tables/maps.h"

namespace brelm {
namespace {

PatrolType patrolOf(const MonsterData& md) { return static_cast<PatrolType>(md.m_patrolType); }
int layerBit(int layer) { return static_cast<int>(1u << (layer & 31)); }

template <class Notification>
void subscribeOnce(Notification& notification, const Notification& handler) {
  if ((notification - handler).count() == notification.count()) notification += handler;
}

}  // namespace

BrBehaviorTree::BrBehaviorTree() = default;
BrBehaviorTree::~BrBehaviorTree() = default;

void BrBehaviorTree::InitStatic() {
  brelm::BehaviorLimitCircleInfo::InitStatic();
  Shared() = {.m_minNavStopDis = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT,
              .m_npcTurnSpeed = VInt(ConstantsData::GetValue(EnumConstants::NPCTurnSpeed)),
              .m_hideWarnTime = AiTuning::Thousandths(AiConstant::HideWarnTime)};
}

void BrBehaviorTree::SetSharedVariable(const TreeTemplate& source, int aiNumber) {
  const auto read = [&](const char* name, VInt otherwise = VInt::zero) {
    const VInt* value = source.value<VInt>(name);
    return value ? *value : otherwise;
  };
  Shared().m_treeVarDic[aiNumber] = {
      .m_CanAttackRadius = read("CanAttackRadius"),
      .m_ReadyAttackRadius = read("ReadyAttackRadius"),
      .m_NoticeRadius = read("NoticeRadius"),
      .InSideRadius = read("CanfightminRadius"),
      .OutSideRadius = read("CanfightmaxRadius"),
      .ForceBackScope = read("ForceBackScope", AiTuning::Thousandths(AiConstant::ForceBackScope)),
      .ForceMoveBackTime = read("ForceMoveBackTime", AiTuning::Thousandths(AiConstant::ForceMoveBackTime)),
      .ForceBackDeltaTime = read("ForceBackDeltaTime", AiTuning::Thousandths(AiConstant::ForceBackDeltaTime))};
}

// ---- Life

void BrBehaviorTree::BaseInitBehavior(ActorBehaviorComponent& aIComponent) {
  m_behaviorComponent = &aIComponent;
  m_actor = aIComponent.GetOwner();
  m_monsterData = aIComponent.m_md;
  treeKey = aIComponent.AINumber;
  static_cast<TreeSettings&>(*this) = Shared().m_treeVarDic.valueOr(treeKey, {});
  m_curTime = AiWorld::Now();
  SetCurrentAiStateType(EAIStateType::AS_StandBy);

  for (BaseBehaviorFunction* module : Modules()) module->Init(*this);
  InitQueueInfo();
  for (BaseBehaviorFunction* module : Modules()) module->OnActorInst();
}

void BrBehaviorTree::OnRelease(bool destroy) {
  SetCurrentAiStateType(EAIStateType::AS_None);
  SetTarget(nullptr);
  destroy ? OnActorUnInst() : UnInstallAI();
  if (const auto& queues = MonsterQueueManager::InstanceIfExists())
    queues->RemoveQueueActor(*this, m_monsterData->m_queueID);
  for (BaseBehaviorFunction* module : Modules()) module->Release();
  Forget();
  endLife();
}

/// Also when the scene object goes under a bound agent: actors and agents hold each other.
void BrBehaviorTree::onDestroy() {
  // Its scene may take the agent before its actor does. The tasks end while it is still whole.
  TreeRuntime::get().disable(*this);
  m_threat.ClearAllThreat();
  Forget();
}

void BrBehaviorTree::Forget() {
  static_cast<AgentMemory&>(*this) = {};
  m_life = {};
  m_behaviorComponent = nullptr;
}

void BrBehaviorTree::onEnable() {
  if (m_behaviorComponent) m_behaviorComponent->OnStartBehavior();
}

void BrBehaviorTree::UpdateLogic(VInt deltaTime, VInt gameTime, bool enableAI) {
  if (m_actor->StateType == ActorStateType::Skill) {
    const auto& fightLogic = m_actor->fightLogicComponent;
    m_curTime += fightLogic ? deltaTime * fightLogic->GetPlaySpeed() : deltaTime;
  } else {
    m_curTime = gameTime;
  }
  if (!enableAI) return;
  if (OnTaskUpdate) OnTaskUpdate();

  const bool hasWokenLongAgo = m_activated && m_activeTime + Shared().m_hideWarnTime < m_curTime;
  if (hasWokenLongAgo && m_monsterData->m_slinkMonster && m_actor->attrCompCamp() == CampType::RedCamp &&
      m_actor->viewComponent)
    m_actor->viewComponent->m_fxComponent->ShowWarnRange(false);
}

void BrBehaviorTree::TickUpdate() {
  for (BaseBehaviorFunction* module : Modules()) module->Update();
}

void BrBehaviorTree::OnActorInSight() {
  for (BaseBehaviorFunction* module : Modules()) module->OnActorInSight();
}

void BrBehaviorTree::OnActorOutSight() {
  if (OutSightEvent) OutSightEvent();
  for (BaseBehaviorFunction* module : Modules()) module->OnActorOutSight();
}

void BrBehaviorTree::OnActorUnInst() {
  for (BaseBehaviorFunction* module : Modules()) module->OnActorUnInst();
}

void BrBehaviorTree::UnInstallAI() {
  for (BaseBehaviorFunction* module : Modules()) module->UnInstallAI();
}

void BrBehaviorTree::OnChangeCamp(int oldCamp) {
  for (BaseBehaviorFunction* module : Modules()) module->OnChangeCamp(oldCamp);
}

void BrBehaviorTree::AddUpdateDelegate(const TaskUpdate& taskdelegate) { subscribeOnce(OnTaskUpdate, taskdelegate); }
void BrBehaviorTree::AddAttackedDelegate(const AttackedCallBack& taskdelegate) {
  subscribeOnce(OnAttackedEvent, taskdelegate);
}
void BrBehaviorTree::AddOutSightDelegate(const OutSightCallBack& taskdelegate) {
  subscribeOnce(OutSightEvent, taskdelegate);
}

// ---- What happens to the actor

void BrBehaviorTree::SetCurrentAiStateType(EAIStateType state) {
  m_life.state = state;
  if (state != EAIStateType::AS_Chasing && m_queueState)
    MonsterQueueManager::Instance()->ChangeQueueState(*this, false);
}

void BrBehaviorTree::BeginAnewIn(EAIStateType state) {
  m_activated = false;
  SetCurrentAiStateType(state);
}

void BrBehaviorTree::HandleActivate() {
  if (std::exchange(m_activated, true)) return;
  m_stateBeforeActive = m_life.state;
  m_activePos = m_actor->GetLogicPosition();
  SetCurrentAiStateType(EAIStateType::AS_Chasing);
  m_threat.ChooseThreatTarget();
  m_activeTime = m_curTime;
  if (m_monsterData->m_slinkMonster) {
    const Ptr<ResMapType> map = MapTools::GetResMapTypeCfg();
    if (map && !map->numParam.empty()) ActorBehaviorTools::AddBuff(m_actor, map->numParam[0], nullptr);
  }
  if (m_monsterData->m_quality >= Constants::ELITE_MIN_QULITY) EventSys::AddEvent(EEventType::MonsterActive, m_actor);
}

void BrBehaviorTree::HandleShouted() {
  if (patrolOf(*m_monsterData) == PatrolType::RouteTarget) return;
  m_shouted = true;
  HandleActivate();
}

void BrBehaviorTree::HandleAttacked(SceneActor* attacker, VInt threatCoef, VInt damageValue, bool needHandleThreat) {
  if (OnAttackedEvent) OnAttackedEvent(m_curTime);
  if (needHandleThreat) m_threat.HandleDamageThreat(attacker, threatCoef, damageValue);
  // Off lockstep maps the hero alone is a player.
  if (m_monsterData->m_lockType == static_cast<int>(AILockType::BeAttacked) && attacker && attacker->m_isPlayer())
    SetTarget(attacker);
  HandleSpy();
}

void BrBehaviorTree::HandleSpy() {
  if (m_monsterData->m_type != MonsterTypeEnum::Spy || m_actor->pointType() != PointType::PT_Table_NPC) return;
  m_actor->SetAttrCompCamp(LockStepRoles::AreCampsRelative() ? CampType::DragonCamp : CampType::RedCamp);
  m_actor->SetPointType(PointType::PT_Monster);
  if (auto* npc = dynamic_cast<NPCActor*>(m_actor)) {
    npc->SetNeedShowActionUI(false);
    npc->HideActionUI();
  }
  // A dungeon in which one spy is sought names that one, and a buff for the others.
  constexpr int kDungeon = 1, kFindTheSpy = 7;
  const Ptr<ResMapType> map = MapTools::GetResMapTypeCfg();
  if (!map || map->Totaltype != kDungeon || map->passtype != kFindTheSpy || map->numParam.count() < 2) return;
  if (m_monsterData->m_ID != map->numParam[0]) ActorBehaviorTools::AddBuff(m_actor, map->numParam[1], nullptr);
}

// ---- The target

SceneActor* BrBehaviorTree::m_target() const { return m_life.target.get(); }

void BrBehaviorTree::SetTarget(SceneActor* target) {
  // A target that was destroyed reads as none, but the ring has not heard of that.
  if (target == m_target() && (target || !m_ring.NeedLimitCircle)) return;
  m_ring.ChangeTargetLimitInfo(m_target(), target);
  m_hitRecord.ClearHitCombo();
  m_life.target = target;
}

bool BrBehaviorTree::TargetExist() const {
  const SceneActor* target = m_target();
  if (!target || target->StateType == ActorStateType::Dead) return false;
  if (!target->attributeComponent || target->attributeComponent->IgnoreDamage) return false;
  const CampType camp = target->attrCompCamp();
  const bool isEnemy = camp != CampType::WhiteCamp && camp != m_actor->attrCompCamp();
  if (!isEnemy && !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE)) return false;
  return target->GetCreatureData() && !target->IsDead() && CheckCanBeTarget(*target);
}

bool BrBehaviorTree::CheckCanBeTarget(const SceneActor& other) const {
  constexpr VInt kFloorHeight = 8;
  if (!CacheLuaVariable::GetMapTypeState(MapKind::SINGLEDUNGEON) || m_actor->m_isHero()) return true;
  return VInt::Abs(other.GetLogicPosition().y - m_actor->GetLogicPosition().y) <= kFloorHeight;
}

void BrBehaviorTree::SetCardCompeteTarget() {
  SetTarget(CardCompeteTeamMgr::Instance()->GetTargetByActor(m_actor));
  if (LockStep::IsLogging() && m_actor->UsingAI1())
    LockStep::Log(m_actor->m_uniqueID,
                  " SetCardCompeteTarget target:", m_target() ? concat(m_target()->m_uniqueID) : "null");
}

template <class T, class Measure>
T BrBehaviorTree::Cached(Measured<T>& cache, Measure measure) {
  const int frame = LockStep::Frame();
  if (cache.frame != frame || cache.target != m_target()) cache = {measure(), frame, m_target()};
  return cache.value;
}

int64_t BrBehaviorTree::GetDisTanceToTargetSq() {
  return Cached(m_life.distanceSq, [&] { return ActorBehaviorTools::GetDistanceSqrL(m_actor, m_target()); });
}

VInt BrBehaviorTree::GetDisTanceToTarget() {
  return Cached(m_life.distance, [&] {
    return ActorBehaviorTools::GetDisToTargetDelActorsRadiusByDisSq(m_actor, m_target(), GetDisTanceToTargetSq());
  });
}

VInt3 BrBehaviorTree::GetForwardPos(VInt distance) const {
  const VInt3 here = m_actor->GetLogicPosition();
  return m_target() ? here + (m_target()->GetLogicPosition() - here).normalized() * distance : here;
}

// ---- From the monster's data

bool BrBehaviorTree::IsFollowPlayer() const { return m_monsterData->m_followType; }

VInt BrBehaviorTree::FollowParam(int index) const {
  const List<int>& params = m_monsterData->m_followParam;
  return index < params.count() ? VInt(params[index]) * Constants::VALUE_RATIO_VINT : VInt::zero;
}

VInt BrBehaviorTree::m_maxActiveDis() {
  if (!m_life.maxActiveDis) {
    // Only this client knows whether its account has auto battle, so in lockstep only the own card sees farther by it.
    const bool seesFarther = !LockStep::IsOn() || (m_behaviorComponent && m_behaviorComponent->IsLocalPilot());
    m_life.maxActiveDis = m_monsterData->m_visionField +
                          (seesFarther ? AutoBattleSys::Instance()->AutoBattleActiveDisOffset() : VInt::zero);
  }
  return *m_life.maxActiveDis;
}

void BrBehaviorTree::SetMaxActiveDis(VInt distance) {
  // Whoever sets it takes ten for "as the monster's data say".
  m_life.maxActiveDis = distance == VInt::Num10 ? std::nullopt : std::optional(distance);
  m_threat.GenerateMaxActiveAddOffsetDis();
}

VInt BrBehaviorTree::m_attackInterval() const { return m_monsterData->m_attackInterval; }

const List<std::string>& BrBehaviorTree::m_skillChain() const {
  return m_isRangeSkill ? m_monsterData->m_farSkillOrder : m_monsterData->m_nearSkillOrder;
}

// ---- Walking

int BrBehaviorTree::m_sceneColliderLayerMask() {
  return LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | layerBit(LayerConstants::Item());
}
int BrBehaviorTree::m_navColliderLayerMask() { return layerBit(LayerConstants::Player()) | m_enemyMoveLayerMask(); }
int BrBehaviorTree::m_enemyMoveLayerMask() { return LayerConstants::EnemyLayerMask(); }

void BrBehaviorTree::Step(EMoveType type, EMoveDirection side) {
  ActorBehaviorTools::SetMoveState(m_actor, m_actor->GetLogicForward(), type, side);
}
void BrBehaviorTree::MoveToForward() { Step(EMoveType::WalkForward, EMoveDirection::Forward); }
void BrBehaviorTree::MoveToBackward() { Step(EMoveType::WalkBackward, EMoveDirection::Backward); }
void BrBehaviorTree::MoveToLeft() { Step(EMoveType::WalkLeft, EMoveDirection::Left); }
void BrBehaviorTree::MoveToRight() { Step(EMoveType::WalkRight, EMoveDirection::Right); }

VInt BrBehaviorTree::GetRotateSpeed(VInt factor) const {
  return Shared().m_npcTurnSpeed * (factor > VInt::zero ? factor : m_turnSpeedFactor);
}

// ---- Patrol

const List<Ptr<PatrolPosData>>& BrBehaviorTree::m_patrolPosList() {
  if (!m_life.route) {
    m_life.route.emplace();
    if (patrolOf(*m_monsterData) != PatrolType::None)
      m_life.route = ActorBehaviorTools::GetPatrolList(m_actor, m_monsterData);
  }
  return *m_life.route;
}

List<int> BrBehaviorTree::m_patrolToActiveId() const {
  const List<int>& params = m_monsterData->m_patrolParam;
  if (patrolOf(*m_monsterData) != PatrolType::RouteTarget || params.empty()) return {};
  List<int> ids(params.begin() + 1, params.end());
  ids.removeIf([](int id) { return id == 0; });
  return ids;
}

void BrBehaviorTree::ResetPatrolGroup(int id, const List<std::string>* activeIds) {
  List<int>& params = m_monsterData->m_patrolParam;
  const auto put = [&](int index, int value) {
    (index < params.count() ? params[index] : params.emplace_back()) = value;
  };
  m_monsterData->m_patrolType = static_cast<int>(activeIds ? PatrolType::RouteTarget : PatrolType::Route);
  if (activeIds) {
    if (params.empty()) params.add(0);
    for (int i = 0, activeId = 0; i < activeIds->count(); ++i) {
      if (parseNumber((*activeIds)[i], activeId)) put(i + 1, activeId);
    }
  }
  if (id != 0) put(0, id);
  m_patrolPos = nullptr;
  m_lockPatrolTarget = -1;
  m_life.route.reset();
  BeginAnewIn(EAIStateType::AS_StandBy);
  TreeRuntime::get().restart(*this);
}

bool BrBehaviorTree::SetPatrolEnd() {
  const PatrolType type = patrolOf(*m_monsterData);
  if (type != PatrolType::Route && type != PatrolType::RouteTarget && type != PatrolType::RandomRoute) return false;
  if (!m_patrolPos || m_patrolPos->nextIndex != 0 || m_patrolPos->m_loopType != PatrolPosData::kEnds) return false;
  SetCurrentAiStateType(EAIStateType::AS_StandBy);
  m_monsterData->m_patrolType = static_cast<int>(PatrolType::None);
  m_lockPatrolTarget = -1;
  m_activePos = m_actor->GetLogicPosition();
  EventSys::AddEvent(EEventType::MonsterFinishPatrol);
  return true;
}

// ---- The formation

bool BrBehaviorTree::Pause() const {
  if (!m_queueState) return false;
  int place = 0;
  const auto* formation = MonsterQueueManager::Instance()->GetQueueActors(*this, place);
  if (!formation || formation->empty() || place == 0) return false;
  // Nobody waits for a leader who does not think himself.
  const ActorBehaviorComponent* leader = formation->front()->m_behaviorComponent;
  return leader && leader->Runing;
}

void BrBehaviorTree::InitQueueInfo() {
  const auto& queues = MonsterQueueManager::Instance();
  m_queueIndex = queues->AddQueueActor(*this, m_monsterData->m_queueID);
  queues->CheckCombinStateInSight(*this);
}

/// The leader thinks for all, so it thinks more often.
void BrBehaviorTree::ChangeQueueState(bool state) {
  m_queueState = state;
  if (m_queueIndex != 0) return;
  const auto key = static_cast<int>(m_actor->m_SerialID);
  if (state) return BehaviorUpdateManager::Instance()->ChangeUpdateType(key, BehaviorUpdateType::High);
  BehaviorUpdateManager::Instance()->RevertUpdateType(key);
}

void BrBehaviorTree::ChangeQueueIndex(int index) {
  m_queueIndex = index;
  if (m_queueState) ChangeQueueState(true);
}

void BrBehaviorTree::SetCombineQueueInfo(int listIndex, int queueID) {
  m_combineQueueIndex = listIndex;
  m_combinQueueId = queueID;
}

}  // namespace brelm
