#include "actors/components/collision/ActorColliderComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/ActorColliderHelper.h"
#include "actors/components/collision/WallSlide.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "combat/damage/reactions/DamageState.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/collision/MapCollision.h"

namespace brelm {
namespace {

/// The higher blocks the lower.
struct BlockRank {
  static constexpr int Obstacle = 1000, Boss = 100, Elite = 90, Card = 80, OwnOtherCard = 70, StrongFriend = 20,
                       Friend = 10;
};

MonsterTypeEnum monsterTypeOf(const SceneActor& actor) {
  return actor.attributeComponent ? actor.attributeComponent->monsterType() : MonsterTypeEnum::None;
}

/// Not even a skill that ignores blocking gets through these.
bool isSolid(const SceneActor& actor) {
  using enum MonsterTypeEnum;
  const MonsterTypeEnum type = monsterTypeOf(actor);
  return type == StoneThrower || type == Ballista || type == Building || type == SceneBlock;
}

/// The map knows where there are no walls at all. But it marks the cells beside them too, and answers for the whole
/// rectangle between two places: there the walls themselves tell how far he gets.
bool isStoppedByWalls(const BaseSceneActor& actor, const VInt3& way) {
  // He may graze a wall, but not creep along it.
  constexpr VInt kMostOfIt(0.9f);
  const VInt3 here = actor.GetLogicPosition();
  if (!MapDatas::CheckColliderArea(here, here + way)) return false;
  const std::optional<VInt3> step = WallSlide(actor.gameObject(), here, actor.GetViewRadius()).Along(way);
  return !step || VInt3::Dot2D(*step, way) < VInt3::Dot2D(way, way) * kMostOfIt;
}

/// Whoever stands in another gets out of him in one step, however deep he is. Players of a lockstep battle see each
/// other late, and so run into each other all the time. What they see is no leap: they slide out as fast as they walk.
VInt3 shortenedTo(VInt length, const VInt3& step) {
  const VInt whole = step.magnitude2D();
  return whole > length ? step * (length / whole) : step;
}

const ActorColliderBase* shapeOf(const SceneActor* actor, bool isLogic) {
  return actor && actor->moveComponent ? actor->moveComponent->GetCollider(isLogic) : nullptr;
}

}  // namespace

// ---- Life

void ActorColliderComponent::InitData(const Ptr<CreateActorParam>&) {
  BlockPriority = m_staticBlockPriority = GetActorBlockPriority();
  const MonsterTypeEnum type = monsterTypeOf(*GetOwner());
  m_isNoNeedCollideType = type == MonsterTypeEnum::StoneThrower || type == MonsterTypeEnum::SceneBlock;
}

void ActorColliderComponent::OnActorInSight() {
  m_isCollideHero = false;
  m_listHashCode = 0;
  m_isTrigger = m_OwnerActor->moveComponent && m_OwnerActor->moveComponent->isTrigger();
}

void ActorColliderComponent::OnActorOutSight() {
  Clear();
  m_isTrigger = false;
}

void ActorColliderComponent::OnActorInst() {
  const Ptr<SceneObject> model = m_OwnerActor->gameObject();
  const auto refresh = [this](LowQualityRaycastTool& tool) {
    tool.SetPositionAndForward(m_OwnerActor->GetLogicPosition() + VInt3::up, m_OwnerActor->GetLogicForward());
  };
  m_raycastTool.Init(m_OwnerActor->GetViewRadius(), refresh, model ? model->transform() : nullptr);
}

void ActorColliderComponent::Clear() {
  m_collideBlocks.clear();
  m_listHashCode = 0;
  m_collideActors.clear();
  m_isCollideHero = false;
  m_raycastTool.Clear();
}

// ---- Priorities

bool ActorColliderComponent::CheckIsBlockMonster() const {
  using enum MonsterTypeEnum;
  const MonsterTypeEnum type = monsterTypeOf(*GetOwner());
  if (type == Door) return false;
  if (GetOwner()->isNotNeedHard()) return type != None && type != InvincibleTrap && type != Drop && type != SceneBlock;
  return m_OwnerActor->GetSceneActorType() == ActorType::NPC &&
         (type == Item || type == StoneThrower || type == Ballista);
}

int ActorColliderComponent::GetActorBlockPriority() const {
  if (CheckIsBlockMonster()) return BlockRank::Obstacle;
  if (m_OwnerActor->GetSceneActorType() == ActorType::Player) return BlockRank::Card;
  const auto* npc = dynamic_cast<const NPCActor*>(m_OwnerActor);
  if (!npc) return NO_BLOCK;
  if (npc->IsVehicle()) return BlockRank::Card;
  if (npc->attrCompCamp() == CampType::GreenCamp && !LockStepRoles::AreCampsRelative() &&
      !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE)) {
    return npc->CheckIsEliteOrBoss() ? BlockRank::StrongFriend : BlockRank::Friend;
  }
  return npc->CheckIsBoss() ? BlockRank::Boss : npc->CheckIsElite() ? BlockRank::Elite : NO_BLOCK;
}

