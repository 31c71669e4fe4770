// What keeps a monster busy near its target between two attacks.
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/tasks/BrelmTask.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/records/Thousandths.h"
#include "core/time/LockStep.h"

namespace brelm::tasks {
namespace {

using Sides = List<EMoveDirection>;
/// While it steps about, a monster turns to its target when the cosine falls below this.
constexpr VInt kKeepsAnEyeOn(0.85f);

/// Takes short steps to the four sides. A step without a length of its own gets the usual one.
class SteppingTask : public BrelmAction {
 public:
  SharedFloat forwardTime, backwardTime, LRTime;

 protected:
  void OnAwake() override {
    FillIn(forwardTime, AiTuning::Thousandths(AiConstant::ForwardStepTime));
    FillIn(backwardTime, AiTuning::Thousandths(AiConstant::BackwardStepTime));
    FillIn(LRTime, AiTuning::Thousandths(AiConstant::SideStepTime));
    m_LRMoveWeight = AiTuning::Number(AiConstant::SideStepWeight);
    m_vigilantEndTime = VInt::zero;
  }

  /// Draws between the steps along its facing and those across it, and keeps the ones that are free.
  Sides DrawFreeSides(const Sides& lengthwise, EMoveDirection excluded) const {
    Sides sides = RandomFraction() > m_LRMoveWeight ? lengthwise : Sides{EMoveDirection::Left, EMoveDirection::Right};
    sides.removeIf(
        [&](EMoveDirection side) { return side == excluded || !CanWalk(side, m_bTree->m_colliderLayerMask()); });
    return sides;
  }
  EMoveDirection DrawOne(const Sides& sides) const { return sides[RandomIndex(sides.count())]; }
  VInt TimeOf(EMoveDirection side) const {
    return side == EMoveDirection::Forward ? *forwardTime : side == EMoveDirection::Backward ? *backwardTime : *LRTime;
  }
  /// For a step taken although it may not be free.
  VInt DrawTime() const { return RandomFraction() + VInt::PointFive; }

  /// The chance of a step across.
  VInt m_LRMoveWeight;
  VInt m_vigilantEndTime;
};

/// Raises the guard for `minStayTime` or, once it has been hit, for `maxStayTime`; with `vigilant` it walks behind it.
class Block : public SteppingTask {
 public:
  SharedFloat minStayTime, maxStayTime;
  SharedBool vigilant;

  void onStart() override {
    m_actor->m_ActorController->CastBlock(VInt3::zero, true);
    m_notBeHitEndTime = Now() + *minStayTime;
    m_blockEndTime = Now() + *maxStayTime;
    m_blockMoveDir = VInt3::zero;
    if (*vigilant) ChooseStep();
    m_listensTo = m_actor;
    m_actor->RegisterComponentEvent(bind(this, &Block::HandleAttacked));
  }

  TreeStatus onUpdate() override {
    if (Now() > m_notBeHitEndTime || Now() > m_blockEndTime) return TreeStatus::Success;
    if (*vigilant && Now() > m_vigilantEndTime) ChooseStep();
    m_actor->m_ActorController->CastBlock(m_blockMoveDir, true);
    return TreeStatus::Running;
  }

  void onEnd() override {
    if (const auto actor = std::exchange(m_listensTo, nullptr))
      actor->UnRegisterComponentEvent(bind(this, &Block::HandleAttacked));
    // Also when another task cuts this one off: nobody strikes from behind his guard.
    if (HasAgent() && IsIn(ActorStateType::Block)) m_actor->m_ActorController->CastBlock(VInt3::zero, false);
  }

 private:
  void HandleAttacked(const HitEvent& event) {
    if (!event.isHitOrHited) m_notBeHitEndTime = VInt::MaxValue;
  }

