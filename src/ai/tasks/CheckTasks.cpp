// Questions about the world, and the plain actions that set a state.
#include "actors/GameActorMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiWorld.h"
#include "ai/DropTriggerInterface.h"
#include "ai/PatrolPosData.h"
#include "ai/tasks/BrelmTask.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/records/Thousandths.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "schema/enums/PatrolType.h"
#include "schema/enums/PointType.h"

namespace brelm::tasks {
namespace {

/// Should the monster wake up? On patrol that depends on the kind of patrol, which then ends if it is at its last
/// point.
class CanActive : public BrelmConditional {
 public:
  TreeStatus onUpdate() override {
    constexpr int kPlayersTeam = 1;
    constexpr VInt kOutOfReach = 20;
    if (!Target() && !m_bTree->IsFollowPlayer()) return TreeStatus::Failure;
    const bool isAlly = Data().m_team == kPlayersTeam;
    if (m_actor->m_isPendant && isAlly && m_bTree->GetDisTanceToTarget() > kOutOfReach)
      m_bTree->SetTarget(m_bTree->m_behaviorComponent->RefreshTarget(false));

    // A route with targets is left for those alone, also before its first step.
    const bool isOnPatrol = m_bTree->m_currentAiStateType() == EAIStateType::AS_Patrol ||
                            Data().m_patrolType == static_cast<int>(PatrolType::RouteTarget);
    if (!isOnPatrol) return Answer(isAlly && !m_bTree->IsFollowPlayer() ? IsTargetNear() : CheckDistance());
    if (!EndsPatrol()) return TreeStatus::Failure;
    m_bTree->SetPatrolEnd();
    return TreeStatus::Success;
  }

 private:
  bool IsTargetNear() const { return m_bTree->GetDisTanceToTarget() <= m_bTree->m_maxActiveDis(); }

  bool CheckDistance() const {
    SceneActor* hero = LockStep::IsOn() ? nullptr : AiWorld::Actors().GetHero();
    return (hero && Tools::GetDisToTarget(m_actor, hero) <= m_bTree->m_maxActiveDis()) || IsTargetNear();
  }

  bool EndsPatrol() const {
    const auto type = static_cast<PatrolType>(Data().m_patrolType);
    if (type == PatrolType::Route || type == PatrolType::RandomRoute) return CheckDistance();
    constexpr int kTheHero = 1;
    const auto isNear = [&](SceneActor* other) {
      return other && Tools::GetDisToTarget(m_actor, other) < m_bTree->m_maxActiveDis();
    };
    bool hasMet = false;
    for (const int id : m_bTree->m_patrolToActiveId()) {
      if (id == kTheHero && !LockStep::IsOn()) {
        hasMet |= isNear(AiWorld::Actors().GetHero());
        continue;
      }
      for (SceneActor* other : AiWorld::Actors().GetActorsByMonsterID(id)) {
        if (other->pointType() == PointType::PT_BossCome || !other->GetCreatureData() || !other->viewComponent)
          continue;
        if (other->IsDead() || !isNear(other)) continue;
        m_bTree->m_lockPatrolTarget = other->m_SerialID;
        hasMet = true;
      }
    }
    return hasMet;
  }
};

/// Has somebody of that kind touched this trap? With `activeTimes` only so often, and not sooner than `InteralTime`
/// after the last time.
class HasTriggerEnter : public BrelmConditional, public DropTriggerInterface {
 public:
  SharedInt activeTimes;
  TriggerType triggerType = TriggerType::None;
  SharedFloat InteralTime;

  void OnTriggerEnter(const List<SceneActor*>& actors, bool) override {
    if (*activeTimes > 0 && (IsUsedUp() || m_hasEnter || Now() - m_lastSucTime < *InteralTime)) return;
    if (actors.empty()) return;
    m_hasEnter = std::ranges::any_of(
        actors, [&](SceneActor* actor) { return Tools::CheckTargetTriggerType(m_actor, actor, triggerType); });
  }

  TreeStatus onUpdate() override { return Answer(m_hasEnter); }

  void onEnd() override {
    if (!std::exchange(m_hasEnter, false)) return;
    ++m_enterTimes;
    if (IsUsedUp()) StopListening();
    if (HasAgent()) m_lastSucTime = Now();
  }

  void onReset() override { StopListening(); }

 private:
  void OnAwake() override {
    m_enterTimes = 0;
    m_hasEnter = false;
    m_lastSucTime = VInt::zero;
    if (const auto& view = m_actor->viewComponent) {
      view->InitDefaultLayer(LayerConstants::Item());
      view->SetLayer(LayerConstants::Item());
    }
  }

  void InitDelegate() override {
    m_behaviorCompoent = m_bTree->m_behaviorComponent;
    m_behaviorCompoent->SetDropTriggerTask(this);
  }

  bool IsUsedUp() const { return *activeTimes > 0 && m_enterTimes >= *activeTimes; }

  void StopListening() {
    const auto component = std::exchange(m_behaviorCompoent, nullptr);
    if (component && component->DropTriggerTask() == this) component->SetDropTriggerTask(nullptr);
  }

