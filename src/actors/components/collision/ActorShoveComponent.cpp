/*
 * Decides who may push an actor aside and turns their overlaps into a shift of its position.
 * OnCollideActor picks the pushers from the actors around, UpdateLogic has ActorColliderHelper
 * measure them and keeps a direction and a speed, and GetShoveVec hands out the shift and lets the
 * speed fade. The calls build on each other in that order. The rank set by InitData, and renewed
 * for cards outside lockstep, is also read by the components of other actors when they choose
 * their own pushers.
 */
#include "actors/components/collision/ActorShoveComponent.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/ActorColliderHelper.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/settings/Constants.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {
namespace {

// A higher rank pushes a lower one, and equals push each other: Elite at 20 moves Card at 10, but
// not the other way round. The values serve only for comparison.
struct ShoveRank {
  static constexpr int Unmoved = 100, Boss = 30, Elite = 20, Card = 10, OwnOtherCard = 9, Cavalry = 5, Common = 0;
};

/// From the depth of the overlaps to a speed, and how that dies away.
constexpr VInt ms_shoveDisCoef = VInt::Raw(25000), ms_cardActorShoveDisCoef = 4, ms_shoveSpeedAttenuation = 5;

bool isCardActor(const SceneActor* actor) { return actor->GetSceneActorType() == ActorType::Player; }
bool isDriver(const SceneActor* actor) { return actor->viewComponent && actor->viewComponent->m_isDriving; }

/// In a card contest everybody may fight everybody.
bool areOnOneSide(const SceneActor* a, const SceneActor* b) {
  return a->attrCompCamp() == b->attrCompCamp() && !CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE);
}

}  // namespace

void ActorShoveComponent::InitData(const Ptr<CreateActorParam>&) {
  m_shovePriority = GetShovePriority(GetOwner());
  // A boss is never pushed but keeps its rank, so it still pushes others.
  m_useShove = m_shovePriority != ShoveRank::Boss;
  m_shovedByHero = m_disableShoveState = false;
}

void ActorShoveComponent::OnActorInSight() {
  // Starting again from 0 lets the next logic frame count as new in GetShoveVec.
  m_nframe = 0;
  m_curDeltaShove = VInt3::zero;
  m_curShoveSpeed = VInt::zero;
  m_colliderActors.clear();
}

void ActorShoveComponent::OnActorOutSight() {
  m_useShove = true;
  m_colliderActors.clear();
}

int ActorShoveComponent::GetShovePriority(SceneActor* actor) {
  if (isCardActor(actor)) return ShoveRank::Card;
  const auto* npc = dynamic_cast<const NPCActor*>(actor);
  // Whatever has no monster data gets the top rank here, before its quality is read.
  if (!npc || npc->IsVehicle() || !npc->GetMonsterData()) return ShoveRank::Unmoved;
  // Quality is tested before the type, so cavalry of elite quality ranks as Elite and not as
  // Cavalry.
  if (npc->GetMonsterQuality() >= Constants::BOSS_MIN_QUALITY) return ShoveRank::Boss;
  if (npc->GetMonsterQuality() >= Constants::ELITE_MIN_QULITY) return ShoveRank::Elite;
  return npc->attributeComponent->monsterType() == MonsterTypeEnum::Cavalry ? ShoveRank::Cavalry : ShoveRank::Common;
}

// ---- Who pushes

bool ActorShoveComponent::CanBeShoved() const {
  const SceneActor* owner = GetOwner();
  if (!m_useShove || owner->pointType() == PointType::PT_Table_NPC || owner->isNotNeedHard() || isDriver(owner))
    return false;
  // These flags belong to the whole map: if one is set, no actor on it gets new pushers.
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  return !map.m_isInSaftyArea && !map.m_isStateSync && !CacheLuaVariable::GetMapTypeState(MapKind::CITY);
}

