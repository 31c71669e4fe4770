#include "actors/components/ActorController.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/pools/ObjectPool.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "schema/enums/SkillLockType.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

struct ControllerPools {
  ObjectPool<ActorController> cards{5, 50, [] { return make<CardActorController>(); }};
  ObjectPool<ActorController> npcs{124, 130, [] { return make<NPCActorController>(); }};

  static ObjectPool<ActorController>* Of(const std::type_info& type) {
    auto& pools = processState<ControllerPools>();
    return type == typeid(CardActorController)  ? &pools.cards
           : type == typeid(NPCActorController) ? &pools.npcs
                                                : nullptr;
  }
};

/// The level at which a silence forbids the roll.
constexpr int kRollUpPriority = 21;

/// A skill turns the hero who stands to whom he aims at; all clients learn of that by his own report. If it went out
/// when the key has come back, it would be too late on a slow link: the blow has gone the old way by then.
void turnBeforeSkill(const SceneActor& hero, const std::string& skillKey) {
  const SharedLogic::ForTheView onlyHere;
  const bool isStanding = (hero.StateType & (ActorStateType::Idle | ActorStateType::Block)) &&
                          hero.m_ActorController->m_MoveDir == VInt3::zero;
  if (!isStanding || !hero.moveComponent->RotationComponent->CanRotate()) return;
  if (!hero.comboComponent || !hero.behaviorComponent) return;
  const Ptr<CSkill> skill = hero.comboComponent->SkillOfKey(skillKey);
  if (!skill || !skill->CanRoateDuringSkill(VInt::zero)) return;
  const bool isAimed =
      skill->m_lockTargetType == static_cast<int>(SkillLockType::Near) || hero.behaviorComponent->IsHaveAttackTarget();
  const SceneActor* target = isAimed ? hero.behaviorComponent->GetTargetAhead(*skill) : nullptr;
  if (!target) return;
  const Vector3 here = hero.GetPosition(), way = target->GetLogicPosition().vec3() - here;
  const Vector3 facing = Vector3(way.x, 0, way.z).normalized();
  if (facing == Vector3::zero) return;
  hero.moveComponent->SetForword(facing);
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData(facing, here, false));
}

}  // namespace

// ---- Pools and binding

Ptr<ActorController> ActorController::Fetch(const std::type_info& type) {
  auto* pool = ControllerPools::Of(type);
  return pool ? pool->Fetch() : nullptr;
}

void ActorController::StoreActorController(const Ptr<ActorController>& controller) {
  if (!controller) return;
  if (auto* pool = ControllerPools::Of(typeid(*controller))) pool->Store(controller);
}

void ActorController::ResetOnFetch() {
  m_MoveDir = VInt3::zero;
  m_enumMoveDir = EMoveDirection::None;
  m_disableInput = m_needUpdateHeight = false;
  ResetHeight();
}

void ActorController::RestoreIdleOnFetch() {
  if (!m_SceneActor || !m_SceneActor->viewComponent || m_SceneActor->HPRatio() <= VInt::zero) return;
  ActorAnimationComponent& animation = *m_SceneActor->viewComponent->m_animationComponent;
  if (!animation.m_AnimationContext()->m_currentStateName.empty()) return;
  animation.SetAnimation();
  animation.PlayIdle();
}

void ActorController::AttachActor(SceneActor* actor) {
  m_SceneActor = actor;
  m_HeightLogic = VInt::zero;
}

void ActorController::DetachActor() {
  m_SceneActor = nullptr;
  m_LateUpdateList.clear();
  m_height = m_HeightLogic = VInt::zero;
}

// ---- Commands

bool ActorController::IsSteeredThroughServer() const { return LockStep::IsOn() && !m_SceneActor->UsingAI1(); }

void ActorController::HandleClick() {
  if (m_SceneActor && !m_SceneActor->IsShield()) m_SceneActor->SendActorComponentEvent(ActorClickEvent::Default());
}

void ActorController::Move(const VInt3& direction, bool isFightInput) {
  if (!TakesCommands() || m_SceneActor->StateType == ActorStateType::Block) return;
  SceneActor& actor = *m_SceneActor;
  const bool isHero = LockStepRoles::IsHeroHere(&actor);
  if (isHero && LockStep::IsOn() && LockStepNetMsgLogic::IsChasingFrame()) {
    return FileLog::Push("Move forbid by LockStep ChasingFrame");
  }
  m_MoveDir = direction;
  if (isHero && actor.behaviorComponent && actor.fightLogicComponent &&
      !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) {
    actor.fightLogicComponent->ClearTarget();
  }
  if (isFightInput) AutoBattleSys::Instance()->HandlePlayerInput(true);

  MoveEvent& move = MoveEvent::Default();
  move.m_MoveDir = direction;
  move.m_keepMoving = direction != VInt3::zero;
  actor.TryChangeState(move);
}

