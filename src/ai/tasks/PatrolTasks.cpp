// Guided paths, patrols, and the way home. What they have come to is kept by the agent.
#include <numbers>

#include "actors/GameActorMgr.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/PatrolPosData.h"
#include "ai/tasks/BrelmTask.h"
#include "core/settings/LayerConstants.h"
#include "core/time/TimerSys.h"
#include "engine/math/Trigonometry.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "math/geometry/Vector3Util.h"
#include "schema/enums/PathType.h"
#include "schema/enums/PatrolType.h"
#include "schema/tables/maps.h"
#include "schema/tables/npcs.h"
#include "schema/tables/shared_records.h"

namespace brelm::tasks {
namespace {

/// Nobody gets closer than to where navigation stops.
VInt withinReach(const SharedFloat& distance) { return VInt::Max(*distance, BrBehaviorTree::Shared().m_minNavStopDis); }

// ---- Guided paths

class IsNeedPath : public BrelmConditional {
 public:
  TreeStatus onUpdate() override {
    return Answer(Data().m_pathType != 0 && (Data().m_pathParam.empty() || Data().m_pathParam[0] == 0));
  }
};

/// Sets out for a place at the stop distance from the guide: another monster, or a point of the minimap.
class HandlePath : public BrelmAction {
 public:
  SharedFloat stopDistance;

  TreeStatus onUpdate() override {
    if (const std::optional<VInt3> guide = Guide()) SetOut(*guide);
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { FillIn(stopDistance, MinVigilantDis()); }

  std::optional<VInt3> Guide() const {
    if (Data().m_pathType == static_cast<int>(PathType::MoveToActor)) {
      const List<int>& params = Data().m_pathParam;
      if (const SceneActor* guide = params.count() > 1 ? Tools::GetActorByMonsterID(params[1]) : nullptr)
        return guide->GetLogicPosition();
      Tools::SetIdleState(m_actor);
      return std::nullopt;
    }
    const List<int>& params = Data().m_patrolParam;
    const Ptr<ReqMapItem> point = params.count() > 1 ? MapDatas::Instance()->GetMiniPointByID(params[1]) : nullptr;
    return point ? std::optional(VInt3(vectorOf(point->m_position))) : std::nullopt;
  }

  /// The place is always on the guide's side of larger z, whichever way the actor comes.
  void SetOut(const VInt3& guide) const {
    const VInt distance = VInt3::Distance(guide, Position());
    if (distance < *stopDistance || distance == VInt::zero) {
      m_bTree->m_pathPos = Position();
      return;
    }
    const VInt angle = VInt::PI * 2 - VInt(static_cast<float>(arcCosine((*stopDistance / distance).scalar())));
    const VInt cosine(static_cast<float>(sinCosOfDegrees(angle.scalar() * 180 / std::numbers::pi).cos));
    const VInt sine = IntMath::Sqrt(VInt::One - cosine * cosine);
    m_bTree->m_pathPos = guide + VInt3(*stopDistance * cosine, VInt::zero, *stopDistance * sine);
    Tools::SetNavState(m_actor, m_bTree->m_pathPos, EMoveType::Run);
  }
};

/// Is the target near enough to leave the path for, if the path allows that?
class IsPathBreak : public BrelmConditional {
 public:
  SharedFloat brokenDistance;

  TreeStatus onUpdate() override {
    const List<int>& params = Data().m_pathParam;
    return Answer(Target() && params.count() >= 3 && params[2] == 0 &&
                  m_bTree->GetDisTanceToTarget() <= *brokenDistance);
  }

 private:
  void OnAwake() override { FillIn(brokenDistance, m_bTree->m_maxActiveDis()); }
};

class IsPathEnd : public BrelmConditional {
 public:
  SharedFloat stopDistance;

  TreeStatus onUpdate() override {
    VInt3& end = m_bTree->m_pathPos;
    if (end == VInt3::zero || VInt3::Distance(Position(), end) >= *stopDistance) return TreeStatus::Failure;
    end = VInt3::zero;
    m_bTree->BehaviorThreatFunc().ChooseThreatTarget();
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { stopDistance = withinReach(stopDistance); }
};

// ---- Patrols: HandlePatrol sends the actor to a point, IsPatrolEnd sees it arrive, HandlePatrol waits there

bool strolls(const MonsterData& md) { return md.m_patrolType == static_cast<int>(PatrolType::Circle); }

/// Passers-by walk straight, and through everybody.
void walkTo(SceneActor* actor, const PatrolPosData& point) {
  if (point.m_loopType != PatrolPosData::kVanishes) return Tools::SetNavState(actor, point.m_pos, point.m_speedState);
  if (actor->viewComponent) actor->viewComponent->SetLayer(LayerConstants::OnlineEnemy());
  Tools::MoveToPos(actor, point.m_pos, point.m_speedState);
}

class IsNeedPatrol : public BrelmConditional {
 public:
  TreeStatus onUpdate() override { return Answer(Data().m_patrolType != 0); }
};

class HandlePatrol : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    const Route& route = m_bTree->m_patrolPosList();
    Ptr<PatrolPosData>& point = m_bTree->m_patrolPos;
    if (!route.empty() && point && point->m_nextPatrolTime > Now()) {
      WaitAt(*point);
      return TreeStatus::Success;
    }
    m_bTree->m_isWaiting = false;
    if (route.empty()) return TreeStatus::Success;

