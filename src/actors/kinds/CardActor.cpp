#include "actors/kinds/CardActor.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/ActorShoveComponent.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorLodController.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/state/ActorDamageDeriveComponent.h"
#include "combat/damage/state/ActorDealForHeroComponent.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "resources/models/CardModelLoader.h"
#include "schema/enums/PointType.h"
#include "view/shadows/Shadows.h"
#include "view/terrain/PVT.h"

namespace brelm {
namespace {

/// They protect a hero who is on the way home.
constexpr int kGoingHomeBuffs[] = {19500, 3000};

}  // namespace

// ---- What it consists of

void CardActor::InitAddActorComponent() {
  attributeComponent = AddStanding<ActorAttributeComponent>();
  PABodyComponent = AddStanding<ActorPABodyComponent>();
}

void CardActor::InitOthersParam() {
  m_modelLoader = make<CardModelLoader>(this);
  m_lodController = make<ActorLodController>(this);
}

void CardActor::AllSceneDisplayAddActorComponent() {
  moveComponent = AddDisplay<ActorMoveComponent>();
  StateMachineComponent = AddDisplay<ActorStateMachineComponent>();
  viewComponent = AddDisplay<ActorDisplayComponent>();
  behaviorComponent = AddDisplay<ActorBehaviorComponent>();
  fightLogicComponent = AddDisplay<ActorFightLogicComponent>();
  comboComponent = AddDisplay<ActorComboComponent>();
  shieldComponent = AddDisplay<ActorShieldComponent>();
}

void CardActor::FightDisplayAddActorComponent() {
  colliderEffectComponent = AddDisplay<ActorColliderEffectComponent>();
  actorShoveComponent = AddDisplay<ActorShoveComponent>();
  damageDeriveComponent = AddDisplay<ActorDamageDeriveComponent>();
  attackedComponent = AddDisplay<ActorAttackedComponent>();
  buffComponent = AddDisplay<ActorBuffComponent>();
  RageComponent = AddDisplay<ActorRageComponent>();
}

void CardActor::AddDisplayActorComponentWithData() {
  const auto card = as<CreateCardParam>(_actorParam);
  if (!card || !IsInFightScene()) return;
  if (card->m_isTeamCard || LockStep::IsOn() || CacheLuaVariable::GetMapTypeState(MapKind::ARENA) ||
      CacheLuaVariable::GetMapTypeState(MapKind::FREE_PRACTICE))
    creatureComponent = AddDisplay<ActorDealForHeroComponent>();
  if (m_isMyCard) autoCastComboComponent = AddDisplay<ActorAutoCastComboComponent>();
}

// ---- Life

void CardActor::ResetLife() {
  SceneActor::ResetLife();
  static_cast<CardActorLife&>(*this) = CardActorLife();
}

void CardActor::PreInitData(const Ptr<CreateActorParam>& param) {
  if (const auto card = as<CreateCardParam>(param)) {
    _rid = card->m_rid;
    m_cardID = card->m_cardID;
    SetAttrCompCamp(card->m_campType);
    pvpCamp = card->m_pvpCamp;
    name = card->m_name;
    SetLV(card->m_LV);
    m_titleID = card->m_titleID;
    m_emoji = card->m_emoji;
    guildName = card->m_guildName;
    guildBadge = m_guildBadge = card->m_guildBadge;
    positionID = card->m_positionID;
    m_ActorViewEnumType = LockStep::IsOn() ? EnumActorViewType::Elite : EnumActorViewType::Friend;
    canRemoveFromView = !IsInFightScene();
    m_lodController->Init(true, true);
  }
  SceneActor::PreInitData(param);
}

void CardActor::InitActorComponentData(const Ptr<CreateActorParam>& param) {
  SceneActor::InitActorComponentData(param);
  if (const auto card = as<CreateCardParam>(param)) SetAttrCompCamp(card->m_campType);
}

void CardActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  SceneActor::DisplayInitData(param);
  if (!IsFriend()) m_isEnemy = true;
  InitViewLayer(IsFriend() ? LayerConstants::Player() : LayerConstants::Enemy());
}

