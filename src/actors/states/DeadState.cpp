#include "actors/states/DeadState.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/components/ActorTuning.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/BaseStateMachine.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/collision/MapCollision.h"
#include "net/lockstep/LockStepManager.h"
#include "ui/BrelmUITools.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

constexpr VInt kSmashedDoorLies = VInt::Raw(15000);
constexpr Vector3 kOutOfSight{11111, 11111, 11111};
constexpr int kBossDownSound = 1019;
/// Monsters of this type are never taken away.
constexpr auto kLastingMonster = static_cast<MonsterTypeEnum>(7);
/// What `GuildBoss_Dungeon_End` tells.
constexpr int kAllCardsDown = 3;
constexpr float kReviveDelay = 2;

MonsterTypeEnum monsterTypeOfDead(const SceneActor* actor) {
  return actor->GetMonsterData() ? actor->GetMonsterData()->m_type : MonsterTypeEnum::None;
}

}  // namespace

void DeadState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(Type::Idle | Type::Move | Type::Skill | Type::Damage | Type::Block,
                    [this](BaseState*, const IStateEvent& evt) { return CanEnterDeath(evt); });
  StateLeaveTransit(Type::Idle | Type::Move | Type::Skill | Type::Damage | Type::Dead | Type::Appear | Type::UnControl |
                        Type::Victory | Type::Compete,
                    [this](BaseState*, const IStateEvent&) { return !IsOwnerOutOfHealth(); });
}

void DeadState::Init() { m_waitForRevive = m_isBodyKept = m_stateEnd = m_isForceDead = false; }

bool DeadState::CanEnterDeath(const IStateEvent& evt) const {
  if (CacheLuaVariable::Shared().m_isStateSync || CacheLuaVariable::GetMapTypeState(MapKind::FREE_PRACTICE))
    return false;
  if (dynamic_cast<const DeadEvent&>(evt).m_isForce) return true;
  const SceneActor* owner = m_Owner();
  return !LockStepManager::Instance()->isNeedServerCaulDead(owner->m_uniqueID) &&
         !(owner->attributeComponent && owner->attributeComponent->IsInCombineSkill);
}

// ---- The moment of death

void DeadState::OnAccepted(BaseState* preState, const IStateEvent& evt) {
  if (auto* reaction = dynamic_cast<DamageState*>(preState); reaction && dynamic_cast<const DeadEvent&>(evt).m_isForce)
    reaction->BreakGrip();
}

void DeadState::EnterState(BaseState* preState, const IStateEvent& evt) {
  // A copy: this death may bring about others, which use the same event.
  const DeadEvent death = dynamic_cast<const DeadEvent&>(evt);
  SceneActor* owner = m_Owner();
  Init();
  m_isForceDead = death.m_isForce;
  m_floatDownTime = ActorTuning::Shared().FLOAT_DOWN_TIME;

  owner->ClearAttack();
  owner->HandleAIEvent(false);
  if (owner->mountComponent) owner->mountComponent->Dismount();
  // Triggers wake on it, and must do so on all clients.
  if (LockStep::IsOn() || !owner->m_isHero()) EventSys::AddEvent(EEventType::CheckTimerNextMoster);
  if (owner->m_ActorController) owner->m_ActorController->ResetHeight();
  if (OwnerAnimation()) PlayDeathAnimation();
  HandleDrop();
  TellComponents();
  // A buff that waited for this has brought a card back into the fight. A card that died as it stepped out stays dead:
  // only its machine has ended.
  if (m_StateMachine->GetActiveState() != this) return;
  AddDeathFx();
  if (preState != this) AnnounceFall(death.killer);
  GameActorMgr::Instance()->HandleEnemyList(false, owner->attrCompCamp(), owner);
}

void DeadState::PlayDeathAnimation() {
  ActorAnimationComponent& animation = *OwnerAnimation();
  const bool isDown = animation.IsInDownGroundAni();
  LockStep::Log(m_Owner()->m_uniqueID, " EnterDead IsInAni:", isDown);
  const MonsterTypeEnum type = monsterTypeOfDead(m_Owner());
  // Without baked data only the model tells what it can play, and not every client of a shared battle has it now: there
  // things break, whatever else they could do.
  const bool mustBreak = (type == MonsterTypeEnum::SmashDoor || type == MonsterTypeEnum::Item) && LockStep::IsOn() &&
                         !animation.m_rootMotion.m_animationMoveInfo;
  if (isDown || (!mustBreak && animation.PlayDeath())) return;
  switch (type) {
    case MonsterTypeEnum::SmashDoor:
      m_floatDownTime = kSmashedDoorLies;
      break;
    case MonsterTypeEnum::Item:
      Shatter();
      break;
    default:
      animation.PlayAnimatorWithWeapon("Knockdown_F", 1, false);
  }
}

void DeadState::Shatter() {
  SceneActor* owner = m_Owner();
  m_floatDownTime = VInt::zero;
  owner->m_brokenPosition = VInt3(owner->GetLogicPosition().vec3());
  const Ptr<Transform> model = owner->viewComponent->ActorTransform();
  const Ptr<Transform> splinters = BrelmUITools::GetTrans(model, "fx_propa_posui");
  if (splinters) splinters->object()->setActive(true);
  OwnerAnimation()->PlayPoSui(weakly(this, [model, splinters] {
    if (model) model->setPosition(kOutOfSight);
    if (splinters) splinters->object()->setActive(false);
  }));
}

void DeadState::HandleDrop() {
  SceneActor* owner = m_Owner();
  if (owner->GetSceneActorType() == ActorType::Player) return;
  if (monsterTypeOfDead(owner) != MonsterTypeEnum::Item)
    owner->m_brokenPosition = VInt3(owner->GetLogicPosition().vec3());
  EventSys::AddEventNow(EEventType::MonsterDrop, owner, owner->GetMonsterData());
}