  void ChooseStep() {
    using enum EMoveDirection;
    const Sides free = DrawFreeSides({Forward, Backward}, None);
    const EMoveDirection side = DrawOne(free.empty() ? Sides{Right, Forward, Backward, Left} : free);
    m_vigilantEndTime = Now() + (free.empty() ? DrawTime() : TimeOf(side));
    const VInt3 axis = side == Forward || side == Backward ? m_actor->GetLogicForward() : m_actor->GetLogicRight();
    m_blockMoveDir = side == Forward || side == Right ? axis : -axis;
  }

  VInt m_notBeHitEndTime, m_blockEndTime;
  VInt3 m_blockMoveDir;
  LifePtr<SceneActor> m_listensTo;
};

/// Is the target casting a skill close by?
class CanBlock : public BrelmConditional {
 public:
  SharedFloat distance;

  TreeStatus onUpdate() override {
    return Answer(Target() && m_bTree->GetDisTanceToTarget() < *distance &&
                  Target()->StateType == ActorStateType::Skill);
  }
};

/// One step around the target. In the hero's ring it leads inwards while there is room, and outwards when there is too
/// little; elsewhere it keeps the monster's own distance. A kind of step whose time is left out is not taken.
class Vigilant : public SteppingTask {
 public:
  SharedBool needCheckLimit;
  /// In thousandths.
  SharedInt SpeedScale = 1000;

  void onStart() override {
    ScaleSpeed(*SpeedScale > 0 ? FromThousandths(*SpeedScale) : VInt::One);
    BehaviorLimitCircleInfo& ring = m_bTree->BehaviorLimitCircleInfo();
    m_needLimitPos = *needCheckLimit && !LockStep::IsOn() && ring.NeedLimitCircle;
    if (!Target()) return;
    if (m_needLimitPos && ring.NeedForceBack()) {
      ring.ForceMoveBack();
      m_vigilantEndTime = Now() + m_bTree->ForceMoveBackTime;
    } else {
      m_vigilantEndTime = Now() + (m_needLimitPos ? HandleMoveToTargetLimit() : HandleVigilant());
    }
  }

  TreeStatus onUpdate() override {
    if (Now() >= m_vigilantEndTime || !Target() || !IsIn(ActorStateType::Move)) return TreeStatus::Success;
    if (m_actor->m_ActorController) UpdateVigilant(m_actor->m_ActorController->m_enumMoveDir);
    return TreeStatus::Running;
  }

  void onEnd() override {
    if (HasAgent()) ScaleSpeed(VInt::One);
  }

 private:
  using enum EMoveDirection;

  void OnAwake() override {
    m_lengthwise.clear();
    if (*forwardTime > VInt::zero) m_lengthwise.add(Forward);
    if (*backwardTime > VInt::zero) m_lengthwise.add(Backward);
    const bool stepsAcross = *LRTime > VInt::zero;
    SteppingTask::OnAwake();
    if (!stepsAcross) m_LRMoveWeight = VInt::zero;
    if (stepsAcross && m_lengthwise.empty()) m_LRMoveWeight = VInt::One;
  }

  void ScaleSpeed(VInt scale) const {
    if (m_actor->attributeComponent) m_actor->attributeComponent->m_moveData.VigilantSpeedScale(scale);
  }
  bool IsFree(EMoveDirection side) const { return CanWalk(side, m_bTree->m_colliderLayerMask()); }

  // ---- Each of these takes a step and answers how long it is to last

  VInt Step(EMoveDirection side) const {
    if (side == Forward) m_bTree->MoveToForward();
    if (side == Backward) m_bTree->MoveToBackward();
    if (side == Left) m_bTree->MoveToLeft();
    if (side == Right) m_bTree->MoveToRight();
    return TimeOf(side);
  }

  VInt BaseVigilant(EMoveDirection excluded) const {
    if (const Sides free = DrawFreeSides(m_lengthwise, excluded); !free.empty()) return Step(DrawOne(free));
    Sides any = m_lengthwise;
    if (m_LRMoveWeight > VInt::zero) any.addRange({Left, Right});
    if (!any.empty()) Step(DrawOne(any));
    return DrawTime();
  }