void CardActor::NotifyInst() {
  SceneActor::NotifyInst();
  if (!m_isInView()) return;
  AddMonoActorController();
  SetSelfShadow(false);
  if (!LockStep::IsOn()) EventSys::AddEventNow(EEventType::SceneTrigger_ActorInitDone, this);
  if (LockStepRoles::IsHeroHere(this)) EventSys::AddEventNow(EEventType::HeroInst, this);
  if (!m_isInView()) return;
  // Each client of a lockstep battle has the model at another time: there a card fights from its creation or switch on.
  if (!LockStep::IsOn()) ActorEnter(true);
  if (LockStepRoles::IsHeroHere(this)) {
    EventSys::AddHandler(EEventType::HeroPlayAnim, bind(this, &CardActor::HandlePlayAnim));
    if (Shadows::Shared().enableSelfShadow) {
      EventSys::AddHandler(EEventType::UI_Msg_rideSwithFinish, bind(this, &CardActor::HandleMountOnOff));
      shadows = SetSelfShadow(true);
    }
  }
  CheckAllPlayerLoaded();
}

void CardActor::NotifyUnInst() {
  // By now another card may be the hero.
  shadows = SetSelfShadow(false);
  EventSys::RemoveHandleByEventType(EEventType::UI_Msg_rideSwithFinish, bind(this, &CardActor::HandleMountOnOff));
  EventSys::RemoveHandleByEventType(EEventType::HeroPlayAnim, bind(this, &CardActor::HandlePlayAnim));
  if (LockStepRoles::IsHeroHere(this)) EventSys::AddEventNow(EEventType::OnHeroUnInst, this);
  _rid = -1;
  SceneActor::NotifyUnInst();
  if (!LockStep::IsOn()) ActorEnter(false);
  m_lodController->OnUnInst();
}

void CardActor::NotifyDestory() {
  isAssistCard = false;
  m_lodController->OnDestory();
  SceneActor::NotifyDestory();
}

void CardActor::OnActorInSight() {
  SceneActor::OnActorInSight();
  AutoBattleSys::Instance()->ActorEnterOrLeave(this, true);
  InSightTime = GameActorMgr::m_fActorBattleTime();
}

void CardActor::OnActorOutSight() {
  SceneActor::OnActorOutSight();
  AutoBattleSys::Instance()->ActorEnterOrLeave(this, false);
}

void CardActor::Update(float fTime) {
  if (m_isHero()) PVT::Shared().heroPostion = GetPosition();
  if (shadows && viewComponent && viewComponent->m_shaderComponent->SelfShadowRendersChanged())
    shadows->SetCharRenders(viewComponent->m_shaderComponent->GetSelfShadowRenders());
  SceneActor::Update(fTime);
}

void CardActor::ActorEnter(bool bActive) {
  if (!StateMachineComponent) return;
  StateMachineComponent->SetActiveStateMachine(bActive ? StateMachineType : ActorMachineType::NONE);
  // Beside the field he does nothing. The fallen stay so, and who has no model is in no state.
  if (!bActive && (StateType & ~ActorStateType::Dead)) StateType = ActorStateType::Idle;
  const bool isCorpse = StateType == ActorStateType::Dead && IsDead();
  if (bActive && !isCorpse) GameActorMgr::Instance()->HandleEnemyList(true, attrCompCamp(), this);
}

void CardActor::CheckAllPlayerLoaded() {
  if (!LockStep::IsOn()) return;
  const List<CardActor*>& cards = BattleTeamMgr::Instance()->GetAllPlayerMainCards();
  if (!cards.empty() && std::ranges::all_of(cards, &CardActor::m_isInView))
    EventSys::AddEvent(EEventType::UI_Msg_WCZB_CloseMatchSuccessUIWindow);
}