void DeadState::TellComponents() {
  const SceneActor* owner = m_Owner();
  if (owner->creatureComponent) {
    owner->creatureComponent->HandleDeath();
    if (const Ptr<ActorBuffComponent> buffs = owner->buffComponent) buffs->HandleDeath();
  }
  if (owner->driveComponent) owner->driveComponent->HandleDeath();
  if (owner->PABodyComponent) owner->PABodyComponent->HandleDeath();
}

void DeadState::AddDeathFx() {
  const Ptr<MonsterData>& monster = m_Owner()->GetMonsterData();
  if (!monster || monster->m_deathEffect.empty()) return;
  AddFxEvent effect;
  effect.fxName = monster->m_deathEffect;
  effect.lifeTime = 1;
  m_Owner()->HandleAddFx(effect);
}

void DeadState::AnnounceFall(SceneActor* killer) {
  EventSys::AddEventNow(EEventType::ActorFallDown, killer, m_Owner());
  auto* card = dynamic_cast<CardActor*>(m_Owner());
  if (!card) return;
  EventSys::AddEventNow(EEventType::CardActorFallDown, killer, card);
  if (CacheLuaVariable::Shared().m_isMultiActorGame && card->m_isMyCard && !card->m_isHero()) {
    EventSys::AddEvent(EEventType::ActorUpdateShowHeadBar, card, box(false));
    EventSys::AddEvent(EEventType::MultiActorCardDead);
  }
  if (LockStepRoles::IsOwnHere(card)) {
    FightInfoReportHelper::Instance()->AddReportCardDataValue(FightInfoKey::MilitaryDeadCount, card->m_cardID, 1);
  }
  if (BattleTeamMgr::Instance()->CheckIsPlayerCardDeadAll(card->Rid())) {
    EventSys::AddEventNow(EEventType::OnPlayerCardDeadAll, box(card->Rid()));
  }
}

// ---- Afterwards

void DeadState::UpdateLogic(VInt deltaTime) {
  const SceneActor* owner = m_Owner();
  m_stateEnd = false;
  if (m_isBodyKept || (owner->attributeComponent && owner->attributeComponent->m_leftDeadBody)) return;
  const bool isAnimationOver = !OwnerAnimation() || OwnerAnimation()->GetNormalizedTime() >= VInt::One;
  if (!isAnimationOver && !m_isForceDead) return;
  LockStep::Log(owner->m_uniqueID, " EndDead aniEnd:", isAnimationOver, " forceDead:", m_isForceDead);

  if (owner->GetSceneActorType() == ActorType::Player) {
    if (!std::exchange(m_waitForRevive, true)) HandleWaitForRevive();
    return;
  }
  if (m_floatDownTime > VInt::zero) m_floatDownTime -= deltaTime;
  if (m_floatDownTime > VInt::zero) return;
  // One that stays would go idle without health and die over and over. In lockstep it must: every peer computes that.
  m_isBodyKept = !HandleDeath() && !LockStep::IsOn();
  m_stateEnd = !m_isBodyKept;
}

/// Tells whether the actor is taken away.
bool DeadState::HandleDeath() {
  const LifePtr<SceneActor> owner = m_Owner();
  const auto& actors = GameActorMgr::Instance();
  if (const Ptr<MonsterData>& monster = owner->GetMonsterData();
      monster && monster->m_quality >= Constants::ELITE_MIN_QULITY) {
    EventSys::AddEventNow(EEventType::UI_Msg_BossDirGet, box(monster->m_head), box(Vector2::zero));
    // Whoever hears of it may have put another in its place.
    if (!owner) return true;
    if (const SharedLogic::ForTheView onlyHeard; actors->CheckIsEnemyByCampType(owner)) {
      AudioSys::Instance()->PlayEffect(kBossDownSound, actors->GetControlActorViewPos());
    }
  }
  const bool goes = monsterTypeOfDead(owner) != kLastingMonster;
  if (goes) GameActorMgrHelper::Instance()->Destroy(owner->m_SerialID);
  if (owner->GetSceneActorType() == ActorType::NPC) {
    MapCollision::Instance()->RemoveMonster(static_cast<int>(owner->m_uniqueID));
  }
  return goes;
}

void DeadState::HandleWaitForRevive() {
  SceneActor* card = m_Owner();
  if (!LockStep::IsOn() || isOnMap(MapKind::TEAMPVE_MJ)) return EventSys::AddEventNow(EEventType::PlayerFallDown, card);
  if (isOnMap(MapKind::PVP3V3, MapKind::GUILD_GBK3v3, MapKind::CARDCOMPETE)) return;
  const auto& teams = BattleTeamMgr::Instance();
  const int64_t rid = teams->GetPlayerRIDByCard(card->m_SerialID);
  // A card that is nobody's must not switch the local player's.
  const bool hasSwitched = rid >= 0 && teams->TrySwitchNextCard(rid);
  if (!hasSwitched && isOnMap(MapKind::GUILDBOSS) && LockStepRoles::IsHeroHere(card)) {
    EventSys::AddEvent(EEventType::GuildBoss_Dungeon_End, box(kAllCardsDown));
  }
}

void DeadState::TimerRevive() {
  if (m_Owner()->GetSceneActorType() != ActorType::Player || !LockStep::IsOn()) return;
  const auto wait = [this](int) {
    if (m_Owner()->ActiveState() == this && !std::exchange(m_waitForRevive, true)) HandleWaitForRevive();
  };
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, wait), kReviveDelay);
}

}  // namespace brelm
