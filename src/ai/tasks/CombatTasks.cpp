// Deciding to attack, attacking, and getting out of harm's way.
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/BehaviorUpdateManager.h"
#include "ai/tasks/BrelmTask.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/logging/DebugBr.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm::tasks {
namespace {

/// Presses a key and lasts as long as the skill: `singleKey`, the keys of `tableKey` as one combo, or without either
/// the next of the monster's own chain. Between the ticks it watches the skill, and turns or walks with it.
class Attack : public BrelmAction {
 public:
  std::string singleKey;
  List<std::string> tableKey;
  SharedBool canRotate;
  SharedFloat moveDistance;
  /// Degrees off the line to the target.
  SharedFloat offsetAngle;

  int poolHint() const override { return 600; }

  void onStart() override {
    m_curState = m_bTree->TargetExist() ? TreeStatus::Running : TreeStatus::Failure;
    if (m_curState == TreeStatus::Failure) return;
    if (m_actor->moveComponent) m_actor->moveComponent->RotationComponent->SetRotaEnable(false);
    m_startPos = Position();
    curIndex = 0;
    if (PressFirstKey()) AwaitSkill();
  }

  TreeStatus onUpdate() override {
    // In lockstep the others do not know the player's switch.
    const bool isShared = LockStep::IsOn() && !OnlyPressesKeys();
    return singleKey == SkillKey::Peerless && !isShared && !BehaviorUpdateManager::CanUsePeerless()
               ? TreeStatus::Failure
               : m_curState;
  }

  void onEnd() override {
    m_curState = TreeStatus::Inactive;
    for (const int timer : std::exchange(timeSeq, {})) {
      if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveFrameEvtByLeftFrame(timer);
    }
    if (!HasAgent()) return;
    Walk(VInt3::zero);
    m_bTree->BehaviorLimitCircleInfo().SetCanChooseAttack(false);
  }

 private:
  /// In a chain: a turn without a skill.
  static constexpr char kRest[] = "0";

  void OnAwake() override {
    m_curState = TreeStatus::Inactive;
    SetCageShut(true);
  }
  void InitDelegate() override { m_bTree->AddUpdateDelegate(bind(this, &Attack::Watch)); }

  /// A cage cannot be hurt before it has cast its first skill.
  void SetCageShut(bool isShut) const {
    if (Data().m_type == MonsterTypeEnum::Cage && m_actor->attributeComponent)
      m_actor->attributeComponent->IgnoreDamage = isShut;
  }

  // ---- Keys

  // Each tells whether there is a skill to await. Whoever hears of it may take the monster off the map.

  bool Play(const std::string& key) const {
    const LifePtr<SceneActor> monster = m_actor;
    Tools::PlayMonsterSkill(m_actor, key, false);
    return bool(monster);
  }

  bool Press(const std::string& key) {
    curSkillKey = key;
    if (!Play(key)) return false;
    SetCageShut(false);
    return true;
  }

  bool PressFirstKey() {
    if (tableKey.empty() && singleKey.empty()) return PressNextOfChain();
    if (tableKey.empty() && singleKey == SkillKey::Peerless && !Tools::CanUsePeerless(m_actor)) return false;
    return Press(tableKey.empty() ? singleKey : tableKey[0]);
  }

  /// The same key again goes on with the combo at once; another one waits for the attack interval.
  bool PressNextOfChain() {
    DebugBr::Log("[AI] An attack without a key takes the monster's chain");
    BrBehaviorTree& agent = *m_bTree;
    const List<std::string>& chain = agent.m_skillChain();
    int& index = agent.m_curSkillIndex();
    const int next = index + 1 < chain.count() ? index + 1 : 0;
    const bool hasPrevious = index >= 0 && index < chain.count();
    const bool isWindowAhead =
        agent.m_skillInputEndTime > VInt::zero && agent.m_skillInputBeginTime > VInt::Max(Now(), VInt::zero);
    const bool isAnotherKey = hasPrevious && chain[index] != chain[next];
    if (isWindowAhead || (isAnotherKey && Now() <= agent.m_skillInputEndTime + agent.m_attackInterval())) {
      agent.m_attackEndTime = Now();
      return false;
    }
    if (hasPrevious && !isAnotherKey && agent.m_skillInputEndTime > VInt::zero && Now() > agent.m_skillInputEndTime)
      agent.m_skillInputEndTime = VInt::negativeOne;

    index = next;
    curSkillKey = chain.empty() ? "" : chain[index];
    if (curSkillKey != kRest) return chain.empty() || Play(curSkillKey);
    Tools::SetIdleState(m_actor);
    return true;
  }

