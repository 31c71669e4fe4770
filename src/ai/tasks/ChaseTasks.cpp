// Towards the target or the player, and away from the target.
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/MonsterQueueManager.h"
#include "ai/tasks/BrelmTask.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "schema/enums/FollowType.h"

namespace brelm::tasks {
namespace {

class LookAtTarget : public BrelmAction {
 public:
  SharedFloat turnFactor;
  /// Riders only.
  SharedFloat offsetAngle;

  TreeStatus onUpdate() override {
    if (!Target() || IsIn(ActorStateType::Skill | ActorStateType::Damage | ActorStateType::Dead) || IsNavigating())
      return TreeStatus::Success;
    const VInt speed = m_bTree->GetRotateSpeed(*turnFactor);
    if (m_actor->viewComponent && m_actor->viewComponent->m_isOnMount()) {
      Tools::LookAtTargetWithOffsetAngle(m_actor, Target(), speed, *offsetAngle);
    } else {
      FaceTarget(m_startRotateAngle, speed);
    }
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { m_startRotateAngle = AiTuning::Number(AiConstant::LookAtCosine); }

  VInt m_startRotateAngle;
};

/// Is the target too far or, with the ring, is there room further in? Who looks elsewhere turns first.
class CanChaseTarget : public BrelmConditional {
 public:
  SharedFloat compareDistance;
  SharedBool needCheckLimit, needQueue;

  TreeStatus onUpdate() override {
    if (!Target()) {
      Tools::SetIdleState(m_actor);
      return TreeStatus::Failure;
    }
    if (*needQueue && MonsterQueueManager::Instance()->CheckCanEnterQueueState(*m_bTree)) return TreeStatus::Success;
    // Asking enters the monster in the ring's count, whatever comes of the rest.
    const AIPosType band = m_bTree->CurAIPosType();
    if (LeadsAwayFromThePlayer() || !IsFreeToGo()) return TreeStatus::Failure;
    if (*needCheckLimit && NeedsPlaceInRing()) return Answer(HasRoomFurtherIn(band));

    if (m_bTree->GetDisTanceToTarget() <= *compareDistance) return TreeStatus::Failure;
    if (m_bTree->m_currentAiStateType() == EAIStateType::AS_FollowHero) m_bTree->m_needTrunRotation = true;
    return TreeStatus::Success;
  }

 private:
  void OnAwake() override { FillIn(compareDistance, MaxVigilantDis()); }

  /// A follower then looks for another target.
  bool LeadsAwayFromThePlayer() const {
    if (!m_bTree->IsFollowPlayer()) return false;
    if (Tools::GetDisToTarget(Target(), Tools::GetCurCampPlayer(m_actor->attrCompCamp())) <= m_bTree->m_maxFollowDis())
      return false;
    m_bTree->BehaviorThreatFunc().ChooseThreatTarget(true);
    return true;
  }

  bool IsFreeToGo() const {
    constexpr VInt kFacing(0.87f), kTurnFactor(0.2f);
    if (IsIn(ActorStateType::Skill)) return false;
    if (Tools::GetForwardDot(m_actor, Target()) < kFacing && !IsNavigating()) {
      Tools::SetLookAtTarget(m_actor, Target(), m_bTree->GetRotateSpeed(kTurnFactor));
      return false;
    }
    // Elites push through.
    return CanWalk(EMoveDirection::Forward, m_bTree->m_navColliderLayerMask()) || !m_actor->CanExecuteLogic() ||
           Data().m_quality >= Constants::ELITE_MIN_QULITY;
  }

  bool HasRoomFurtherIn(AIPosType band) const {
    const auto& ring = Target()->behaviorComponent;
    if (m_bTree->CurFightPosType() == FightPosType::FightArea || !ring) return false;
    const auto& capacity = BehaviorLimitCircleInfo::Shared();
    if (band == AIPosType::Middle) return ring->InAreaActorListCount() < capacity.m_InSideLimitNum;
    return band == AIPosType::OutSide && ring->MiddleAreaActorListCount() < capacity.m_MiddleSideLimitNum;
  }
};

/// Straight at the target while the way is free; otherwise by navigation, and then for some seconds.
class ChaseTarget : public BrelmAction {
 public:
  SharedBool needCheckLimit, needQueue;
  /// Tree files set it; it changes nothing.
  SharedFloat stopDistance;