ActorShoveComponent::Verdict ActorShoveComponent::Judge(SceneActor* other) const {
  const SceneActor* owner = GetOwner();
  if (other->isNotNeedHard()) return Verdict::Never;
  // This comes before the question of sides, so in these modes cards of opposite camps do not push
  // each other either.
  if (isCardActor(owner) && isCardActor(other) &&
      (LockStep::IsOn() || CacheLuaVariable::GetMapTypeState(MapKind::FREE_PRACTICE))) {
    return Verdict::Never;
  }
  // Among friends everybody gives way to vehicles, and monsters to cards.
  if (areOnOneSide(owner, other)) {
    // The owner is asked first, so two vehicles of one side leave each other alone.
    if (owner->IsVehicle()) return Verdict::Never;
    if (other->IsVehicle()) return Verdict::Always;
    // Rank does not matter here: a friendly elite of 20 still gives way to a card of 10, and the
    // card is not moved by it. Two cards or two monsters go on to the comparison of ranks.
    if (isCardActor(owner) != isCardActor(other)) return isCardActor(other) ? Verdict::Always : Verdict::Never;
  }
  // ByPriority promises that the other has a shove component; OnCollideActor reads its rank
  // without a check.
  return other->actorShoveComponent ? Verdict::ByPriority : Verdict::Never;
}

void ActorShoveComponent::OnCollideActor(const List<SceneActor*>& collideActors) {
  if (!CanBeShoved()) return;
  m_shovedByHero = false;
  m_colliderActors.clear();
  if (const SceneActor* owner = GetOwner(); isCardActor(owner) && !LockStep::IsOn()) {
    // One's own cards rank 9 and so give way to the hero at 10, while the hero is not pushed by
    // them. In lockstep the rank from InitData stays.
    m_shovePriority = owner->m_isMyCard && !owner->m_isHero() ? ShoveRank::OwnOtherCard : ShoveRank::Card;
    if (owner->attributeComponent->IsInCombineSkill) {
      // The list is already empty, so nobody pushes the owner during the skill, while its rank of
      // 100 holds against others. The next call outside the skill ranks it anew.
      m_shovePriority = ShoveRank::Unmoved;
      return;
    }
  }

  // Starting from the owner's own rank leaves out everyone weaker. For an owner of 0 among ranks
  // 0, 20, 5 and 20, the first is taken, then dropped for the 20, the 5 is skipped and the last
  // joins.
  int best = m_shovePriority;
  for (SceneActor* other : collideActors) {
    // Asked before the verdict, so a card or a driven vehicle counts by being near, even if it
    // does not push. It decides which factor UpdateLogic uses.
    m_shovedByHero |= isCardActor(other) || (other->IsVehicle() && other->driveComponent->m_isDriving);
    const Verdict verdict = Judge(other);
    if (verdict == Verdict::Never) continue;
    if (verdict == Verdict::ByPriority) {
      const int priority = other->actorShoveComponent->m_shovePriority;
      if (priority < best) continue;
      if (priority > std::exchange(best, priority)) m_colliderActors.clear();
    }
    m_colliderActors.add(other);
  }
}

// ---- The push