  /// A frame later it is known whether the key has started a skill.
  int AwaitSkill() {
    m_bTree->m_attackEndTime = Now() + VInt::One;
    return TimerSys::Instance()->AddFrameEvtByLeftFrame(
        weakly(m_bTree, [self = Ptr(this)](int) { self->CheckAttackInputSuc(); }), 1);
  }

  void CheckAttackInputSuc() const {
    if (curSkillKey == kRest) return;
    BrBehaviorTree& agent = *m_bTree;
    agent.m_attackEndTime = Now();
    if (const Ptr<CCombo> combo = agent.m_behaviorComponent->GetCurrentSkill()) {
      if (combo->m_comboBeginTime == VInt::zero) combo->m_comboBeginTime = AiWorld::Now();
      const CSkill& skill = *combo->m_skill;
      if (m_actor->fightLogicComponent->SkillRunTime < skill.m_hardTime.y) {
        agent.m_attackEndTime = Now() + skill.m_hardTime.y;
        agent.m_skillInputBeginTime = Now() + skill.m_inputTime.x;
        agent.m_skillInputEndTime = Now() + skill.m_inputTime.y;
      }
    }
    agent.m_lastAttackEndTime = agent.m_attackEndTime;
  }

  // ---- Between the ticks

  void Watch() {
    if (m_curState == TreeStatus::Inactive) return;
    if (*moveDistance > VInt::zero) {
      MoveUpdate();
    } else if (*canRotate) {
      RotateUpdate();
    }
    if (m_curState == TreeStatus::Running) SkillInputUpdate();
  }

  void SkillInputUpdate() {
    if (!IsIn(ActorStateType::Skill)) {
      m_curState = TreeStatus::Success;
    } else if (m_bTree->m_attackEndTime < Now() && curIndex + 1 < tableKey.count()) {
      if (Press(tableKey[++curIndex])) timeSeq.add(AwaitSkill());
    }
  }

  void RotateUpdate() const {
    const Ptr<CCombo> combo = m_bTree->m_behaviorComponent->GetCurrentSkill();
    if (!combo || !combo->m_skill->CanRoateDuringSkill(Now() - combo->m_comboBeginTime)) return;
    const VInt speed = combo->m_skill->m_rotateSpeed;
    if (*offsetAngle > VInt::zero) return Tools::LookAtTargetWithOffsetAngle(m_actor, Target(), speed, *offsetAngle);
    Tools::SetLookAtTarget(m_actor, Target(), speed);
  }

  void MoveUpdate() {
    if (m_startPos == VInt3::zero) return;
    if (VInt3::Distance(Position(), m_startPos) >= *moveDistance) {
      m_startPos = VInt3::zero;
      Walk(VInt3::zero);
    } else if (!Target()) {
      Walk(m_actor->GetLogicForward());
    } else if (Tools::GetDisToTarget(m_actor, Target()) > m_actor->GetViewRadius() + Target()->GetViewRadius()) {
      Walk((Target()->GetLogicPosition() - Position()).RotateY(offsetAngle->scalari()).normalized());
    }
  }

  void Walk(const VInt3& dir) const {
    if (m_actor->m_ActorController) m_actor->m_ActorController->m_MoveDir = dir;
  }