  VInt HandleVigilant() const {
    const VInt distance = m_bTree->GetDisTanceToTarget();
    const bool canForward = m_lengthwise.contains(Forward), canBackward = m_lengthwise.contains(Backward);
    if (LockStep::IsLogging())
      LockStep::Log(m_actor->m_uniqueID, " Vigilant dis:", distance.ToString(), "  target:", Target()->m_uniqueID,
                    " canFwd:", canForward, " canBwd:", canBackward);
    VInt time;
    if (canForward && distance > MaxVigilantDis()) {
      time = IsFree(Forward) ? (Step(Forward), DrawTime()) : BaseVigilant(Backward);
    } else if (canBackward && distance < MinVigilantDis()) {
      time = IsFree(Backward) ? Step(Backward) : BaseVigilant(Forward);
    } else {
      time = BaseVigilant(None);
    }
    // Behind a target that moves it decides more often.
    return !LockStep::IsOn() && Target()->StateType == ActorStateType::Move ? time * VInt(0.3f) : time;
  }

  VInt HandleMoveToTargetLimit() const {
    using enum ChangeLimitStateType;
    if (!Target()->behaviorComponent) return BaseVigilant(EMoveDirection::None);
    const ActorBehaviorComponent& ring = *Target()->behaviorComponent;
    const auto& capacity = BehaviorLimitCircleInfo::Shared();
    const int inside = ring.InAreaActorListCount(), middle = ring.MiddleAreaActorListCount();
    const VInt distance = m_bTree->GetDisTanceToTarget(), in = m_bTree->InSideRadius, out = m_bTree->OutSideRadius;

    switch (m_bTree->CurAIPosType()) {
      case AIPosType::Middle:
        if (inside < capacity.m_InSideLimitNum)
          return Advance(in, ReadyEnterInArea, [&] { return distance - Tools::GetRandom(m_actor, VInt::One, in); });
        if (middle - ring.m_readyLeaveMiddleAreaNum > capacity.m_MiddleSideLimitNum &&
            CanWalk(Backward, m_bTree->m_sceneColliderLayerMask()))
          return Retreat(ReadyLeaveMiddleArea);
        return BaseVigilant(Backward);
      case AIPosType::InSide:
        if (m_bTree->BehaviorLimitCircleInfo().m_canChooseAttack())
          return distance > Data().m_initAttackDistance ? CloseIn() : BaseVigilant(Backward);
        if (inside - ring.m_readyLeaveInAreaNum > capacity.m_InSideLimitNum && IsFree(Backward))
          return Retreat(ReadyLeaveInArea);
        return BaseVigilant(Backward);
      default:
        if (distance > out * 2) {
          Tools::SetNavState(m_actor, m_bTree->GetForwardPos(Tools::GetRandom(m_actor, out, out + in)),
                             EMoveType::WalkForward);
          return *forwardTime;
        }
        if (middle >= capacity.m_MiddleSideLimitNum) return BaseVigilant(Forward);
        return Advance(out, ReadyEnterMiddleArea, [&] { return Tools::GetRandom(m_actor, in + VInt::One, out); });
    }
  }

  /// Into the band within that radius, unless somebody stands in front.
  template <class DrawWay>
  VInt Advance(VInt radius, ChangeLimitStateType announced, DrawWay drawWay) const {
    constexpr EMoveDirection ahead = EMoveDirection::Forward;
    if (!CanWalk(ahead, m_bTree->m_navColliderLayerMask())) return BaseVigilant(EMoveDirection::None);
    if (Tools::CheckCanMoveByDir(m_actor, ahead, m_bTree->GetDisTanceToTarget() - radius,
                                 m_bTree->m_sceneColliderLayerMask()) &&
        !IsWalledOff()) {
      Tools::MoveToPos(m_actor, m_bTree->GetForwardPos(drawWay()), EMoveType::WalkForward);
    } else {
      Tools::SetNavState(m_actor, Target()->GetLogicPosition(), EMoveType::WalkForward);
    }
    m_bTree->BehaviorLimitCircleInfo().SetChangeLimitState(announced);
    return *forwardTime;
  }