void ActorShoveComponent::UpdateLogic(VInt) {
  // Cleared before the first way out, so that no speed of an earlier tick survives when nobody
  // pushes now.
  m_curShoveDir = VInt3::zero;
  m_curShoveSpeed = VInt::zero;
  if (!m_useShove) return;

  const SceneActor* owner = GetOwner();
  const bool isLogic = LockStep::IsOn();
  const ActorColliderBase* shape = owner->moveComponent ? owner->moveComponent->GetCollider(isLogic) : nullptr;
  // GetShoveVec reads this flag as well, so a last shift is not handed out while pushing is off.
  m_disableShoveState = m_colliderActors.empty() || !shape || owner->IsInIgnoreBlockSkill() || isDriver(owner) ||
                        (owner->StateType & (ActorStateType::Climb | ActorStateType::Compete));
  if (m_disableShoveState) return;

  ActorColliderHelper& helper = *ActorColliderHelper::Instance();
  // The helper knows one mover at a time; nothing called before GetShoveMoveDelta may begin
  // another of its passes.
  helper.PrepareShove(shape, isCardActor(owner));
  for (SceneActor* other : walk(m_colliderActors)) Press(other, isLogic);
  // The sum of squared depths becomes a speed. A card overlapped by 0.5 by one other card gets
  // 0.25 times 4, a speed of 1.
  const VInt3 push = helper.GetShoveMoveDelta() * (m_shovedByHero ? ms_cardActorShoveDisCoef : ms_shoveDisCoef);
  if (const VInt strength = push.magnitude2D(); strength > VInt::zero) {
    m_curShoveDir = push / strength;
    m_curShoveSpeed = VInt::Min(strength, VInt::Num100);
  }
}

void ActorShoveComponent::Press(SceneActor* other, bool isLogic) {
  // The list was filled earlier, so by now an entry may be gone, out of sight or caught.
  if (!other || !other->IsInSight() || DamageState::IsCaught(other) || !other->moveComponent) return;
  const ActorColliderBase* shape = other->moveComponent->GetCollider(isLogic);
  // AppendShoveActor comes before the test for cards because it adds the push: cards are pushed
  // too, but only others can be hit by someone flying into them.
  if (!shape || !ActorColliderHelper::Instance()->AppendShoveActor(shape) || isCardActor(GetOwner())) return;
  HitFloating* flight = DamageState::FloatingOf(other);
  // The hit is credited to the attacker behind the flight, not to the one who flies.
  if (flight && flight->CanHitOtherFloat(GetOwner())) GetSecondFloatAttackedInfo(GetOwner(), flight->m_Attacker());
}

// Gives the shift for this frame and whether there is one. Only a logic call in a new frame works
// it out; further calls in that frame, and calls that are not logic, get the same shift again.
bool ActorShoveComponent::GetShoveVec(VInt deltaTime, VInt3& shoveVec, bool isLogic) {
  shoveVec = VInt3::zero;
  if (!m_useShove || m_disableShoveState || !m_OwnerActor->IsInSight()) return false;
  if (GameState::GetLevelStateType() == ELevelStateType::Level_MonsterStandBy) return false;

  if (const int frame = LockStep::Frame(); isLogic && m_nframe < frame) {
    m_nframe = frame;
    // Without this a push that has faded out would repeat its last shift.
    m_curDeltaShove = VInt3::zero;
    if (m_curShoveSpeed > VInt::Num0_1) {
      m_curDeltaShove = m_curShoveDir * (m_curShoveSpeed * deltaTime);
      // Fades after the shift is taken, so the first step uses the full speed. With a speed of 10
      // and a step of 0.1 the shift is 1 and a speed of 5 remains; a step of 0.2 leaves nothing.
      m_curShoveSpeed *= VInt::One - ms_shoveSpeedAttenuation * deltaTime;
    }
  }
  shoveVec = m_curDeltaShove;
  return shoveVec != VInt3::zero;
}

void ActorShoveComponent::GetSecondFloatAttackedInfo(SceneActor* attackeder, SceneActor* attacker) {
  constexpr int kKnockOnDamageID = 199002;
  // Someone thrown through the air hurts only opponents of the thrower. In a card contest there
  // are no sides, so this test spares nobody for their camp.
  if (!attacker || areOnOneSide(attackeder, attacker)) return;
  const auto attack = CAttackedInfo::OfDamageRow(kKnockOnDamageID, attacker->attributeComponent.get());
  attack->m_damageType = 1;
  attack->m_DamageIndex = -1;
  attack->m_qualityLimit = 0;
  attackeder->TryChangeState(DamageEvent(HurtInfo::Between(attacker, attackeder, attack)));
}

}  // namespace brelm