  LifePtr<ActorBehaviorComponent> m_behaviorCompoent;
  int m_enterTimes = 0;
  bool m_hasEnter = false;
  VInt m_lastSucTime;
};

/// Has the actor been hit so often within the last seconds?
class CheckBeHitTimes : public BrelmConditional {
 public:
  SharedInt beHitTimes;
  SharedFloat limitTime;

  TreeStatus onUpdate() override {
    const int needed = std::max(*beHitTimes, 1);
    return Answer(m_beHitTimeList.count() >= needed &&
                  m_beHitTimeList[m_beHitTimeList.count() - needed] > Now() - *limitTime);
  }

 private:
  void OnAwake() override { m_beHitTimeList.clear(); }
  void InitDelegate() override { m_bTree->AddAttackedDelegate(bind(this, &CheckBeHitTimes::Note)); }
  void Note(VInt time) { m_beHitTimeList.add(time); }

  List<VInt> m_beHitTimeList;
};

/// Compares the distance to the target, to somebody else, or to a place given in thousandths.
class CheckDisToTarget : public BrelmConditional {
 public:
  SearchTargetType targetType = SearchTargetType::None;
  SharedInt targetID, PosX, PosY;
  SharedFloat distance;
  Operation operation = Operation::LessThan;

  TreeStatus onUpdate() override {
    if (targetType == SearchTargetType::Coordinate) {
      const VInt3 place(FromThousandths(*PosX), Position().y, FromThousandths(*PosY));
      return Answer(Tools::Compare(VInt3::Distance(place, Position()), *distance, operation));
    }
    SceneActor* other = Other();
    return Answer(other && Tools::Compare(Tools::GetDisToTarget(m_actor, other), *distance, operation));
  }

 private:
  SceneActor* Other() const {
    switch (targetType) {
      case SearchTargetType::Player:
        return Tools::GetCurCampPlayer(m_actor->attrCompCamp());
      case SearchTargetType::Collection:
        return Tools::GetCollectionByID(*targetID);
      case SearchTargetType::SelfHero:
        return Tools::GetHeroFor(m_actor);
      case SearchTargetType::TeamLeaderTarget:
        return BattleTeamMgr::Instance()->GetMainCard(BattleTeamMgr::Instance()->TeamLeader());
      default:
        return targetType == SearchTargetType::None && *targetID == 0 ? Target()
                                                                      : Tools::GetActorByMonsterID(*targetID);
    }
  }
};

/// Compares somebody's health and guard, as parts of 1, and Peerless value. A negative threshold is left out, and so
/// is 0 when less is asked for.
class CheckHPRatio : public BrelmConditional {
 public:
  ChooseType targetType = ChooseType::Self;
  int buffID = 0, monsterID = 0;
  float percent = -1, blockPercent = -1, peerlessPercent = -1;
  Operation operation = Operation::LessThan;

  TreeStatus onUpdate() override {
    if (percent < 0 && blockPercent < 0 && peerlessPercent < 0) return TreeStatus::Failure;
    const SceneActor* other = Tools::GetTargetByChooseType(m_actor, targetType, monsterID >= 1 ? monsterID : buffID);
    if (!other || !Holds(other->HPRatio(), percent) || !Holds(other->BlockValueRation(), blockPercent))
      return TreeStatus::Failure;
    const Ptr<CreatureData>& data = other->GetCreatureData();
    return Answer(data ? Holds(data->m_currentPeerless(), peerlessPercent) : !Counts(peerlessPercent));
  }

 private:
  bool Counts(float threshold) const { return threshold > 0 || (threshold == 0 && operation >= Operation::EqualTo); }
  bool Holds(VInt value, float threshold) const {
    return !Counts(threshold) || Tools::Compare(value, VInt(threshold), operation);
  }
};

/// Is there a friend, itself included, or an enemy around whose health compares so, in percent? Such an enemy may
/// become the target.
class CheckHasScopeAndHpActor : public BrelmConditional {
 public:
  SharedFloat Radius, HpLimit;
  Operation operation = Operation::LessThan;
  SharedBool chooseFriend, SetTarget;

  TreeStatus onUpdate() override {
    const GameActorMgr& actors = AiWorld::Actors();
    for (SceneActor* other : AiWorld::ActorsAround(Position(), *Radius)) {
      if (!(*chooseFriend ? actors.IsOnSideOf(*m_actor, *other) : actors.IsPreyOf(*m_actor, *other))) continue;
      if (!Tools::Compare(other->HPRatio(), *HpLimit * VInt::Num0_01, operation)) continue;
      if (*SetTarget && !*chooseFriend) m_bTree->SetTarget(other);
      return TreeStatus::Success;
    }
    return TreeStatus::Failure;
  }
};

class CheckHasBuff : public BrelmConditional {
 public:
  Shared<ChooseType> targetType;
  SharedInt targetID, buffID;