  TreeStatus onUpdate() override {
    if (!Target()) {
      Tools::SetIdleState(m_actor);
      return TreeStatus::Success;
    }
    const auto& queues = MonsterQueueManager::Instance();
    if (*needQueue && queues->CheckCanEnterQueueState(*m_bTree)) queues->QueueStateMove(*m_bTree);

    if (!*needCheckLimit || LockStep::IsOn()) {
      Go(Target()->GetLogicPosition(), MayGoStraight(), EMoveType::Run);
    } else if (m_bTree->CurAIPosType() == AIPosType::OutSide) {
      GoIntoBand(m_bTree->InSideRadius + VInt::One, m_bTree->OutSideRadius, EMoveType::Run);
      m_bTree->BehaviorLimitCircleInfo().SetChangeLimitState(ChangeLimitStateType::ReadyEnterMiddleArea);
    } else if (m_bTree->CurAIPosType() == AIPosType::Middle) {
      GoIntoBand(VInt::One, m_bTree->InSideRadius, EMoveType::WalkForward);
    }
    return TreeStatus::Success;
  }

 private:
  static constexpr VInt m_navStayTime = 5, m_navBeginDis = 20;

  bool MayGoStraight() const {
    if (!CanWalk(EMoveDirection::Forward, m_bTree->m_sceneColliderLayerMask())) return false;
    if (LockStep::IsOn()) return true;
    // Stairs and slopes need the mesh. So does the whole way round a wall: who walks along it has it no longer ahead.
    if (VInt::Abs(Position().y - Target()->GetLogicPosition().y) > VInt::One || IsWalledOff()) return false;
    return (m_actor->CanExecuteLogic() && !m_actor->IsFriend()) || m_bTree->GetDisTanceToTarget() < m_navBeginDis;
  }

  void GoIntoBand(VInt inner, VInt outer, EMoveType pace) const {
    // The probe ends at the band, and the target may be near behind a wall.
    const VInt probe = VInt::Min(m_bTree->GetDisTanceToTarget() - outer, VInt::Num100);
    const bool isFree =
        Tools::CheckCanMoveByDir(m_actor, EMoveDirection::Forward, probe, m_bTree->m_sceneColliderLayerMask()) &&
        !IsWalledOff();
    Go(isFree ? m_bTree->GetForwardPos(Tools::GetRandom(m_actor, inner, outer)) : Target()->GetLogicPosition(), isFree,
       pace);
  }

  void Go(const VInt3& place, bool isStraight, EMoveType pace) const {
    if (Now() < m_bTree->m_navEndTime) return Tools::SetNavState(m_actor, place, EMoveType::Run);
    if (isStraight) return Tools::MoveToPos(m_actor, place, pace);
    m_bTree->m_navEndTime = Now() + m_navStayTime;
    Tools::SetNavState(m_actor, place, pace);
  }
};

/// Runs to a place so far beyond the target and to its left or, with `AsFinalPoint`, to that place of the map. It gives
/// up when it has been blocked for two seconds.
class MoveToTarget : public BrelmAction {
 public:
  SharedFloat offsetX, offsetY;
  SharedBool AsFinalPoint;

  void onStart() override {
    if (*AsFinalPoint) {
      targetPos = {*offsetX, Position().y, *offsetY};
    } else if (Target()) {
      VInt3 ahead = Target()->GetLogicPosition() - Position();
      ahead.y = VInt::zero;
      ahead.Normalize();
      targetPos = Target()->GetLogicPosition() + ahead * *offsetX + ahead.RotateY(-90) * *offsetY;
    } else {
      return;
    }
    Tools::SetNavState(m_actor, targetPos, EMoveType::Run);
  }