  /// To where it can strike.
  VInt CloseIn() const {
    if (!IsWalledOff()) return Step(Forward);
    Tools::SetNavState(m_actor, Target()->GetLogicPosition(), EMoveType::Run);
    return *forwardTime;
  }

  VInt Retreat(ChangeLimitStateType announced) const {
    m_bTree->BehaviorLimitCircleInfo().SetChangeLimitState(announced);
    return Step(Backward);
  }

  // ---- During the step

  void UpdateVigilant(EMoveDirection side) {
    if (side != None && !IsFree(side)) {
      m_vigilantEndTime = VInt::zero;
      return;
    }
    FaceTarget(kKeepsAnEyeOn, m_bTree->GetRotateSpeed(VInt::negativeOne));
    if (m_needLimitPos || !m_lengthwise.contains(Forward)) return;
    const bool isAtTheRim = VInt::Abs(MaxVigilantDis() - m_bTree->GetDisTanceToTarget()) <= VInt::One;
    if (isAtTheRim && CanWalk(Forward, m_bTree->m_enemyMoveLayerMask())) m_vigilantEndTime = Now() + Step(Forward);
  }

  /// The steps along its facing that it may take.
  Sides m_lengthwise;
  bool m_needLimitPos = false;
};

/// Is the target within the distances that the monster likes?
class CanScatter : public BrelmConditional {
 public:
  TreeStatus onUpdate() override {
    return Answer(Target() && MinVigilantDis() < m_bTree->GetDisTanceToTarget() &&
                  m_bTree->GetDisTanceToTarget() < MaxVigilantDis());
  }
};

/// Sidesteps half round the target, for two seconds at most.
class Scatter : public BrelmAction {
 public:
  void onStart() override {
    const VInt halfRound = VInt::PI * m_bTree->GetDisTanceToTarget() / m_actor->GetMoveSpeed();
    const int obstacles = m_bTree->m_colliderLayerMask();
    const bool goesRight =
        !CanWalk(EMoveDirection::Left, obstacles) && (CanWalk(EMoveDirection::Right, obstacles) || RandomIndex(2) == 0);
    goesRight ? m_bTree->MoveToRight() : m_bTree->MoveToLeft();
    endTime = Now() + VInt::Min(halfRound, VInt::Two);
  }

  TreeStatus onUpdate() override {
    if (endTime <= Now() || !Target()) return TreeStatus::Success;
    FaceTarget(kKeepsAnEyeOn, m_bTree->GetRotateSpeed(VInt::negativeOne));
    return TreeStatus::Running;
  }

 private:
  VInt endTime;
};

template <class Task>
TypeBuilder<Task> declareStepping(const char* name) {
  return Declare<Task>(name)
      .field("forwardTime", &Task::forwardTime)
      .field("backwardTime", &Task::backwardTime)
      .field("LRTime", &Task::LRTime);
}

}  // namespace

void registerGuardTasks() {
  declareStepping<Block>("Block")
      .field("minStayTime", &Block::minStayTime)
      .field("maxStayTime", &Block::maxStayTime)
      .field("vigilant", &Block::vigilant);
  Declare<CanBlock>("CanBlock").field("distance", &CanBlock::distance);
  declareStepping<Vigilant>("Vigilant")
      .field("needCheckLimit", &Vigilant::needCheckLimit)
      .field("SpeedScale", &Vigilant::SpeedScale);
  Declare<CanScatter>("CanScatter");
  Declare<Scatter>("Scatter");
}

}  // namespace brelm::tasks
