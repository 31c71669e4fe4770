#include "actors/SceneActor.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimatorMoveControllers.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "actors/states/machines/FightStateMachine.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/GameTime.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/HashedName.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/WeaponTrail.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/PointType.h"
#include "view/shadows/Shadows.h"

namespace brelm {
namespace {

/// What all fighting actors ask for in every frame.
struct SceneActorTuning {
  static constexpr int kShowHpBarRadius = 2001353;

  SceneActorTuning() {
    const float given = ConstantsData::GetValue(kShowHpBarRadius), radius = given != 0 ? given : 15;
    showHpBarRadiusSQ = radius * radius;
  }

  float showHpBarRadiusSQ;
  const int32_t dieAnimationNameHash = HashedName("die").hash();
};

VInt gaugeRatio(VInt value, VInt maximum) { return maximum > VInt::zero ? value / maximum : VInt::One; }

}  // namespace

SceneActor::SceneActor() = default;
SceneActor::~SceneActor() = default;

// ---- Life

void SceneActor::ResetLife() {
  BaseSceneActor::ResetLife();
  static_cast<SceneActorLife&>(*this) = SceneActorLife();
}

void SceneActor::Dismantle() {
  if (attributeComponent) {
    // The data tell the component of their changes, and so hold it.
    if (const Ptr<CreatureData>& data = attributeComponent->creatureData)
      data->m_onHPChanged = data->m_onShieldChanged = nullptr;
    attributeComponent->parent = attributeComponent->m_actorBlockAttacked = nullptr;
    attributeComponent->m_attackedEnemyDic.clear();
  }
  BaseSceneActor::Dismantle();
  static_cast<SceneActorDisplayParts&>(*this) = {};
  attributeComponent = nullptr;
  PABodyComponent = nullptr;
  m_ActorController = nullptr;
}

void SceneActor::PreInitData(const Ptr<CreateActorParam>& param) {
  UpdateDisplayRange(as<MonsterData>(param->m_creatureData));
  BaseSceneActor::PreInitData(param);
  SetPointType(param->m_pointType);
  m_bornPosition = VInt3(param->m_position);
  m_bornRotation = VInt3(param->m_rotation);
  RegisterController(param->m_controllerType);
}

void SceneActor::BeforeOnStartLogicHandle(const Ptr<CreateActorParam>& param) {
  GetActorController();
  if (StateMachineComponent) RegisterStateMachineType(param->m_machineType);
}

void SceneActor::NotifyInst() {
  BaseSceneActor::NotifyInst();
  if (!m_isInView()) return;
  ModelChangeInSightHandle();
  if (buffComponent) buffComponent->ShowBuffs();
  if (PABodyComponent) PABodyComponent->ShowWeakness();
}

void SceneActor::ModelChangeInSightHandle() {
  InitWeaponTrails();
  SetWeaponTrails(true);
}

void SceneActor::BaseSceneActorInSightHandle() {
  BaseSceneActor::BaseSceneActorInSightHandle();
  // Elsewhere it is done when its model has come. That is another tick on every client of a shared battle.
  if (LockStep::IsOn()) EventSys::AddEvent(EEventType::SceneTrigger_ActorInitDone, this);
  if (!StateMachineComponent || StateType == ActorStateType::UnControl) return;
  IdleEvent& idle = IdleEvent::Default();
  idle.IsForce = true;
  TryChangeState(idle);
}

void SceneActor::NotifyOutSight() {
  BaseSceneActor::NotifyOutSight();
  SetShowHeadBar(false);
  SetWeaponTrails(false);
}

void SceneActor::NotifyUnInst() {
  BaseSceneActor::NotifyUnInst();
  DestroyWeaponTrails();
  StateType = 0;
}

void SceneActor::StoreDisplayActorComponentHandle() {
  ReleaseActorController();
  BaseSceneActor::StoreDisplayActorComponentHandle();
  static_cast<SceneActorDisplayParts&>(*this) = {};
}

void SceneActor::Update(float) {
  if (m_ActorController) m_ActorController->ActorUpdate();
}

// ---- Camp and kind

PointType SceneActor::pointType() const { return attributeComponent->pointType; }
void SceneActor::SetPointType(PointType type) { attributeComponent->pointType = type; }
CampType SceneActor::attrCompCamp() const { return attributeComponent->camp(); }
bool SceneActor::IsFriend() const {
  if (LockStepRoles::AreCampsRelative()) SharedLogic::check("which camp is ours");
  return attributeComponent && attributeComponent->camp() == CampType::GreenCamp;
}

void SceneActor::SetAttrCompCamp(CampType camp) {
  static constexpr const char* kNames[] = {"RedCamp", "BlueCamp", "GreenCamp", "BlackCamp", "WhiteCamp", "DragonCamp"};
  if (LockStep::IsLogging() && CacheLuaVariable::GetMapTypeState(MapKind::TEAMPVE_MJ)) {
    const auto index = static_cast<size_t>(camp);
    if (const auto* card = dynamic_cast<CardActor*>(this); card && index < std::size(kNames))
      LockStep::Log(card->Rid(), " SetCamp ", kNames[index], BrelmTools::GetStackInfo(15));
  }
  attributeComponent->SetCamp(camp);
}

// ---- Health and gauges

bool SceneActor::IsDead() const { return m_creatureData && m_creatureData->m_currentHP() < 1; }

VInt SceneActor::CurrentHP() const { return m_creatureData ? VInt(m_creatureData->m_currentHP()) : VInt::zero; }

VInt SceneActor::HPRatio() const {
  return m_creatureData ? gaugeRatio(CurrentHP(), m_creatureData->m_maxHP()) : VInt::One;
}

VInt SceneActor::BlockValueRation() const {
  return m_creatureData ? gaugeRatio(m_creatureData->m_blockValue(), m_creatureData->m_maxBlockValue()) : VInt::One;
}

VInt SceneActor::PABodyValueRatio() const {
  // A maximum of 0 is no super armour, one below 0 armour that never breaks.
  if (!m_creatureData || m_creatureData->m_maxPABodyValue() == VInt::zero) return VInt::zero;
  return gaugeRatio(m_creatureData->m_currentPABodyValue(), m_creatureData->m_maxPABodyValue());
}

// ---- States

ActorState* SceneActor::ActiveState() const {
  return StateMachineComponent ? StateMachineComponent->ActiveState() : nullptr;
}

BaseStateMachine* SceneActor::ActiveStateMachine() const {
  return StateMachineComponent ? StateMachineComponent->GetActiveStateMachine() : nullptr;
}

void SceneActor::TryChangeState(const IStateEvent& evt) {
  if (StateMachineComponent) StateMachineComponent->HandleComponentToState(evt);
}

void SceneActor::UpateStateMachine(bool needUpdate, bool needUpdateLogic, VInt time) {
  if (needUpdate && StateMachineComponent) StateMachineComponent->Update(time.scalar());
  if (needUpdateLogic && StateMachineComponent) StateMachineComponent->UpdateLogic(time);
}

void SceneActor::RegisterStateMachineType(ActorMachineType machineType) {
  StateMachineType = machineType;
  if (!StateMachineComponent || StateMachineComponent->IsContainStateMachineByType(machineType)) return;
  if (const auto machine = FightStateMachine::CreateFightStateMachineByType(machineType))
    StateMachineComponent->RegisterNewStateMachine(machine);
}

bool SceneActor::NeedFrameUpdate() const { return StateType == ActorStateType::Skill; }

// ---- Rules

bool SceneActor::isNotNeedHard() const {
  using enum MonsterTypeEnum;
  static constexpr MonsterTypeEnum kUnmoved[] = {NoHard,       Provisions, Cage,     Poison,
                                                 StoneThrower, SmashDoor,  Ballista, SceneBlock};
  return !attributeComponent || !m_monsterData || m_monsterData->m_isIngoreHard || attributeComponent->IngoreHard ||
         std::ranges::count(kUnmoved, m_monsterData->m_type) > 0;
}

bool SceneActor::isBuffState(int nLevel) const {
  if (!attributeComponent) return false;
  const ActorStateSnapshot& controls = attributeComponent->m_actorStateSnapshot;
  return controls.CheckInControll(EActorControllState::C_BuffUnControl) ||
         (nLevel != -1 && controls.CheckInControll(EActorControllState::C_Slience, nLevel));
}

bool SceneActor::IsUsingAI() const { return behaviorComponent && behaviorComponent->AIAgent(); }

bool SceneActor::HasDieAnim() const {
  return viewComponent &&
         viewComponent->m_animationComponent->HasState(processState<SceneActorTuning>().dieAnimationNameHash);
}

bool SceneActor::IsCatchedByHero() const {
  if (!DamageState::IsCaught(this)) return false;
  const Ptr<HurtInfo>& hurt = DamageState::Of(this)->m_hurtInfo();
  return hurt && hurt->m_attacker && hurt->m_attacker->m_SerialID == GameActorMgr::Instance()->GetActorSerialId();
}

bool SceneActor::IsInIgnoreBlockSkill() const {
  const auto* casting = dynamic_cast<const SkillState*>(ActiveState());
  const Ptr<CCombo> combo = casting ? casting->CurrentCombo() : nullptr;
  return combo && combo->m_skill && combo->m_skill->m_isIgnoreBlock;
}

bool SceneActor::CheckNeedDamagePopup() const {
  return CacheLuaVariable::GetMapTypeState(MapKind::ARENA) || LockStepRoles::IsHeroHere(this);
}

void SceneActor::SetIsShield(bool isShield) {
  if (std::exchange(m_IsShield, isShield) != isShield) HandleSendEvent();
}

// ---- The distance to the hero

void SceneActor::UpdateDisplayRange(const Ptr<MonsterData>& monsterData) {
  m_displayRange = monsterData ? monsterData->m_displayRange.scalar() : 0;
}

int SceneActor::RefreshDistSign(const Vector3& heroPos) {
  if (CalculateDistSq(heroPos)) RefreshDistSignOtherHandle();
  return m_DistHeroSign;
}

void SceneActor::RefreshDistSignOnLockStep(const Vector3& heroPos) { CalculateDistSq(heroPos); }

bool SceneActor::CalculateDistSq(const Vector3& heroPos) {
  const int frame = GameTime::Shared().m_frameCount;
  if (std::exchange(m_lastHeroDistSignFrame, frame) == frame) return false;
  const float now = (heroPos - GetPosition()).lengthSquared(), before = m_DistHeroSq != 0 ? m_DistHeroSq : now;
  m_DistHeroSign = (before > now) - (before < now);
  m_DistHeroSq = now;
  return true;
}

float SceneActor::GetDisWithoutHeight(const Vector3& pos, const Vector3& targetPos) {
  return Vector2(pos.x - targetPos.x, pos.z - targetPos.z).lengthSquared();
}

// ---- The bar over its head

bool SceneActor::IsShowHpBar() {
  return !(m_DistHeroSq > processState<SceneActorTuning>().showHpBarRadiusSQ) && viewComponent &&
         viewComponent->m_mainModelComponent->CheckIsInCamera() && !IsForceHide() && m_isInView() && IsInSight();
}

void SceneActor::SetShowHeadBar(bool isShow) {
  if (std::exchange(m_showHeadBar, isShow) != isShow)
    EventSys::AddEventNow(EEventType::ActorUpdateShowHeadBar, this, box(isShow));
}

// ---- Parts of the model

void SceneActor::InitWeaponTrails() { m_weaponTrails = viewComponent->m_mainModelComponent->GetTrailComponents(); }

void SceneActor::SetWeaponTrails(bool bActive) {
  for (const Ptr<WeaponTrail>& trail : m_weaponTrails) {
    if (trail) bActive ? trail->activate() : trail->deactivate();
  }
}

void SceneActor::DestroyWeaponTrails() {
  for (const Ptr<WeaponTrail>& trail : std::exchange(m_weaponTrails, {})) {
    if (!trail) continue;
    trail->active = false;
    trail->releaseMesh();
  }
}

void SceneActor::AddMonoActorController() {
  if (pointType() == PointType::PT_BossCome) return RemoveMonoActorController();
  BrelmTools::GetOrAddComponent<ActorAnimatorMoveController>(gameObject());
}

void SceneActor::RemoveMonoActorController() {
  if (const Ptr<SceneObject> model = gameObject()) destroy(model->component<ActorAnimatorMoveController>());
}

Ptr<Shadows> SceneActor::SetSelfShadow(bool isOn) {
  const Ptr<SceneObject> model = gameObject();
  const Ptr<Renderer> renderer = model ? ActorTransformCacher::Of(model)->CachedMeshRenderer() : nullptr;
  if (!renderer) return nullptr;
  if (isOn) return BrelmTools::GetOrAddComponent<Shadows>(renderer->object());
  destroyNow(renderer->object()->component<Shadows>());
  return nullptr;
}

// ---- The controller

void SceneActor::GetActorController() {
  const bool wantsCard = ControllerType() == ActorControllerType::CARD_CONTROLLER;
  if (wantsCard ? as<NPCActorController>(m_ActorController) != nullptr
                : as<CardActorController>(m_ActorController) != nullptr)
    ReleaseActorController();
  if (!m_ActorController && wantsCard)
    m_ActorController = ActorController::GetActorControllerFromPool<CardActorController>();
  if (!m_ActorController) m_ActorController = ActorController::GetActorControllerFromPool<NPCActorController>();
  m_ActorController->AttachActor(this);
}

void SceneActor::ReleaseActorController() {
  if (!m_ActorController) return;
  m_ActorController->DetachActor();
  ActorController::StoreActorController(std::exchange(m_ActorController, nullptr));
}

}  // namespace brelm