    point = strolls(Data()) ? route[RandomIndex(route.count())] : Advance(route, point ? *point : *route[0]);
    point->m_isChangedNextTime = false;
    if (Data().m_type == MonsterTypeEnum::MainCityPet) point->m_speedState = EMoveType::Walk;
    walkTo(m_actor, *point);
    return TreeStatus::Success;
  }

 private:
  using Route = List<Ptr<PatrolPosData>>;

  /// The point after this one, told which comes after it.
  Ptr<PatrolPosData> Advance(const Route& route, const PatrolPosData& from) const {
    const int index = std::clamp(from.nextIndex, 0, route.count() - 1);
    bool& isForward = m_bTree->m_isPatrolForward;
    int next = isForward ? index + 1 : std::max(index - 1, 0);
    if (next == 0) isForward = true;
    if (next == route.count()) {
      isForward = route[index]->m_loopType != PatrolPosData::kBackAndForth;
      next = isForward ? 0 : std::max(route.count() - 2, 0);
    }
    route[index]->nextIndex = next;
    return route[index];
  }

  void WaitAt(const PatrolPosData& point) const {
    if (point.m_rotY != VInt::zero && m_actor->moveComponent)
      m_actor->moveComponent->RotationComponent->LookAt(point.m_rotY, m_bTree->GetRotateSpeed(VInt::zero));
    if (!std::exchange(m_bTree->m_isWaiting, true)) SetPatrolNpcFixPosBubble(point);
  }

  void SetPatrolNpcFixPosBubble(const PatrolPosData& point) const {
    constexpr float kBubbleTime = 3;
    const bool maySpeak =
        m_actor->GetSceneActorType() == ActorType::NPC && IsIn(ActorStateType::Idle) && m_actor->bubbleComponent;
    if (maySpeak && point.m_resCopyRoute && !point.m_resCopyRoute->plotBubble.empty())
      m_actor->bubbleComponent->OterSetBubble(point.m_resCopyRoute->plotBubble, /*isLoop=*/false, kBubbleTime);
  }
};

class IsPatrolEnd : public BrelmConditional {
 public:
  SharedFloat stopDistance;

  TreeStatus onUpdate() override {
    const Ptr<PatrolPosData> point = m_bTree->m_patrolPos;
    if (!point) return TreeStatus::Success;
    if (strolls(Data()) && IsBarred()) {
      point->m_isChangedNextTime = true;
      point->m_nextPatrolTime = VInt::zero;
      return TreeStatus::Success;
    }
    if (VInt3::DistanceSqr2D(Position(), point->m_pos) >= *stopDistance * *stopDistance) {
      if (IsIn(ActorStateType::Idle) || !CanWalk(EMoveDirection::Forward, m_bTree->m_sceneColliderLayerMask()))
        walkTo(m_actor, *point);
      return TreeStatus::Failure;
    }

    if (!std::exchange(point->m_isChangedNextTime, true)) point->m_nextPatrolTime = Now() + point->m_waitTime;
    if (!m_bTree->SetPatrolEnd() && point->m_loopType == PatrolPosData::kVanishes) {
      if (auto* npc = dynamic_cast<NPCActor*>(m_actor)) Vanish(*npc);
    }
    Tools::SetIdleState(m_actor);
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { stopDistance = withinReach(stopDistance); }

  /// By somebody or by a wall: a point of his square may lie behind one.
  bool IsBarred() const {
    const auto& controller = m_actor->m_ActorController;
    return controller && !CanWalk(controller->m_enumMoveDir, m_bTree->m_colliderLayerMask());
  }

  static void Put(SceneActor& npc, const Vector3& place, bool isThere) {
    npc.SetPosition(place);
    npc.SetLogicPosition(VInt3(place), false);
    npc.SetAcotrForceHide(!isThere);
    npc.HandleAIEvent(isThere, isThere ? EAIStateType::AS_Patrol : EAIStateType::AS_None);
  }

  /// A passer-by that has reached the end of the street comes again at its beginning, a while later.
  static void Vanish(NPCActor& npc) {
    using enum AiConstant;
    constexpr int kRarePasserBy = 10370;
    const bool isRare = npc.resNpc && npc.resNpc->ID == kRarePasserBy;
    const int delay = Tools::GetRandom(&npc, AiTuning::Whole(isRare ? RareRespawnMin : RespawnMin),
                                       AiTuning::Whole(isRare ? RareRespawnMax : RespawnMax));
    const bool hasBirthplace = npc.resNpc && !npc.resNpc->bornPos.empty();
    const Vector3 birthplace =
        hasBirthplace ? Vector3Util::Position(*npc.resNpc->bornPos[0]) : npc.m_bornPosition.vec3();
    Put(npc, {1000, 1000, 1000}, false);
    TimerSys::Instance()->AddTimerEventByLeftTime(weakly(&npc, [&npc, birthplace](int) { Put(npc, birthplace, true); }),
                                                  static_cast<float>(delay), /*ignoreTimeScale=*/true);
  }
};

// ---- Home: where the monster stood when it woke up

class Active : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    m_bTree->HandleActivate();
    return TreeStatus::Success;
  }
};

class ReSetActivePos : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    m_bTree->m_activePos = Position();
    return TreeStatus::Success;
  }
};