void ActorColliderComponent::UpdateBlockPriority() {
  const SceneActor* owner = GetOwner();
  if (m_isTrigger || DamageState::IsCaught(owner)) {
    BlockPriority = NO_BLOCK;
  } else if (!LockStep::IsOn() && owner->m_isMyCard && owner->GetSceneActorType() == ActorType::Player &&
             !owner->m_isHero()) {
    BlockPriority = BlockRank::OwnOtherCard;
  } else {
    BlockPriority = m_staticBlockPriority;
  }
}

bool ActorColliderComponent::CheckIsIgnoreBlock() const {
  if (m_staticBlockPriority >= BlockRank::Obstacle) return true;
  return m_OwnerActor->GetSceneActorType() == ActorType::Player && GetOwner()->attributeComponent->IsInCombineSkill;
}

bool ActorColliderComponent::CheckCanCross(const SceneActor* target) const {
  if (!target || !target->actorColliderComponent || CacheLuaVariable::Shared().m_isStateSync) return true;
  const int priority = target->actorColliderComponent->BlockPriority;
  return priority <= 0 || priority < BlockPriority;
}

// ---- Who is around

void ActorColliderComponent::RefreshNearActors() {
  SceneActor* owner = GetOwner();
  if (!owner->IsInSight() || m_isNoNeedCollideType) return;
  if (owner->StateType == ActorStateType::Dead) {
    BlockPriority = NO_BLOCK;
    if (m_collideActors.empty()) return;
    Clear();
    return owner->OnCollideActors(m_collideActors);
  }

  UpdateBlockPriority();
  const int64_t oldHash = m_listHashCode;
  const bool wasCollideHero = std::exchange(m_isCollideHero, FilterColliders());
  if (m_listHashCode != oldHash) owner->OnCollideActors(m_collideActors);
  if (m_isCollideHero != wasCollideHero) owner->HandleCollisionHero(m_isCollideHero);
}

/// Tells whether the hero is among them, as somebody whose touch matters; in a lockstep battle nobody's does.
bool ActorColliderComponent::FilterColliders() {
  constexpr VInt ms_radiusAdd = VInt::Raw(4000);
  constexpr int64_t kHashFactor = 6151;
  const SceneActor* owner = GetOwner();
  const bool isCard = owner->GetSceneActorType() == ActorType::Player, ignoresBlock = CheckIsIgnoreBlock();
  m_collideActors.clear();
  m_collideBlocks.clear();
  m_listHashCode = 0;
  bool touchesHero = false;
  for (BaseSceneActor* found :
       MapDatas::Instance()->QueryMapActors(owner->GetLogicPosition(), owner->GetViewRadius() + ms_radiusAdd)) {
    auto* other = static_cast<SceneActor*>(found);
    if (other == owner || other->StateType == ActorStateType::Dead) continue;
    if (other->viewComponent && other->viewComponent->m_isDriving) continue;
    if (!ignoresBlock && !CheckCanCross(other)) m_collideBlocks.add(other);
    m_collideActors.add(other);
    m_listHashCode = other->m_uniqueID + m_listHashCode * kHashFactor;
    if (!LockStep::IsOn() && other->GetSceneActorType() == ActorType::Player &&
        (!isCard || other->attrCompCamp() != owner->attrCompCamp())) {
      touchesHero |= other->m_isHero();
    }
  }
  return touchesHero;
}

// ---- Moving between actors

bool ActorColliderComponent::IsHemmedIn() const {
  return !m_collideBlocks.empty() && !CacheLuaVariable::Shared().m_isInCity;
}

bool ActorColliderComponent::CanMove(const VInt3& moveVec, bool isLogic) const {
  if (!IsHemmedIn()) return true;
  if (moveVec == VInt3::zero) return false;
  const ActorColliderBase* shape = shapeOf(GetOwner(), isLogic);
  if (!shape) return true;

  const bool passesBodies = GetOwner()->IsInIgnoreBlockSkill();
  ActorColliderHelper& helper = *ActorColliderHelper::Instance();
  helper.PrepareSkillMoveBlock(shape, moveVec);
  const bool isBlocked = std::ranges::any_of(m_collideBlocks, [&](const SceneActor* other) {
    const ActorColliderBase* otherShape = shapeOf(other, isLogic);
    return otherShape && (!passesBodies || isSolid(*other)) && helper.AppendSkillMoveBlock(otherShape);
  });
  helper.DisposeActorData();
  return !isBlocked;
}