  TreeStatus onUpdate() override {
    const SceneActor* other = Tools::GetTargetByChooseType(m_actor, *targetType, *targetID);
    return Answer(other && other->buffComponent && other->buffComponent->GetCurBuffById(*buffID));
  }
};

/// Is the AI in that state and the actor in that one? With an actor's state `AS_None` stands for any. With `mountState`
/// the question is only whether it rides.
class CompareAiState : public BrelmConditional {
 public:
  EAIStateType compareTo = EAIStateType::AS_None;
  RealStateType stateType = RealStateType::None;
  SharedBool mountState;

  TreeStatus onUpdate() override {
    if (*mountState) return Answer(m_actor->viewComponent && m_actor->viewComponent->m_isOnMount());
    const bool isSame = m_bTree->m_currentAiStateType() == compareTo;
    if (stateType == RealStateType::None) return Answer(isSame);
    return Answer((isSame || compareTo == EAIStateType::AS_None) && m_actor->StateType == static_cast<int>(stateType));
  }
};

class AddOrRemoveBuff : public BrelmAction {
 public:
  SharedBool IsAdd;
  SharedInt buffID;

  TreeStatus onUpdate() override {
    if (*buffID >= 1 && !OnlyPressesKeys()) Tools::ChangeBuff(m_actor, {m_actor}, *buffID, *IsAdd);
    return TreeStatus::Success;
  }
};

class SetAIState : public BrelmAction {
 public:
  EAIStateType state = EAIStateType::AS_None;

  int poolHint() const override { return 1200; }
  TreeStatus onUpdate() override {
    m_bTree->SetCurrentAiStateType(state);
    return TreeStatus::Success;
  }
};

/// The same under the name and with the parameter that some tree files use.
class BasicSetAIState : public SetAIState {
 public:
  int poolHint() const override { return TreeTask::poolHint(); }
};

/// Stands still for a while.
class SetIdleState : public BrelmAction {
 public:
  SharedFloat m_stayTime;

  void onStart() override {
    Tools::SetIdleState(m_actor);
    m_startTime = Now();
  }
  TreeStatus onUpdate() override { return DoneWhen(m_startTime + *m_stayTime <= Now()); }

 private:
  VInt m_startTime;
};

}  // namespace

void registerCheckTasks() {
  Declare<CanActive>("CanActive");
  Declare<HasTriggerEnter>("HasTriggerEnter")
      .field("activeTimes", &HasTriggerEnter::activeTimes)
      .field("triggerType", &HasTriggerEnter::triggerType)
      .field("InteralTime", &HasTriggerEnter::InteralTime);
  Declare<CheckBeHitTimes>("CheckBeHitTimes")
      .field("beHitTimes", &CheckBeHitTimes::beHitTimes)
      .field("limitTime", &CheckBeHitTimes::limitTime);
  Declare<CheckDisToTarget>("CheckDisToTarget")
      .field("targetType", &CheckDisToTarget::targetType)
      .field("targetID", &CheckDisToTarget::targetID)
      .field("distance", &CheckDisToTarget::distance)
      .field("operation", &CheckDisToTarget::operation)
      .field("PosX", &CheckDisToTarget::PosX)
      .field("PosY", &CheckDisToTarget::PosY);
  Declare<CheckHPRatio>("CheckHPRatio")
      .field("targetType", &CheckHPRatio::targetType)
      .field("buffID", &CheckHPRatio::buffID)
      .field("monsterID", &CheckHPRatio::monsterID)
      .field("percent", &CheckHPRatio::percent)
      .field("blockPercent", &CheckHPRatio::blockPercent)
      .field("peerlessPercent", &CheckHPRatio::peerlessPercent)
      .field("operation", &CheckHPRatio::operation);
  Declare<CheckHasScopeAndHpActor>("CheckHasScopeAndHpActor")
      .field("Radius", &CheckHasScopeAndHpActor::Radius)
      .field("operation", &CheckHasScopeAndHpActor::operation)
      .field("HpLimit", &CheckHasScopeAndHpActor::HpLimit)
      .field("chooseFriend", &CheckHasScopeAndHpActor::chooseFriend)
      .field("SetTarget", &CheckHasScopeAndHpActor::SetTarget);
  Declare<CheckHasBuff>("CheckHasBuff")
      .field("targetType", &CheckHasBuff::targetType)
      .field("targetID", &CheckHasBuff::targetID)
      .field("buffID", &CheckHasBuff::buffID);
  Declare<CompareAiState>("CompareAiState")
      .field("compareTo", &CompareAiState::compareTo)
      .field("stateType", &CompareAiState::stateType)
      .field("mountState", &CompareAiState::mountState);
  Declare<AddOrRemoveBuff>("AddOrRemoveBuff")
      .field("IsAdd", &AddOrRemoveBuff::IsAdd)
      .field("buffID", &AddOrRemoveBuff::buffID);
  Declare<SetAIState>("SetAIState").field("state", &SetAIState::state);
  Declare<BasicSetAIState>("BasicSetAIState").field("targetValue", &BasicSetAIState::state);
  Declare<SetIdleState>("SetIdleState").field("m_stayTime", &SetIdleState::m_stayTime);
}

}  // namespace brelm::tasks
