#include "ai/ActorBehaviorComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorController.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/MoveState.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiWorld.h"
#include "ai/BehaviorUpdateManager.h"
#include "ai/DropTriggerInterface.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/start/GameRoot.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "core/time/OwnHand.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/trees/TreeRuntime.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/PointType.h"
#include "tools/PerfDebugTool.h"

namespace brelm {
namespace {

/// What a card has by that, its ring and auto battle, is his client's own affair in lockstep.
bool isOwnCard(const SceneActor& actor) {
  const SharedLogic::ForTheView onlyHere;
  return actor.GetSceneActorType() == ActorType::Player && actor.m_isMyCard;
}

/// Monsters' rows leave the type at 0 for the regular one; only a card that plays for its player may think every frame.
BehaviorUpdateType updateTypeOf(const Ptr<MonsterData>& md, bool isHosted) {
  const auto type = static_cast<BehaviorUpdateType>(md ? md->m_aiRenovate : -1);
  const BehaviorUpdateType first = isHosted ? BehaviorUpdateType::EveryFrame : BehaviorUpdateType::High;
  return type >= first && type < BehaviorUpdateType::Num ? type : BehaviorUpdateType::Low;
}

/// It also rests while its owner's skill runs slowly.
bool mayThink(const ActorBehaviorComponent& mind) {
  const auto& skills = mind.GetOwner()->fightLogicComponent;
  return mind.EnableAI() && !(skills && skills->SkillSlowRate() != VInt::One);
}

}  // namespace

ActorBehaviorComponent::ActorBehaviorComponent() = default;
ActorBehaviorComponent::~ActorBehaviorComponent() = default;

bool ActorBehaviorComponent::IsNeedNavPath(const Ptr<MonsterData>& md) {
  return md && (md->m_pathType != 0 || md->m_followType || md->m_patrolType > 1);
}

// ---- Coming and going

void ActorBehaviorComponent::Initialize() {
  SceneActorComponent::Initialize();
  GetOwner()->RegisterComponentEvent(weakly(this, &ActorBehaviorComponent::HandleAttacked));
}

void ActorBehaviorComponent::OnActorInSight() {
  if (!m_inSight) OnActorInst();
  if (!CacheLuaVariable::Shared().m_isMultiActorGame || !isOwnCard(*GetOwner())) m_enableAI = true;
  if (m_aiAgent) {
    BehaviorUpdateManager::Instance()->SetUpdataEnable(m_key, true, m_isAutoBattle);
    m_aiAgent->OnActorInSight();
  }
  m_inSight = true;
  m_needHandleThreat = AiWorld::QualityOf(*GetOwner()) >= Constants::ELITE_MIN_QULITY;
}

void ActorBehaviorComponent::OnActorInst() {
  SceneActor& actor = *(m_sceneActor = GetOwner());
  if (actor.pointType() == PointType::PT_BossCome) return ReleaseLimitInfo();
  m_initTime = AiWorld::Now();
  m_md = actor.GetMonsterData();

  const bool isHosted = CheckIsOffLinePlayer();
  const bool isPlayersCard = actor.GetSceneActorType() == ActorType::Player && !actor.IsRobot() && !isHosted;
  if (!isPlayersCard) {
    Register(updateTypeOf(m_md, isHosted));
    return ReleaseLimitInfo();
  }
  const bool isMultiActorGame = CacheLuaVariable::Shared().m_isMultiActorGame;
  m_isAutoBattle = isOwnCard(actor) && (AutoBattleSys::Instance()->CanAutoState || isMultiActorGame);
  if (!m_isAutoBattle || IsLocalPilot()) BehaviorThreat::SendThreatToOthers(&actor);
  if (!m_isAutoBattle) return;
  if (isMultiActorGame) m_enableAI = false;
  Register(BehaviorUpdateType::EveryFrame);
  ReleaseLimitInfo();
}

bool ActorBehaviorComponent::IsLocalPilot() const { return m_isAutoBattle && LockStep::IsOn(); }

bool ActorBehaviorComponent::CheckIsOffLinePlayer() {
  if (const auto* card = dynamic_cast<const CardActor*>(GetOwner()))
    OffLinePlayer = BattleContextMgr::Instance()->CheckIsOffLineHostingPlayer(card->Rid());
  return OffLinePlayer;
}

void ActorBehaviorComponent::OnActorOutSight() {
  ReleaseLimitInfo();
  ReleaseAgent(true);
  m_isAutoBattle = OffLinePlayer = m_forceCanBehavior = m_inSight = false;
  m_SetAttackTarget = nullptr;
  m_initTime = VInt::zero;
}

void ActorBehaviorComponent::OnlyWhenActorDestory() { StoreKeptTree(); }

void ActorBehaviorComponent::PreStore() {
  // A display side can go without having left sight.
  ReleaseAgent(true);
  SceneActorComponent::PreStore();
  static_cast<ActorBehaviorLife&>(*this) = {};
}

void ActorBehaviorComponent::OnChangeCamp(int oldCamp) {
  if (m_btloadSuc) m_aiAgent->OnChangeCamp(oldCamp);
}

void ActorBehaviorComponent::Register(BehaviorUpdateType type) {
  m_updateType = type;
  m_key = static_cast<int>(LockStep::IsOn() ? GetOwner()->m_uniqueID : GetOwner()->m_SerialID);
  m_isRegistered = true;
  BehaviorUpdateManager::Instance()->AddUpdateObject(m_key, type, this, m_isAutoBattle);
}

void ActorBehaviorComponent::ReleaseAgent(bool destroy) {
  if (m_aiAgent) {
    m_aiAgent->OnActorOutSight();
    TreeRuntime::get().disable(*m_aiAgent);
    m_aiAgent->OnRelease(destroy);
  }
  m_aiAgent = nullptr;
  m_btloadSuc = false;
  m_dropTriggerTask = nullptr;
  m_canUseNav = true;
  ++m_instancing;

  const Ptr<SceneObject> object = std::exchange(m_AIBehavior, nullptr);
  const bool wasRegistered = std::exchange(m_isRegistered, false);
  const auto& manager = BehaviorUpdateManager::InstanceIfExists();
  if (!manager) return;
  manager->StoreBehaviorObject(object);
  if (wasRegistered) manager->RemoveUpdateObject(m_key, m_isAutoBattle);
}

void ActorBehaviorComponent::StoreKeptTree() {
  TreeRuntime::get().store(std::exchange(GetOwner()->m_behaviorTree, nullptr));
}

// ---- Another AI

void ActorBehaviorComponent::UnInstallAI() {
  ReleaseAgent(false);
  StoreKeptTree();
}

void ActorBehaviorComponent::MulitActorFightChangeAIBehavior() {
  UnInstallAI();
  Register(m_updateType);
}

void ActorBehaviorComponent::LockStepPlayerOffLine() {
  UnInstallAI();
  m_isAutoBattle = false;
  m_SetAttackTarget = nullptr;  // Only his own client knows whom he had locked.
  OffLinePlayer = m_enableAI = true;
  Register(updateTypeOf(m_md, true));
}

void ActorBehaviorComponent::LockStepPlayerOnLine() {
  UnInstallAI();
  OffLinePlayer = m_enableAI = false;
  m_isAutoBattle = isOwnCard(*GetOwner()) && AutoBattleSys::Instance()->CanAutoState && !GetOwner()->IsRobot();
  if (m_isAutoBattle) Register(BehaviorUpdateType::EveryFrame);
}

// ---- Running

void ActorBehaviorComponent::OnStartBehavior() {
  if (!m_aiAgent || !m_btloadSuc) return;
  Ptr<TreeInstance>& kept = GetOwner()->m_behaviorTree;
  if (kept && kept->key() != AINumber) StoreKeptTree();
  TreeRuntime::get().enable(*m_aiAgent, kept);
  if (m_aiAgent->tree() == kept) return;
  StoreKeptTree();
  kept = m_aiAgent->tree();
}

void ActorBehaviorComponent::HandleViewActive(bool active) {
  // Who is shown, and when, is each client's own affair: in lockstep the tree begins with its first turn.
  if (active && !LockStep::IsOn()) OnStartBehavior();
}

void ActorBehaviorComponent::UpdateFrameLogic(VInt deltaTime, VInt gameTime) {
  if (m_btloadSuc) m_aiAgent->UpdateLogic(deltaTime, gameTime, mayThink(*this));
}

bool ActorBehaviorComponent::UpdateManagerUpdate(VInt) {
  if (!PerfDebugTool::Shared().SEnableAI) return false;
  if (!m_aiAgent) return Runing;
  SceneActor* actor = GetOwner();
  const OwnHand player(IsLocalPilot());
  if (!AiWorld::Actors().EnableAI) {
    if (!actor->m_isPlayer() || CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
      ActorBehaviorTools::SetIdleState(actor);
    return false;
  }
  Runing = mayThink(*this) && CanBehavior();
  if (!Runing || !m_btloadSuc) return Runing;

  TreeRuntime& runtime = TreeRuntime::get();
  if (!runtime.isEnabled(*m_aiAgent)) {
    OnStartBehavior();
    return false;
  }
  const Ptr<BrBehaviorTree> agent = m_aiAgent;
  agent->TickUpdate();
  const bool isLogged = LockStep::IsLogging();
  runtime.setTracing(isLogged);
  runtime.tick(*agent);
  if (isLogged) AiWorld::LogFor(*actor, " UpdateBT ", runtime.trace());
  return true;
}

bool ActorBehaviorComponent::CanBehavior() {
  const SceneActor& actor = *GetOwner();
  if (actor.StateType == ActorStateType::Dead || actor.StateType == ActorStateType::UnControl) return false;
  // A shared battle goes on for the others.
  if (!LockStep::IsOn() && GameRoot::Instance()->m_bePause()) return false;
  if (!m_forceCanBehavior && IsHeldByGameState()) {
    SetIdleState();
    return false;
  }
  if (actor.StateType == ActorStateType::Compete) return false;
  if (m_md->m_type == MonsterTypeEnum::MainCityPet && CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return true;
  if (!actor.IsInSight() || m_aiAgent->Pause()) return false;
  if (m_aiAgent->TargetExist()) return true;

  m_aiAgent->SetTarget(nullptr);
  m_aiAgent->BehaviorThreatFunc().ChooseThreatTarget(true);
  if (m_aiAgent->m_target() || !MustGotATarget()) return true;
  SetIdleState();
  return false;
}

bool ActorBehaviorComponent::IsHeldByLevelState() const {
  switch (GameState::GetLevelStateType()) {
    using enum ELevelStateType;
    case Level_InsceneAnim:
      return m_md->m_type == MonsterTypeEnum::MainCityPet;
    case Level_MonsterStandBy:
      return GetOwner()->pointType() != PointType::PT_HideMonster;
    case Level_Complete:
    case Level_StropMoving:
    case Level_Wait:
      return true;
    case Level_Pause:
      return !CacheLuaVariable::Shared().m_currentMapIsOnline;
    case Level_CountDown:
    case Level_WaitAccount:
      return m_md->m_type != MonsterTypeEnum::Drop;
    default:
      return false;
  }
}

bool ActorBehaviorComponent::IsHeldByGameState() const {
  if (IsHeldByLevelState()) return true;
  // Nobody climbs or jumps in a lockstep battle.
  const SceneActor* hero = LockStep::IsOn() ? nullptr : AiWorld::Actors().GetHero();
  if (hero && (hero->StateType == ActorStateType::Climb || hero->StateType == ActorStateType::Jump)) return true;
  return CacheLuaVariable::Shared().m_isInCity && CacheLuaVariable::GetMapTypeState(MapKind::SINGLEDUNGEON);
}

/// Who neither patrols, walks a path nor follows has nothing to do without a target.
bool ActorBehaviorComponent::MustGotATarget() const {
  if (CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return false;
  const bool isCard = GetOwner()->GetSceneActorType() == ActorType::Player;
  if (isCard && (CacheLuaVariable::Shared().m_isMultiActorGame || OffLinePlayer)) return false;
  return m_md->m_patrolType == 0 && m_md->m_pathType == 0 && !m_md->m_followType;
}

void ActorBehaviorComponent::SetIdleState() {
  SceneActor* actor = GetOwner();
  // A guard that its player holds by auto battle comes down on all clients at once.
  if (IsLocalPilot() && actor->StateType == ActorStateType::Block) return ActorBehaviorTools::SetIdleState(actor);
  if (actor->StateType != ActorStateType::Idle) actor->TryChangeState(IdleEvent::Default());
}

// ---- For the agent

BrBehaviorTree* ActorBehaviorComponent::AIAgent() const { return m_aiAgent.get(); }

EAIStateType ActorBehaviorComponent::CurrentAIState() const {
  return m_aiAgent ? m_aiAgent->m_currentAiStateType() : EAIStateType::AS_None;
}

void ActorBehaviorComponent::SetAIState(EAIStateType aiState) {
  if (m_aiAgent) m_aiAgent->BeginAnewIn(aiState);
}

void ActorBehaviorComponent::HandleAIEvent(bool enableAI, EAIStateType aiState) {
  SetAIEnable(enableAI);
  if (aiState != EAIStateType::AS_None) SetAIState(aiState);
}

void ActorBehaviorComponent::AddAISign(int sign, VInt stayTime) {
  if (m_aiAgent) m_aiAgent->AddSign(sign, stayTime);
}

void ActorBehaviorComponent::HandleHitSucEvnnt(SceneActor* attackedActor, int comboBegin) {
  if (m_aiAgent) m_aiAgent->HandleHitSuc(attackedActor, comboBegin);
}

void ActorBehaviorComponent::HandleGiveUpTarget() {
  if (m_aiAgent) m_aiAgent->SetTarget(nullptr);
}

void ActorBehaviorComponent::HandleAttacked(const HitEvent& event) {
  if (event.isHitOrHited || !m_aiAgent) return;
  const VInt threatCoef = event.dmgInfo ? event.dmgInfo->m_threatCoef : VInt::zero;
  m_aiAgent->HandleAttacked(event.sceneActor, threatCoef, event.damageValue, m_needHandleThreat);
}

void ActorBehaviorComponent::CastSkill(const std::string& skillKey, bool isRelease, bool isForce,
                                       const Ptr<Object>& data, bool ingoreGameState) {
  if (const auto& controller = GetOwner()->m_ActorController)
    controller->CastSkill(skillKey, isRelease, isForce, data, ingoreGameState, /*fromAI=*/true);
}

void ActorBehaviorComponent::OnCollideActors(const List<SceneActor*>& collideActors) {
  if (m_dropTriggerTask) m_dropTriggerTask->OnTriggerEnter(collideActors, /*isStay=*/false);
}

// ---- The ring

void ActorBehaviorComponent::AddActorToMiddleAreaActorList(BaseSceneActor* actor) {
  m_MiddleAreaActorIDSet.add(actor->m_SerialID);
}

bool ActorBehaviorComponent::RemoveActorFromMiddleAreaActorList(BaseSceneActor* actor) {
  return m_MiddleAreaActorIDSet.remove(actor->m_SerialID);
}

bool ActorBehaviorComponent::MiddleAreaActorListContain(BaseSceneActor* actor) const {
  return m_MiddleAreaActorIDSet.contains(actor->m_SerialID);
}

void ActorBehaviorComponent::AddActorToInAreaActorList(BaseSceneActor* actor) {
  m_InAreaActorIDSet.add(actor->m_SerialID);
}

bool ActorBehaviorComponent::RemoveActorFromInAreaActorList(BaseSceneActor* actor) {
  return m_InAreaActorIDSet.remove(actor->m_SerialID);
}

bool ActorBehaviorComponent::InAreaActorListContain(BaseSceneActor* actor) const {
  return m_InAreaActorIDSet.contains(actor->m_SerialID);
}

void ActorBehaviorComponent::HandleAILimitReadyStateChangeEvent(ChangeLimitStateType oldState,
                                                                ChangeLimitStateType newState) {
  int nobody = 0;
  const std::array counters{&nobody, &m_readyEnterMiddleAreaNum, &m_readyInAreaNum, &m_readyLeaveMiddleAreaNum,
                            &m_readyLeaveInAreaNum};
  --*counters.at(static_cast<size_t>(oldState));
  ++*counters.at(static_cast<size_t>(newState));
}

void ActorBehaviorComponent::ReleaseLimitInfo() {
  if (!isOwnCard(*GetOwner())) return;
  m_MiddleAreaActorIDSet.clear();
  m_InAreaActorIDSet.clear();
  m_readyEnterMiddleAreaNum = m_readyInAreaNum = m_readyLeaveMiddleAreaNum = m_readyLeaveInAreaNum = 0;
}

// ---- Navigation

void ActorBehaviorComponent::OnStopAStarNav() { m_stopNavTime = AiWorld::Now(); }

bool ActorBehaviorComponent::CanStartAStar(const VInt3& pos) {
  constexpr VInt kRestAfterStop = VInt::Two;
  const auto* move = MoveState::Of(GetOwner());
  if (move && move->IsInNavigation() &&
      VInt3::Distance(move->EndPos(), pos) < Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT)
    return false;
  if (m_stopNavTime > VInt::zero && AiWorld::Now() - m_stopNavTime < kRestAfterStop) return false;
  m_stopNavTime = VInt::negativeOne;
  return true;
}

}  // namespace brelm