  TreeStatus onUpdate() override {
    const bool isThere = targetPos == VInt3::zero || (targetPos - Position()).sqrMagnitude() < stopDistanceSqr;
    if (isThere || !IsIn(ActorStateType::Move)) return TreeStatus::Success;
    const auto& controller = m_actor->m_ActorController;
    if (!controller ||
        (controller->CanMove(VInt3::zero) && CanWalk(EMoveDirection::Forward, m_bTree->m_sceneColliderLayerMask()))) {
      startPauseTime = VInt::zero;
      return TreeStatus::Running;
    }
    if (startPauseTime == VInt::zero) startPauseTime = Now();
    if (Now() - startPauseTime > stopTime) return TreeStatus::Success;
    Tools::SetNavState(m_actor, targetPos, EMoveType::Run);
    return TreeStatus::Running;
  }

  void onEnd() override { targetPos = VInt3::zero; }

 private:
  static constexpr VInt stopTime = VInt::Two, stopDistanceSqr = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;

  void OnAwake() override { startPauseTime = VInt::zero; }

  VInt3 targetPos;
  VInt startPauseTime;
};

/// Runs after the player until it is near enough. The player's own other cards keep to two slots behind.
class FollowPlayer : public BrelmAction {
 public:
  SharedFloat maxFollowIdleDis;
  FollowType followType = FollowType::None;

  TreeStatus onUpdate() override {
    SceneActor* leader = Leader();
    if (!leader) return TreeStatus::Success;
    if (m_actor->GetSceneActorType() == ActorType::Player && !m_actor->m_isHero() &&
        CacheLuaVariable::Shared().m_isMultiActorGame) {
      MultiActorsFollowPlayerByDis();
    } else if (Tools::GetDisToTarget(m_actor, leader) > OrElse(maxFollowIdleDis, m_bTree->m_maxFollowIdleDis())) {
      Tools::SetNavState(m_actor, leader, EMoveType::Run);
    } else {
      if (std::exchange(m_bTree->m_needTrunRotation, false) && m_actor->moveComponent)
        m_actor->moveComponent->RotationComponent->LookAt(leader->GetLogicEulerAngel().y,
                                                          m_bTree->GetRotateSpeed(VInt::zero));
      Tools::SetIdleState(m_actor);
    }
    return TreeStatus::Success;
  }

 private:
  SceneActor* Leader() const {
    BattleTeamMgr& teams = *BattleTeamMgr::Instance();
    if (followType == FollowType::TeamLeader) return teams.GetMainCard(teams.TeamLeader());
    return teams.CheckIsMainCard(m_actor->m_SerialID) ? nullptr : Tools::GetCurCampPlayer(m_actor->attrCompCamp());
  }

  void MultiActorsFollowPlayerByDis() const {
    const CardActor* player = Tools::GetCurCampPlayer(m_actor->attrCompCamp());
    if (!player) return;
    const int angle = AiTuning::Whole(AiConstant::FollowAngle);
    const VInt3 a = SlotBehind(*player, angle), b = SlotBehind(*player, -angle);
    const List<CardActor*> cards = BattleTeamMgr::Instance()->GetFightCards();
    if (cards.count() < 3) return Tools::SetNavState(m_actor, a, EMoveType::Run);

    // The closest of the four pairs of a card and a slot decides for both cards.
    const auto other =
        std::ranges::find_if(cards, [&](const CardActor* card) { return !card->m_isHero() && card != m_actor; });
    const VInt3 here = Position(), there = other == cards.end() ? VInt3::zero : (*other)->GetLogicPosition();
    const std::array gaps{(a - here).sqrMagnitude(), (b - here).sqrMagnitude(), (a - there).sqrMagnitude(),
                          (b - there).sqrMagnitude()};
    const auto closest = std::ranges::min_element(gaps, std::less<>()) - gaps.begin();
    const bool takesA = closest == 0 || closest == 3;
    const VInt speedAdd =
        CalculateFollowSpeedAdd(gaps[takesA ? 0 : 1], m_actor->GetMoveSpeed(), player->GetMoveSpeed());
    Tools::SetNavState(m_actor, takesA ? a : b, EMoveType::Run, speedAdd, VInt::One);
  }