// ---- Who it is

bool CardActor::m_isHero() const {
  if (GameActorMgr::Instance()->GetHero() == this) return !(behaviorComponent && behaviorComponent->OffLinePlayer);
  return m_isMyCard && attributeComponent->IsInCombineSkill;
}

bool CardActor::m_isPlayer() const { return LockStep::IsOn() || m_isHero(); }

bool CardActor::IsAuthorizedActor() const { return m_isHero() || pointType() == PointType::PT_PlayerMonster; }

int64_t CardActor::Rid() const {
  if (_rid < 1) _rid = BattleTeamMgr::Instance()->GetPlayerRIDByCard(m_SerialID);
  return _rid;
}

int CardActor::WaponBasicID() const {
  const auto card = as<CreateCardParam>(_actorParam);
  return card ? card->m_weaponBasicID : 0;
}

float CardActor::GetRageProcess() const { return RageComponent ? RageComponent->GetRageProcess() : 0; }

bool CardActor::IsUsingAI() const {
  // Auto battle is its player's own hand, as it is to the other clients.
  return SceneActor::IsUsingAI() && (!LockStepRoles::IsHeroHere(this) || behaviorComponent->OffLinePlayer);
}

bool CardActor::IsShowHpBar() { return LockStep::IsOn() || SceneActor::IsShowHpBar(); }

bool CardActor::NeedFrameUpdate() const {
  return (CacheLuaVariable::Shared().m_isMultiActorGame && m_isMyCard) ||
         CacheLuaVariable::GetMapTypeState(MapKind::FREE_PRACTICE);
}

// ---- What it is told

void CardActor::AddBuffToActor(SceneActor* sourceActor, SceneActor* targetActor, int buffId) {
  HandleAddTargetBuff({.m_targetActor = targetActor, .m_sourceActor = sourceActor, .m_buffId = buffId});
}

void CardActor::HandleHeroGobackHomeCity(bool enter) {
  for (const int buff : kGoingHomeBuffs) enter ? AddBuffToActor(this, this, buff) : RemoveBuff(buff);
}

void CardActor::OnCollideActors(const List<SceneActor*>& collideActors) {
  SceneActor::OnCollideActors(collideActors);
  if (actorShoveComponent) actorShoveComponent->OnCollideActor(collideActors);
}

void CardActor::HandleCollapse() {
  if (actorShoveComponent) actorShoveComponent->HandleCollapse();
}

void CardActor::HandleAutoCastCombo(bool isStart, int comboIdx) {
  if (autoCastComboComponent) autoCastComboComponent->HandleAutoCastCombo(isStart, comboIdx);
}

void CardActor::HandlePlayAnim(const Ptr<Object>& stateName, const Ptr<Object>& hideWeapon) {
  const std::string state = toText(stateName);
  if (state == "idle") {
    viewComponent->m_animationComponent->PlayIdle();
    return HandleHideWeaponEvent(false);
  }
  ActorAnimationComponent& animation = *viewComponent->m_animationComponent;
  if (!state.empty() && LockStep::IsOn()) {
    // Only seen here: logic goes on counting the time of what it has begun itself, of a stagger perhaps.
    animation.m_AnimationContext()->PlayAnimator(state);
    animation.PlayWeaponAnimtion(state, 1, true);
  } else if (!state.empty()) {
    animation.PlayAnimator(state);
  }
  HandleHideWeaponEvent(hideWeapon && toInt64(hideWeapon) != 0);
}

void CardActor::HandleMountOnOff(const Ptr<Object>& isRiding, const Ptr<Object>&) {
  if (!m_isHero() || !mountComponent || !isRiding || toInt64(isRiding) != 1) return;
  if (const Ptr<Transform>& mount = mountComponent->MountRenderTrans())
    destroyNow(mount->object()->component<Shadows>());
}

}  // namespace brelm
