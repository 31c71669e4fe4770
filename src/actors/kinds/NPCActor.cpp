#include "actors/kinds/NPCActor.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/collision/ActorShoveComponent.h"
#include "actors/components/collision/EffectContact.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorImpostorComponent.h"
#include "actors/presentation/model/ActorLodController.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/state/ActorBossComponent.h"
#include "combat/damage/state/ActorDamageDeriveComponent.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/models/NpcModelLoader.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "tables/TableHelper.h"

// The NPC as a fighter. What townsfolk do is in NPCActorTalk.cpp.

namespace brelm {
namespace {

/// `ResNPC.bubbleType`: it speaks when the hero walks into it.
constexpr int kBubbleOnTouch = 2;

EnumActorViewType viewTypeOf(const MonsterData& monster) {
  // Who is a friend differs between the clients of a lockstep battle, and the view lists order its logic.
  if (monster.m_team == 1 && !LockStep::IsOn()) return EnumActorViewType::Friend;
  if (monster.m_type == MonsterTypeEnum::Drop) return EnumActorViewType::Drop;
  if (monster.m_quality >= Constants::BOSS_MIN_QUALITY) return EnumActorViewType::Boss;
  return monster.m_quality >= Constants::ELITE_MIN_QULITY ? EnumActorViewType::Elite : EnumActorViewType::Monster;
}

}  // namespace

// ---- What it consists of

void NPCActor::InitAddActorComponent() {
  attributeComponent = AddStanding<ActorAttributeComponent>();
  AddStanding<ActorImpostorComponent>();
  PABodyComponent = AddStanding<ActorPABodyComponent>();
}

void NPCActor::InitOthersParam() {
  m_modelLoader = make<NpcModelLoader>(this);
  m_lodController = make<ActorLodController>(this);
}

void NPCActor::AllSceneDisplayAddActorComponent() {
  moveComponent = AddDisplay<ActorMoveComponent>();
  StateMachineComponent = AddDisplay<ActorStateMachineComponent>();
  viewComponent = AddDisplay<ActorDisplayComponent>();
  behaviorComponent = AddDisplay<ActorBehaviorComponent>();
  shieldComponent = AddDisplay<ActorShieldComponent>();
}

void NPCActor::FightDisplayAddActorComponent() {
  actorShoveComponent = AddDisplay<ActorShoveComponent>();
  fightLogicComponent = AddDisplay<ActorFightLogicComponent>();
  attackedComponent = AddDisplay<ActorAttackedComponent>();
  buffComponent = AddDisplay<ActorBuffComponent>();
  colliderEffectComponent = AddDisplay<ActorColliderEffectComponent>();
}

void NPCActor::AddDisplayActorComponentWithData() {
  if (m_monsterData && IsInFightScene()) {
    if (CheckIsEliteOrBoss()) {
      damageDeriveComponent = AddDisplay<ActorDamageDeriveComponent>();
      RageComponent = AddDisplay<ActorRageComponent>();
      creatureComponent = AddDisplay<ActorBossComponent>();
    } else {
      creatureComponent = AddDisplay<ActorNPCComponent>();
    }
    if (!IsOfType(kCombolessMonsterType)) comboComponent = AddDisplay<ActorComboComponent>();
  }
  if (resNpc &&
      (resNpc->bubbleType == kBubbleOnTouch || static_cast<ENpcType>(resNpc->npctype) == ENpcType::NpcType_NPC))
    actorCheckCollisionHeroComponent = AddDisplay<ActorCheckCollisionHeroComponent>();
}

// ---- Life

void NPCActor::ResetLife() {
  SceneActor::ResetLife();
  static_cast<NPCActorLife&>(*this) = NPCActorLife();
}

void NPCActor::PreInitData(const Ptr<CreateActorParam>& param) {
  if (const auto monster = as<CreateMonsterParam>(param)) TakeIdentity(*monster);
  SceneActor::PreInitData(param);
  m_deadStartTick = 0;
  InitActionDistance(*param);
  if (IsOfType(MonsterTypeEnum::Drop)) canRemoveFromView = false;
}

void NPCActor::TakeIdentity(const CreateMonsterParam& param) {
  resNpc = param.m_npc;
  if (param.m_creatureData) name = param.m_creatureData->m_name;
  if (resNpc) name = resNpc->name.str();
  if (resNpc && resNpc->npctype > 0) m_npcType = static_cast<ENpcType>(resNpc->npctype);
  m_IsAuthorizedActor = param.m_IsAuthorizedActor;
  canRemoveFromView = param.m_AsyncLoading;

  const Ptr<ResMonster> row = TableHelper::GetResMonster(static_cast<int>(param.m_PrefabID));
  m_isShowInBack = row && ((row->team == 1 && row->followType == 1) || row->Displayrange > 0);
  if (row) {
    m_bNeedHitShowHUD = row->hitshowblood == 0;
    const int range = row->showbloodrange / 1000;
    m_showHUDRange = static_cast<float>(range != 0 ? range * range : 100 * 100);
  }

  const auto monster = as<MonsterData>(param.m_creatureData);
  m_isNormalMonster = !monster || monster->m_quality < Constants::ELITE_MIN_QULITY;
  m_lodController->Init(!m_isNormalMonster, false);
  m_canDrive = monster && monster->m_canDrive;
  m_ActorViewEnumType = monster ? viewTypeOf(*monster) : EnumActorViewType::Monster;
}

void NPCActor::InitActorComponentData(const Ptr<CreateActorParam>& param) {
  SceneActor::InitActorComponentData(param);
  if (const auto monster = as<CreateMonsterParam>(param)) SetAttrCompCamp(monster->m_campType);
}

void NPCActor::DisplayInitData(const Ptr<CreateActorParam>& param) {
  SceneActor::DisplayInitData(param);
  InitViewLayer(ChooseDefaultLayer());
}

int NPCActor::ChooseDefaultLayer() {
  using enum MonsterTypeEnum;
  const auto isOneOf = [this](auto... types) { return (IsOfType(types) || ...); };
  if (isOneOf(Item, InvincibleTrap, kStillItemMonsterType, RewardBox)) return LayerConstants::Item();
  if (isOneOf(Cage, Door, HingeDoor, SmashDoor)) return LayerConstants::Door();
  if (isOneOf(MainCityPet)) return LayerConstants::Pet();

  m_isEnemy = true;
  if (const SceneActor* parent = attributeComponent->parent; parent && parent->viewComponent)
    return parent->viewComponent->GetDisplayLayer();
  const auto param = as<CreateMonsterParam>(_actorParam);
  return param && param->m_isSupportNetWork ? LayerConstants::OnlineEnemy() : LayerConstants::Enemy();
}

void NPCActor::SetActorGameObjectParent(const Ptr<Transform>& parentNode) {
  gameObject()->transform()->setParent(m_isTalking ? nullptr : parentNode, false);
  InitLowQualityModel(parentNode);
}

void NPCActor::NotifyInst() {
  // It was cleared with the last model: a vehicle that comes back into sight can still become the hero.
  m_canDrive = m_monsterData && m_monsterData->m_canDrive;
  SceneActor::NotifyInst();
  if (!m_isInView()) return;
  AddMonoActorController();
  // Not in a lockstep battle: there the model comes in another frame on every client, and would cut short an action.
  if (m_monsterData && m_monsterData->m_ifPlayShowAni && !LockStep::IsOn()) TryChangeState(AppearEvent::Default());
  if (!LockStep::IsOn()) EventSys::AddEventNow(EEventType::SceneTrigger_ActorInitDone, this);
  SetSelfShadow(false);
  if (isForceShowNpc && resNpc) EventSys::AddEventNow(EEventType::CameraForceMoveToNpc, box(resNpc->ID));
}

void NPCActor::NotifyUnInst() {
  SceneActor::NotifyUnInst();
  m_lodController->OnUnInst();
  m_canDrive = isForceShowNpc = false;
}

// ---- What it is

bool NPCActor::m_isHero() const { return m_canDrive && GameActorMgr::Instance()->GetHero() == this; }

float NPCActor::DisplayRange() const { return isForceShowNpc ? std::numeric_limits<float>::max() : m_displayRange; }

uint32_t NPCActor::GetLastID() const { return m_modelLoader->LastID(); }

int NPCActor::GetMonsterQuality() const { return m_monsterData ? m_monsterData->m_quality : -1; }
bool NPCActor::CheckIsBoss() const { return GetMonsterQuality() == Constants::BOSS_MIN_QUALITY; }
bool NPCActor::CheckIsElite() const {
  return CheckIsEliteOrBoss() && GetMonsterQuality() < Constants::BOSS_MIN_QUALITY;
}
bool NPCActor::CheckIsEliteOrBoss() const { return GetMonsterQuality() >= Constants::ELITE_MIN_QULITY; }

bool NPCActor::IsOfType(MonsterTypeEnum type) const { return m_monsterData && m_monsterData->m_type == type; }
bool NPCActor::CheckIsCanBreakItem() const { return IsOfType(MonsterTypeEnum::Item); }
bool NPCActor::CheckIsNuPao() const { return IsOfType(MonsterTypeEnum::Ballista); }
bool NPCActor::CheckIsHuZhanChe() const { return IsOfType(MonsterTypeEnum::TiggerChariot); }

bool NPCActor::CanShowHpbar() {
  if (!IsInFightScene()) return true;
  if (m_DistHeroSq > m_showHUDRange || !viewComponent) return false;
  if (m_bNeedHitShowHUD && !viewComponent->m_shaderComponent->HitingByHero()) return false;
  if (!m_monsterData || !IsDead()) return true;
  const double now = Clock::time();
  if (m_deadStartTick <= 0) m_deadStartTick = now;
  return now - m_deadStartTick <= Constants::Shared().m_deadShowHUDTime;
}

// ---- Crowds and routs

void NPCActor::OnCollideActors(const List<SceneActor*>& collideActors) {
  SceneActor::OnCollideActors(collideActors);
  if (actorShoveComponent) actorShoveComponent->OnCollideActor(collideActors);
}

void NPCActor::HandleCollapse() {
  if (actorShoveComponent) actorShoveComponent->HandleCollapse();
}

void NPCActor::EndCollapse() { PABodyComponent->EndCollapse(); }

}  // namespace brelm