VInt3 ActorColliderComponent::GetAvoidSceneBlockVec(const VInt3& moveVec, bool isLogic) const {
  if (!IsHemmedIn() || moveVec == VInt3::zero) return moveVec;
  const ActorColliderBase* shape = shapeOf(GetOwner(), isLogic);
  if (!shape || GetOwner()->IsInIgnoreBlockSkill()) return moveVec;

  ActorColliderHelper& helper = *ActorColliderHelper::Instance();
  helper.PrepareAvoidBlock(shape, moveVec);
  for (const SceneActor* other : m_collideBlocks) {
    if (const ActorColliderBase* otherShape = shapeOf(other, isLogic)) helper.AppendAvoidBlock(otherShape);
  }
  const VInt3 bent = helper.GetAvoidBlockMoveDelta();
  if (isLogic && LockStep::IsLogging()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " AvoidBlock o:", moveVec.GetHashCodeString(),
                  " n:", bent.GetHashCodeString());
  }
  return !isLogic && LockStep::IsOn() ? shortenedTo(moveVec.magnitude2D(), bent) : bent;
}

// ---- Probes

ActorColliderComponent::CollideType ActorColliderComponent::CheckCollideType(int layerMask) {
  const bool hasScene = layerMask & LayerConstants::BuildingLayerMask();
  if (layerMask & LayerConstants::EnemyLayerMask()) return hasScene ? CollideType::ActorAndScene : CollideType::Actor;
  return hasScene ? CollideType::Scene : CollideType::None;
}

bool ActorColliderComponent::CheckCanMoveByDir(EMoveDirection md, VInt collideDis, int layerMask) const {
  return CheckCanMoveByDir(md, collideDis, CheckCollideType(layerMask), LockStep::IsOn());
}

bool ActorColliderComponent::CheckCanMoveByDir(EMoveDirection md, VInt collideDis, CollideType type,
                                               bool isLogic) const {
  VInt3 dir;
  if (md == EMoveDirection::Forward || md == EMoveDirection::Backward) dir = m_OwnerActor->GetLogicForward();
  if (md == EMoveDirection::Right || md == EMoveDirection::Left) dir = m_OwnerActor->GetLogicRight();
  if (md == EMoveDirection::Backward || md == EMoveDirection::Left) dir = -dir;

  const VInt3 here = m_OwnerActor->GetLogicPosition(), way = dir * collideDis;
  const bool isBoth = type == CollideType::ActorAndScene;
  const bool hitsScene =
      (isBoth || type == CollideType::Scene) &&
      (isLogic ? MapCollision::Instance()->Check(here + way, here) : isStoppedByWalls(*m_OwnerActor, way));
  const bool hitsActor = (isBoth || type == CollideType::Actor) && !CanMove(dir, true);
  return !hitsScene && !hitsActor;
}

EMoveDirection ActorColliderComponent::CheckCanMoveLeftRight(VInt collideDis, int layerMask) {
  int sides = 0;
  if (!m_raycastTool.RaycastDir(RayCastDir::Right, layerMask, collideDis))
    sides |= static_cast<int>(EMoveDirection::Right);
  if (!m_raycastTool.RaycastDir(RayCastDir::Left, layerMask, collideDis))
    sides |= static_cast<int>(EMoveDirection::Left);
  return static_cast<EMoveDirection>(sides);
}

bool ActorColliderComponent::CheckRaycastHitActor(EMoveDirection moveDir, VInt dis, int layer, int64_t serialID) {
  return std::ranges::any_of(GetRaycastTarget(moveDir, layer, dis), [&](const RaycastResultData* hit) {
    const BaseSceneActor* actor = GameActorMgr::Instance()->GetActorByGameObject(hit->m_hitTrans->object());
    return actor && actor->m_SerialID == serialID;
  });
}

RayCastDir ActorColliderComponent::GetRaycastDirByMoveDir(EMoveDirection moveDir) {
  switch (moveDir) {
    case EMoveDirection::Backward:
      return RayCastDir::Back;
    case EMoveDirection::Left:
      return RayCastDir::Left;
    case EMoveDirection::Right:
      return RayCastDir::Right;
    default:
      return RayCastDir::Forward;
  }
}

const ActorColliderComponent::Hits& ActorColliderComponent::GetRaycastTarget(EMoveDirection md, int layerMask,
                                                                             VInt dis) {
  return m_raycastTool.RaycastDir(GetRaycastDirByMoveDir(md), layerMask, dis, 1);
}

const ActorColliderComponent::Hits& ActorColliderComponent::GetRaycastTarget(const VInt3& dir, int layerMask,
                                                                             VInt dis) {
  return m_raycastTool.RaycastDir(m_raycastTool.GetDirType(dir), layerMask, dis, 2);
}

}  // namespace brelm