class CheckWillOutOfFight : public BrelmConditional {
 public:
  TreeStatus onUpdate() override {
    if (Data().m_slinkMonster) return TreeStatus::Failure;
    if (!Target()) return TreeStatus::Success;
    // The hero, as the target of a route, is no quarry.
    if (m_bTree->m_lockPatrolTarget != -1 && Data().m_patrolType == static_cast<int>(PatrolType::RouteTarget))
      return Answer(HasLostItsQuarry());
    const VInt distance = m_bTree->IsFollowPlayer()
                              ? Tools::GetDisToTarget(m_actor, Target())
                              : VInt3::Distance(Target()->GetLogicPosition(), m_bTree->m_activePos);
    return Answer(distance > Data().m_outOfFightDis);
  }

 private:
  bool HasLostItsQuarry() const {
    const auto* quarry = dynamic_cast<SceneActor*>(AiWorld::Actors().GetActorByID(m_bTree->m_lockPatrolTarget));
    if (quarry && quarry->StateType != ActorStateType::Dead && !quarry->IsDead()) return false;
    m_bTree->m_lockPatrolTarget = -1;
    return true;
  }
};

/// Runs home and forgives.
class OutOfFight : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    if (m_bTree->m_activePos == VInt3::zero) m_bTree->m_activePos = m_actor->m_bornPosition;
    Tools::SetNavState(m_actor, m_bTree->m_activePos, EMoveType::Run);
    m_bTree->BehaviorThreatFunc().ClearDamageThreat();
    return TreeStatus::Success;
  }
};

/// Who is nearly there is put on the very spot.
class HasReturnActivePos : public BrelmConditional {
 public:
  SharedFloat stopDistance;

  TreeStatus onUpdate() override {
    if (VInt3::Distance(Position(), m_bTree->m_activePos) > *stopDistance) return TreeStatus::Failure;
    if (!OnlyPressesKeys()) m_actor->SetLogicPosition(m_bTree->m_activePos, true);
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { *stopDistance = VInt::Max(*stopDistance, Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT); }
};

/// Goes on with what it did before it woke up, and may be woken again.
class RecoverState : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    m_bTree->SetCurrentAiStateType(m_bTree->m_stateBeforeActive);
    m_bTree->m_activated = false;
    m_bTree->BehaviorThreatFunc().ChooseThreatTarget();
    return TreeStatus::Success;
  }
};

}  // namespace

void registerPatrolTasks() {
  Declare<IsNeedPath>("IsNeedPath");
  Declare<HandlePath>("HandlePath").field("stopDistance", &HandlePath::stopDistance);
  Declare<IsPathBreak>("IsPathBreak").field("brokenDistance", &IsPathBreak::brokenDistance);
  Declare<IsPathEnd>("IsPathEnd").field("stopDistance", &IsPathEnd::stopDistance);
  Declare<IsNeedPatrol>("IsNeedPatrol");
  Declare<HandlePatrol>("HandlePatrol");
  Declare<IsPatrolEnd>("IsPatrolEnd").field("stopDistance", &IsPatrolEnd::stopDistance);
  Declare<Active>("Active");
  Declare<ReSetActivePos>("ReSetActivePos");
  Declare<CheckWillOutOfFight>("CheckWillOutOfFight");
  Declare<OutOfFight>("OutOfFight");
  Declare<HasReturnActivePos>("HasReturnActivePos").field("stopDistance", &HasReturnActivePos::stopDistance);
  Declare<RecoverState>("RecoverState");
}

}  // namespace brelm::tasks