  /// On the player's side of the wall at his back.
  VInt3 SlotBehind(const CardActor& player, int degrees) const {
    const VInt3 waist = player.GetLogicPosition() + VInt3::up;
    VInt3 slot = waist + player.GetLogicForward().RotateY(degrees) * AiTuning::Thousandths(AiConstant::FollowRadius);
    if (MapDatas::CheckColliderArea(waist, slot)) Tools::CheckRaycastCollider(m_actor->GetViewRadius(), waist, slot);
    return slot - VInt3::up;
  }

  /// Slows down near the slot, and never speeds up.
  static VInt CalculateFollowSpeedAdd(VInt disSqr, VInt selfSpeed, VInt anotherSpeed) {
    constexpr VInt kSlowDown(0.6f), kSlowDownDisSqr = VInt::Two;
    const VInt lag = VInt::Max(disSqr - kSlowDownDisSqr, VInt::zero) / VInt::Two;
    return VInt::Clamp(anotherSpeed / selfSpeed - VInt::One + (lag - kSlowDown), -VInt::PointEight, VInt::zero);
  }
};

/// Turns tail, to the first side that is free, until it has its distance.
class RunAway : public BrelmAction {
 public:
  float keepDistance = 0;

  void onStart() override {
    if (!Target()) return;
    const VInt keep(keepDistance);
    const VInt probe = VInt::Min(keep - m_bTree->GetDisTanceToTarget(), keep * VInt::PointFive);
    const VInt3 back = -m_actor->GetLogicForward(), right = m_actor->GetLogicRight();
    const std::tuple<EMoveDirection, VInt, VInt3> ways[] = {
        {EMoveDirection::Backward, probe, back},
        {EMoveDirection::Left, probe, -right},
        {EMoveDirection::Right, probe, right},
        {EMoveDirection::Backward, ActorController::m_maxCollideDisForAI, back}};
    for (const auto& [side, length, dir] : ways) {
      if (Tools::CheckCanMoveByDir(m_actor, side, length, Obstacles()))
        return Tools::SetMoveState(m_actor, dir, EMoveType::Run, EMoveDirection::Forward);
    }
    Tools::SetIdleState(m_actor);
  }

  TreeStatus onUpdate() override {
    const bool isFleeing =
        Target() && VInt(keepDistance) > m_bTree->GetDisTanceToTarget() && IsIn(ActorStateType::Move);
    return DoneWhen(!isFleeing || !CanWalk(EMoveDirection::Forward, Obstacles()));
  }

 private:
  /// Nobody stands in a boss's way.
  int Obstacles() const {
    return Data().m_quality < Constants::BOSS_MIN_QUALITY ? m_bTree->m_colliderLayerMask()
                                                          : m_bTree->m_sceneColliderLayerMask();
  }
};

}  // namespace

void registerChaseTasks() {
  Declare<LookAtTarget>("LookAtTarget")
      .field("turnFactor", &LookAtTarget::turnFactor)
      .field("offsetAngle", &LookAtTarget::offsetAngle);
  Declare<CanChaseTarget>("CanChaseTarget")
      .field("compareDistance", &CanChaseTarget::compareDistance)
      .field("needCheckLimit", &CanChaseTarget::needCheckLimit)
      .field("needQueue", &CanChaseTarget::needQueue);
  Declare<ChaseTarget>("ChaseTarget")
      .field("needCheckLimit", &ChaseTarget::needCheckLimit)
      .field("stopDistance", &ChaseTarget::stopDistance)
      .field("needQueue", &ChaseTarget::needQueue);
  Declare<MoveToTarget>("MoveToTarget")
      .field("offsetX", &MoveToTarget::offsetX)
      .field("offsetY", &MoveToTarget::offsetY)
      .field("AsFinalPoint", &MoveToTarget::AsFinalPoint);
  Declare<FollowPlayer>("FollowPlayer")
      .field("maxFollowIdleDis", &FollowPlayer::maxFollowIdleDis)
      .field("followType", &FollowPlayer::followType);
  Declare<RunAway>("RunAway").field("keepDistance", &RunAway::keepDistance);
}

}  // namespace brelm::tasks