  TreeStatus m_curState = TreeStatus::Inactive;
  int curIndex = 0;
  std::string curSkillKey;
  /// The timers of a combo's later keys.
  List<int> timeSeq;
  /// Zero once the walk is over.
  VInt3 m_startPos;
};

/// A monster's attack; range alone, for traps; a launcher that aims from where it stands; the interval alone.
enum class AttackType { Monster, Distance, Ballista, NoNeedTarget };

/// May the attack with this key begin? A monster that does not face its target yet turns, and the question runs on.
class CanAttack : public BrelmConditional {
 public:
  /// Without a key, for the monster's chain, only the ring decides.
  SharedString key;
  SharedBool needCheckLimit;
  SharedFloat rotateFactor;
  /// The chance, each time it is asked.
  SharedFloat attackWeight = VInt::One;
  AttackType attackType = AttackType::Monster;

  void onStart() override {
    if (attackType == AttackType::Monster) m_isReady = IsReady();
  }

  TreeStatus onUpdate() override {
    if (attackType == AttackType::NoNeedTarget) return Answer(HasRested());
    if (!Target()) return TreeStatus::Failure;
    if (attackType == AttackType::Distance) return Answer(Tools::GetDisToTarget(m_actor, Target()) <= m_skillRange);
    if (attackType == AttackType::Ballista) return Answer(Aim());

    if (!m_isReady) {
      if (!LockStep::IsOn() && Target()->StateType == ActorStateType::Move) m_isRotating = false;
      if (!m_isRotating) return TreeStatus::Failure;
      if (Tools::GetForwardDot(m_actor, Target()) < m_angleDot) {
        Tools::SetLookAtTarget(m_actor, Target(), m_trunSpeed);
        return TreeStatus::Running;
      }
      m_isRotating = false;
    }
    if (key->empty()) return Answer(CheckLimit());
    const bool needsPlace = *needCheckLimit && NeedsPlaceInRing();
    return Answer(m_bTree->GetDisTanceToTarget() <= m_skillRange && (!needsPlace || CheckLimit()));
  }

 private:
  void OnAwake() override {
    constexpr VInt kUsualTurn(0.2f), kUsualFacing(0.95f);
    m_isReady = m_isRotating = false;
    m_trunSpeed = m_bTree->GetRotateSpeed(*rotateFactor == VInt::zero ? kUsualTurn : *rotateFactor);
    m_angleDot = AiTuning::Thousandths(AiConstant::AttackFacingCosine);
    if (m_angleDot <= VInt::zero) m_angleDot = kUsualFacing;
    m_skillRange = RangeOfKey();
  }

  /// That of the last step of the key's combos that needs no key before it.
  VInt RangeOfKey() const {
    constexpr int kKeysBefore = 1;
    VInt range = VInt::Two;
    if (!m_actor->comboComponent) return range;
    for (const Ptr<ResCombo>& row : m_actor->comboComponent->GetComboListByKey(*key)) {
      const bool followsAKey = std::ranges::any_of(row->condition, [](const Ptr<ResComboCondition>& condition) {
        return condition->type == kKeysBefore && !condition->strParam.empty();
      });
      if (row->Begin != 1 && followsAKey) continue;
      if (const Ptr<ResSkill> skill = TableHelper::GetResSkill(row->SkillID))
        range = FromThousandths(skill->skillrange);
    }
    return range;
  }

  bool HasRested() const { return m_bTree->m_attackInterval() + m_bTree->m_lastAttackEndTime <= Now(); }

  bool IsReady() {
    if (IsIn(ActorStateType::Damage | ActorStateType::Dead | ActorStateType::Block)) return false;
    if (*key == SkillKey::Peerless) return Tools::CanUsePeerless(m_actor);
    if (!Target() || (m_bTree->m_attackInterval() > VInt::zero && !HasRested())) return false;
    if (Data().m_type == MonsterTypeEnum::FlagSolider || !m_actor->moveComponent) return false;
    if (m_actor->moveComponent->RotationComponent->isRotating() && Data().m_quality < Constants::ELITE_MIN_QULITY)
      return false;
    if (RandomFraction() > *attackWeight) return false;

    const VInt dot = Tools::GetForwardDot(m_actor, Target());
    if (dot >= VInt::PointEight) return true;
    // A target behind its back is left to the tasks that turn.
    m_isRotating = dot >= VInt::zero;
    if (m_isRotating) {
      Tools::SetIdleState(m_actor);
      Tools::SetLookAtTarget(m_actor, Target(), m_trunSpeed);
    }
    return false;
  }