void ActorController::FightInputCastSkill(const std::string& skillKey, bool isRelease, bool isForce) {
  AutoBattleSys::Instance()->HandlePlayerInput(false);
  CastSkill(skillKey, isRelease, isForce);
}

bool ActorController::IsNeedLockStepSkillKey(const std::string& skillKey) {
  // These follow from other things, which every client knows.
  return skillKey != SkillKey::CallCard && skillKey != SkillKey::CardEnter && skillKey != SkillKey::AntiSkill &&
         skillKey != SkillKey::Passive;
}

void ActorController::CastSkill(const std::string& skillKey, bool isRelease, bool isForce, const Ptr<Object>& data,
                                bool ignoreGameState, bool isFromAI) {
  if (!TakesCommands() || m_SceneActor->isBuffState()) return;
  SceneActor& actor = *m_SceneActor;
  const bool isHero = LockStepRoles::IsHeroHere(&actor);
  if (skillKey == SkillKey::Combine) {
    if (!isHero) return;
    if (!isForce && !CombineSkillMgr::Instance()->CanCastCombineSkill(
                        dynamic_cast<CardActor*>(&actor), BattleTeamMgr::Instance()->GetAllCards(), false)) {
      return;
    }
  }
  if (isRelease && actor.StateType != ActorStateType::Skill) return;

  if (IsNeedLockStepSkillKey(skillKey) && isHero && IsSteeredThroughServer()) {
    turnBeforeSkill(actor, skillKey);
    // The others cannot know that the key was pressed in a sprint.
    const bool isSprint = actor.attributeComponent->m_moveData.m_moveType() == EMoveType::FullSpeedRun;
    LockStepSkillData skill;
    skill.m_strSkillKey = isSprint && skillKey == SkillKey::SkillKeyA ? SkillKey::RunSkill : skillKey;
    if (holds<List<int64_t>>(data)) skill.m_data = unbox<List<int64_t>>(data);
    const bool isSent = LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Skill, skill);
    if (isSent && actor.autoCastComboComponent) actor.autoCastComboComponent->OnKeySent();
  } else if (actor.comboComponent) {
    actor.comboComponent->PushComboByInputKey(skillKey, isRelease, isForce || skillKey == SkillKey::Assist, data, false,
                                              ignoreGameState, isFromAI);
  }
}

void ActorController::CastSkillByID(int skillID, bool isRelease, const Ptr<Object>& data, bool skipSkillState) {
  if (!TakesCommands() || !m_SceneActor->comboComponent) return;
  m_SceneActor->comboComponent->PushComboBySkillID(skillID, isRelease, data, skipSkillState);
}

void ActorController::LockStepCastSkill(int cardIndex, const std::string& skillKey) {
  if (!TakesCommands() || m_SceneActor->isBuffState()) return;
  if (skillKey == SkillKey::Combine && !m_SceneActor->m_isHero()) return;
  if (!std::exchange(LockStepManager::Instance()->m_switchCard->m_isPushSwitch, false)) return;
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_SwitchCard,
                                        LockStepSwitchCardData(cardIndex, skillKey));
}

void ActorController::CastBlock(const VInt3& direction, bool isCast, bool isFightInput) {
  if (!TakesCommands()) return;
  if (isFightInput) {
    AutoBattleSys& autoBattle = *AutoBattleSys::Instance();
    if (isCast) {
      autoBattle.HandlePlayerInput(false);
    } else if (m_SceneActor->m_isHero() && autoBattle.IsAutoState) {
      return;
    }
  }
  if (!IsSteeredThroughServer()) return SendBlockEvent(direction, isCast);
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Block, LockStepBlockData(direction.vec3(), isCast));
}

void ActorController::SendBlockEvent(const VInt3& direction, bool isCast) {
  if (!m_SceneActor) return;
  m_MoveDir = direction;
  BlockEvent& block = BlockEvent::Default();
  block.m_castBlock = isCast;
  block.m_moveDir = direction;
  block.m_hardTime = VInt::negativeOne;
  m_SceneActor->TryChangeState(block);
}