  bool Aim() const {
    constexpr VInt kAimed(0.95f);
    const VInt distance = Tools::GetDisToTarget(m_actor, Target());
    const auto& probe = m_actor->actorColliderComponent;
    if (!HasRested() || distance > m_skillRange || !probe) return false;
    const VInt3 line = Target()->GetLogicPosition() - Position();
    if (!m_actor->m_isPendant && probe->CheckHasTargetByDir(line, distance, m_bTree->m_sceneColliderLayerMask()))
      return false;
    const bool isAimed = Tools::GetForwardDot(m_actor, Target()) >= kAimed;
    Tools::SetLookAtTarget(m_actor, Target(), isAimed ? VInt::MaxValue : m_trunSpeed);
    return isAimed && !IsIn(ActorStateType::Dead | ActorStateType::Damage);
  }

  bool CheckLimit() const {
    return m_bTree->CurFightPosType() == FightPosType::FightArea &&
           m_bTree->BehaviorLimitCircleInfo().m_canChooseAttack();
  }

  VInt m_trunSpeed, m_angleDot, m_skillRange;
  /// As of this start; and whether some start has begun a turn.
  bool m_isReady = false, m_isRotating = false;
};

/// Has that combo hit the target lately?
class Hitjudgment : public BrelmConditional {
 public:
  SharedInt comboBegin;

  TreeStatus onUpdate() override { return Answer(m_bTree->BehaviorHitRecordFunc().CheckHasHitCombo(*comboBegin)); }
};

/// Can the actor, knocked into the air, roll out of it? At most once in the interval.
class CanRollUp : public BrelmConditional {
 public:
  SharedFloat interval;

  TreeStatus onUpdate() override {
    if (m_bTree->m_lastRollUpTime + *interval > Now()) return TreeStatus::Failure;
    const HitFloating* flight = DamageState::FloatingOf(m_actor);
    if (!flight || !flight->CanRollUp()) return TreeStatus::Failure;
    m_bTree->m_lastRollUpTime = Now();
    return TreeStatus::Success;
  }
};

class RollUp : public BrelmAction {
 public:
  TreeStatus onUpdate() override {
    m_actor->m_ActorController->CastRollUp(m_actor->GetLogicForward());
    return TreeStatus::Success;
  }
};

/// Dodges, so many degrees off its facing.
class Duck : public BrelmAction {
 public:
  SharedFloat OffsetAngle;

  void onStart() override {
    m_actor->m_ActorController->m_MoveDir = m_actor->GetLogicForward().RotateY(OffsetAngle->scalari());
    m_actor->m_ActorController->CastSkill(SkillKey::Dodge);
  }
  TreeStatus onUpdate() override { return DoneWhen(!IsIn(ActorStateType::Skill)); }
};

}  // namespace

void registerCombatTasks() {
  registerEnum<AttackType>("tasks.AttackType", {"Monster", "Distance", "Ballista", "NoNeedTarget"});
  Declare<Attack>("Attack")
      .field("singleKey", &Attack::singleKey)
      .field("tableKey", &Attack::tableKey)
      .field("canRotate", &Attack::canRotate)
      .field("moveDistance", &Attack::moveDistance)
      .field("offsetAngle", &Attack::offsetAngle);
  Declare<CanAttack>("CanAttack")
      .field("key", &CanAttack::key)
      .field("needCheckLimit", &CanAttack::needCheckLimit)
      .field("rotateFactor", &CanAttack::rotateFactor)
      .field("attackWeight", &CanAttack::attackWeight)
      .field("attackType", &CanAttack::attackType);
  Declare<Hitjudgment>("Hitjudgment").field("comboBegin", &Hitjudgment::comboBegin);
  Declare<CanRollUp>("CanRollUp").field("interval", &CanRollUp::interval);
  Declare<RollUp>("RollUp");
  Declare<Duck>("Duck").field("OffsetAngle", &Duck::OffsetAngle);
}

}  // namespace brelm::tasks