void ActorController::CastRollUp(const VInt3& direction) {
  if (!TakesCommands() || m_SceneActor->isBuffState(kRollUpPriority)) return;
  if (m_SceneActor->StateType != ActorStateType::Damage) return;
  if (IsSteeredThroughServer()) {
    LockStepRollUpData roll;
    roll.m_VecMoveDir = direction.vec3();
    LockStepNetMsgLogic::SendClientAction(LockStepActionType::eplayer_RollUp, roll);
  } else {
    RollUpEvent& roll = RollUpEvent::Default();
    roll.m_moveDir = direction;
    m_SceneActor->TryChangeState(roll);
  }
}

void ActorController::Transfer(const VInt3& position) {
  if (!m_SceneActor) return;
  m_SceneActor->moveComponent->OnActorTransfer(position);
  if (m_SceneActor->m_isInView()) m_SceneActor->viewComponent->SyncTransformPositionAndRotation();
  EventSys::AddEventNow(EEventType::UI_Msg_ResetCamera, box(true));
}

void NPCActorController::Appear() {
  if (m_SceneActor) m_SceneActor->TryChangeState(AppearEvent::Default());
}

// ---- Probes

bool ActorController::CheckCanMoveByDir(EMoveDirection moveDir, VInt distance, int layerMask) const {
  return m_SceneActor && m_SceneActor->actorColliderComponent &&
         m_SceneActor->actorColliderComponent->CheckCanMoveByDir(moveDir, distance, layerMask);
}

EMoveDirection ActorController::CheckCanMoveLeftRight(VInt distance, int layerMask) const {
  if (!m_SceneActor || !m_SceneActor->actorColliderComponent) return EMoveDirection::None;
  return m_SceneActor->actorColliderComponent->CheckCanMoveLeftRight(distance, layerMask);
}

bool ActorController::CheckRaycastHitActor(EMoveDirection moveDir, VInt distance, int layerMask,
                                           int64_t serialID) const {
  return m_SceneActor && m_SceneActor->actorColliderComponent &&
         m_SceneActor->actorColliderComponent->CheckRaycastHitActor(moveDir, distance, layerMask, serialID);
}

bool ActorController::CanMove(const VInt3& direction) const {
  if (!m_SceneActor || !m_SceneActor->viewComponent) return false;
  if (const Ptr<Transform> parent = m_SceneActor->m_isHero() ? m_SceneActor->viewComponent->parent() : nullptr) {
    const Ptr<SceneObject>& holder = parent->object();
    const bool isFree = holder == GameActorMgr::Instance()->GetActorParentRootByType(ActorType::Player);
    if (!isFree && holder->name() != "P_mount01") return false;
  }
  return !m_SceneActor->actorColliderComponent || m_SceneActor->actorColliderComponent->CanMove(direction, true);
}

bool ActorController::canShake() const {
  return m_SceneActor && m_SceneActor->GetMonsterData() && m_SceneActor->GetMonsterData()->canShake;
}

// ---- Height

void ActorController::SetHeight(VInt height) {
  m_height = height;
  m_needUpdateHeight = true;
}

void ActorController::ResetHeight() {
  m_height = m_HeightLogic = VInt::zero;
  SetRootNodePosition(0, 0, 0);
}

Ptr<Transform> ActorController::RootNodeTrans() const {
  if (!m_SceneActor || !m_SceneActor->viewComponent) return nullptr;
  const auto& nodes = m_SceneActor->viewComponent->m_mainModelComponent->m_transCacher;
  return nodes ? nodes->CachedRootNodeTrans() : nullptr;
}

void ActorController::SetRootNodePosition(float x, float y, float z) {
  if (!m_SceneActor || !m_SceneActor->viewComponent) return;
  m_SceneActor->viewComponent->m_mainModelComponent->SetRootNodePosition(x, y, z);
}

void ActorController::RegisterLateUpdate(const Delegate<void()>& callback) {
  if (!m_LateUpdateList.contains(callback)) m_LateUpdateList.add(callback);
}

void ActorController::ApplyLateUpdate() {
  // One that is added meanwhile runs in this pass too.
  for (int i = 0; i < m_LateUpdateList.count(); ++i) m_LateUpdateList[i]();

  const bool isDue = std::exchange(m_needUpdateHeight, false) || LockStep::IsOn();
  if (!isDue || m_height < VInt::zero) return;
  if (const Ptr<Transform> root = RootNodeTrans()) {
    root->setLocalPosition({root->localPosition().x, m_height.scalar(), root->localPosition().z});
  }
}

}  // namespace brelm
