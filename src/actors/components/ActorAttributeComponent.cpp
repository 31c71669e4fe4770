/*
 * Keeps the fighting state of an actor through its life. `Initialize` wipes all values and must
 * come before `InitData`, which fills them from the creature data, the monster data and the
 * parameter the actor was created with. From then on `UpdateLogic` moves the timed values on once
 * per tick. Changes of health and shield only raise flags, which the end of the tick turns into
 * events, however often the value changed. Questions about invincibility and super armour are
 * answered afresh from the controls held, the running skill and the monster data.
 */
#include "actors/components/ActorAttributeComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorTuning.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/LayerConstants.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

// The pointer is const, so this one object serves every life of the component; `InitData` empties
// it rather than replacing it.
ActorAttributeComponent::ActorAttributeComponent()
    : m_conditionalAttribs(std::make_unique<ConditionalAttributeData>()) {}
// Defined here because the header only declares `ConditionalAttributeData`, and `unique_ptr` needs
// the complete type to delete it.
ActorAttributeComponent::~ActorAttributeComponent() = default;

// ---- Life

void ActorAttributeComponent::Initialize() {
  // Assigning to the base part resets every field of `ActorAttributeValues` at once, including any
  // added later. What the class declares itself, such as `pointType` and `serialID`, is untouched.
  // It must stay first, or it would undo the lines below.
  static_cast<ActorAttributeValues&>(*this) = {};
  m_blockBeatbackSpeed = ActorTuning::Shared().m_initBlockBeatBackSpeed;
  m_blockRangeCosinValue = ActorTuning::Shared().m_initBlockRangeCosin;
  // The reset has left the camp green. This holds only until `InitData` sets the camp for a card,
  // a monster or an effect.
  if (LockStep::IsOn() && !LockStepRoles::IsHeroHere(GetOwner())) m_Camp = CampType::RedCamp;
  // The reset has replaced the movement data too, so it has to be given its owner again.
  m_moveData.Init(GetOwner());
}

void ActorAttributeComponent::InitData(const Ptr<CreateActorParam>& data) {
  m_fight = 0;
  m_addBuffTime = {};
  m_conditionalAttribs->Clear();
  m_onlyUIAttributeEvent = false;
  m_position = 0;
  // Fetched before the branches below, because `InitCard` and `InitMonster` read both.
  creatureData = GetOwner()->GetCreatureData();
  monsterData = GetOwner()->GetMonsterData();
  if (creatureData) creatureData->m_onHPChanged = weakly(this, &ActorAttributeComponent::OnCurrentHPValueChanged);

  // The type of the parameter decides what is set up. One of another kind leaves the camp as it
  // was.
  if (const auto card = as<CreateCardParam>(data)) InitCard(*card);
  if (const auto monster = as<CreateMonsterParam>(data)) InitMonster(*monster);
  if (const auto effect = as<CreateEffectParam>(data)) m_Camp = GetEffectCampType(*effect);

  // Called without an argument, this sets the floor to 0, so the next line only lifts health that
  // is below zero: -5 becomes 0, while 120 stays.
  SetMinHP();
  if (creatureData && creatureData->m_currentHP() < minHp) creatureData->SetCurrentHP(minHp);

  const ActorTuning& tuning = ActorTuning::Shared();
  m_walkSpeedAdd = tuning.m_initWalkSpeedAdd;
  m_walkAnimSpeed = tuning.m_initWalkAnimSpeed;
  m_sprintSpeedAdd = tuning.m_initSprintSpeedAdd;
  m_attackedEnemyDic.clear();
  m_addBuffToAttackEnemy.clear();
  m_largeSuperArmorNum = 0;
  m_leftInvincibleTime = VInt::zero;
  ResetGuardAndStance();
}

void ActorAttributeComponent::InitCard(const CreateCardParam& param) {
  m_InSafeArea = CheckInSafeArea(param);
  m_Camp = GetPlayerCampType(param);
  IgnoreDamage = false;
  if (creatureData) creatureData->m_onShieldChanged = weakly(this, &ActorAttributeComponent::OnShieldValueChange);
  if (monsterData) m_position = monsterData->m_position;

  const ActorTuning& tuning = ActorTuning::Shared();
  if (LockStep::IsOn()) {
    // The table was cleared in `InitData`, so these entries do not pile up when the object is used
    // again. The floating one is added in lock step only, the low position one for every card.
    m_conditionalAttribs->AddValue(ConditionalAttributeType::PVPFloatingHard, 0, tuning.m_floatingDamageIdx,
                                   tuning.m_floatingDamageReduce);
  }
  m_conditionalAttribs->AddValue(ConditionalAttributeType::LowPosition, 0, tuning.m_positionDamageIdx,
                                 tuning.m_positionDamageAdd);
}

void ActorAttributeComponent::InitMonster(const CreateMonsterParam& param) {
  sceneTableData = param.m_sceneData;
  parent = param.m_parent;
  IgnoreDamage = param.m_isIgnoreDamage;
  IngoreHard = param.m_isIngoreHard;
  m_Camp = GetMonsterCampType(param);
  // Without monster data the monster keeps a fight value of 0, and `m_onlyUIAttributeEvent` stays
  // false, so its health changes are reported in full.
  if (!monsterData) return;
  if (monsterData->m_type == kStillItemMonsterType) {
    m_leftDeadBody = true;
    m_fight = monsterData->m_fight;
  }
  m_onlyUIAttributeEvent = monsterData->m_quality < Constants::BOSS_MIN_QUALITY;
}

void ActorAttributeComponent::UpdateLogic(VInt deltaTime) {
  RecoveryBlock(deltaTime);
  UpdateResistances(deltaTime);
  UpdateInvincibleTime(deltaTime);
  m_moveData.UpdaetSpeed(deltaTime);
  FeatureRes().OnUpdate(deltaTime);
  // Last, so that changes made by the steps above go out in the same tick and not one later.
  ReportChanges();
}

void ActorAttributeComponent::OnActorDestory() {
  sceneTableData = nullptr;
  m_escortTitle.clear();
  _m_featureRes.Dispose();
}

// ---- Camp and kind

void ActorAttributeComponent::SetCamp(CampType camp) {
  // Setting the same camp again must not file the actor anew or tell its components of a change.
  if (camp == m_Camp) return;
  // The manager is told while `m_Camp` still holds the old camp. When `OnChangeCamp` runs,
  // `camp()` already gives the new one, and the old one is passed along.
  GameActorMgr::Instance()->ChangeActorCamp(GetOwner(), m_Camp, camp);
  const CampType oldCamp = std::exchange(m_Camp, camp);
  GetOwner()->OnChangeCamp(static_cast<int>(oldCamp));
}

CampType ActorAttributeComponent::GetPlayerCampType(const CreateCardParam& param) { return param.m_campType; }
CampType ActorAttributeComponent::GetMonsterCampType(const CreateMonsterParam& param) { return param.m_campType; }
// This and `SetLevel` read `creatureData` directly, so they may be called only for an actor that
// has creature data.
int ActorAttributeComponent::level() const { return creatureData->m_level; }
void ActorAttributeComponent::SetLevel(int level) { creatureData->m_level = level; }

MonsterTypeEnum ActorAttributeComponent::monsterType() const {
  return monsterData ? monsterData->m_type : MonsterTypeEnum::None;
}

CreatuerShape ActorAttributeComponent::shape() const {
  constexpr int kNoShape = 10;
  return static_cast<CreatuerShape>(monsterData ? monsterData->m_shape : kNoShape);
}

Ptr<SkillAdjustData> ActorAttributeComponent::m_skillAdjustData() const {
  return monsterData ? monsterData->m_skillAdjustData : nullptr;
}

bool ActorAttributeComponent::needHitLight() const {
  using enum MonsterTypeEnum;
  const MonsterTypeEnum type = monsterType();
  return type != InvincibleTrap && type != Poison && type != Door && type != HingeDoor;
}

// Narrower than `needHitLight`: an altar lights up but shows no effect, and a door does neither.
bool ActorAttributeComponent::needHitFx() const {
  return needHitLight() && monsterType() != MonsterTypeEnum::Altar && monsterType() != MonsterTypeEnum::SmashDoor;
}

bool ActorAttributeComponent::m_ignoreSideHit() const { return monsterType() == MonsterTypeEnum::Cavalry; }

bool ActorAttributeComponent::isSupportNetWork() const {
  return GetOwner()->GetSceneActorType() == ActorType::Player && CacheLuaVariable::Shared().m_currentMapIsOnline;
}

bool ActorAttributeComponent::CheckInSafeArea(const CreateActorParam& param) {
  const SharedLogic::ForTheView onlyShown;
  constexpr float kAboveAll = 1000;
  // Looks straight down from height 1000 at the spawn point's x and z. The spawn height is
  // ignored, so the actor counts as inside wherever it stands above or below the area.
  const Ray down({param.m_position.x, kAboveAll, param.m_position.z}, Vector3::down);
  // The mask has one bit per layer: layer 10 gives 1 << 10, or 1024. `& 31` keeps the shift within
  // the 32 bits.
  const PhysicsFilter safeAreas{.layers = 1u << (LayerConstants::SafeArea() & 31)};
  return static_cast<bool>(PhysicsQuery::ray(down, PhysicsQuery::kEndless, safeAreas).collider);
}

// ---- Health

VInt ActorAttributeComponent::GetHealingScale(SceneActor* source, const Ptr<MonsterData>& sourceData) const {
  using Type = CreatureAttributeType;
  // A source without data heals at exactly 1, past both the bonuses and the limits below.
  if (source && !sourceData) return VInt::One;
  VInt scale = VInt::One + creatureData->GetTotal(Type::GetHealingScale);
  if (source) scale *= VInt::One + sourceData->GetTotal(Type::HealingScale);
  // The limits apply to the finished product. With 0.2 on the healed and 0.5 on the source, 1.2 *
  // 1.5 gives 1.8, and an upper limit of 1.5 brings it down to 1.5. Without a source only the 1.2
  // is clamped.
  return VInt::Clamp(scale, creatureData->GetTotal(Type::GetHealingScaleFloorLimit),
                     creatureData->GetTotal(Type::GetHealingScaleUpperLimit));
}

void ActorAttributeComponent::OnActorDead(const Ptr<Object>& actor, const Ptr<Object>&) {
  if (const auto dead = as<SceneActor>(actor)) m_attackedEnemyDic.remove(dead->m_SerialID);
}

bool ActorAttributeComponent::m_isInvincible() const {
  // The second case holds no control, so `SetIsInvincible(false)` does not end it; it passes when
  // the level leaves that state.
  return m_actorStateSnapshot.CheckInControll(EActorControllState::C_Invincible) ||
         (pointType == PointType::PT_Monster &&
          GameState::GetLevelStateType() == ELevelStateType::Level_MonsterStandBy);
}

void ActorAttributeComponent::SetIsInvincible(bool isInvincible) {
  if (isInvincible) {
    m_actorStateSnapshot.AddControll(EActorControllState::C_Invincible, 0);
  } else {
    m_actorStateSnapshot.CleanControll(EActorControllState::C_Invincible, 0);
  }
}

void ActorAttributeComponent::SetLeftInvincibleTime(VInt time) {
  constexpr int kTimedLevel = -1;
  const bool held = m_leftInvincibleTime > VInt::zero, holds = time > VInt::zero;
  // The control is added only when the time goes from zero to positive, and removed only on the
  // way back. Going from 2 to 5 just changes the time, so the hold is never added twice. Level -1
  // keeps it apart from the level 0 of `SetIsInvincible`.
  if (holds && !held) m_actorStateSnapshot.AddControll(EActorControllState::C_Invincible, kTimedLevel);
  if (held && !holds) m_actorStateSnapshot.CleanControll(EActorControllState::C_Invincible, kTimedLevel);
  m_leftInvincibleTime = time;
}

void ActorAttributeComponent::UpdateInvincibleTime(VInt deltaTime) {
  // The last step may overshoot: 0.02 left less a tick of 0.05 gives -0.03, which counts as ended
  // and stops the countdown.
  if (m_leftInvincibleTime > VInt::zero) SetLeftInvincibleTime(m_leftInvincibleTime - deltaTime);
}

void ActorAttributeComponent::ReportChanges() {
  SceneActor* owner = GetOwner();
  // The flag is cleared before the event goes out, so a change made while the event is handled
  // raises it again for the next tick instead of being lost.
  if (std::exchange(m_needSheildChangedEvent, false)) {
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateShield, owner, box(creatureData->m_shieldValue().scalar()));
  }
  if (!std::exchange(m_needHPChangedEvent, false)) return;
  // The flag has been used up by now, so damage to a common monster whose bar is not shown is not
  // reported later.
  if (m_onlyUIAttributeEvent) {
    if (owner->ShowHeadBar()) EventSys::AddEventNow(EEventType::UI_Msg_OnHurt, owner);
    return;
  }
  EventSys::AddEventNow(EEventType::UI_Msg_UpdateCreatureHP, owner);
  if (owner->GetSceneActorType() == ActorType::Player) {
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, owner, box(owner->HPRatio().scalar()));
  }
}

// ---- Super armour

bool ActorAttributeComponent::m_isSkillSuperArmor() const {
  const auto& fightLogic = GetOwner()->fightLogicComponent;
  return fightLogic && fightLogic->GetSkillSuperArmor();
}

int ActorAttributeComponent::m_nSkillSuperArmorLevel() const {
  const auto& fightLogic = GetOwner()->fightLogicComponent;
  return fightLogic ? fightLogic->GetCurSkillSuperArmorLevel() : 0;
}

bool ActorAttributeComponent::m_isLargetSuperArmor() const {
  const bool isGiant = GetOwner()->GetSceneActorType() == ActorType::NPC && shape() == CreatuerShape::SuperLarge;
  // Any one source is enough: a counted hold, the running skill, or the size of an NPC. The break
  // is tested against all of them together.
  return (m_largeSuperArmorNum > 0 || m_isSkillSuperArmor() || isGiant) && !m_superArmorBreak;
}

VInt ActorAttributeComponent::m_totalSuperArmorDefense() const {
  // Skill level 2 with an addition of 3 gives 5, and 0 as soon as the armour is broken. When the
  // armour comes from size alone, the level may be 0 and only the addition counts.
  return LargeSuperArmor() ? VInt(m_nSkillSuperArmorLevel()) + creatureData->m_skillSuperArmorDefenseAdd() : VInt::zero;
}

VInt ActorAttributeComponent::m_superArmorBreakAdd() const { return creatureData->m_skillSuperArmorAttackAdd(); }

// ---- Resistances

void ActorAttributeComponent::AddBuffKangXingType(BuffKangXingType type, bool isEnded) {
  // There is one entry per type and the last call wins, so a new buff turns a falling resistance
  // back into a rising one.
  if (type != BuffKangXingType::BEF_None) m_DicBuffKangXingType[type] = isEnded;
}

void ActorAttributeComponent::UpdateResistances(VInt deltaTime) {
  if (m_DicBuffKangXingType.empty() || !GetOwner()->buffComponent) return;
  CreatureData& data = *creatureData;
  for (const auto& entry : m_DicBuffKangXingType) {
    // Gives the signed step for this tick. With a tick of 0.05, an increase rate of 0.2 adds 0.01,
    // and after the buff has ended a decrease rate of 0.1 takes away 0.005.
    const auto change = [&](VInt increase, VInt decrease) {
      return entry.second ? -(decrease * deltaTime) : increase * deltaTime;
    };
    if (entry.first == BuffKangXingType::BEF_ElectricRes) {
      data.SetVnElectricReduce(data.m_vnElectricReduce() + change(data.m_elecresincrease(), data.m_elecresdecrease()));
    } else if (entry.first == BuffKangXingType::BEF_VertigoRes) {
      data.SetVnVertigoReduce(data.m_vnVertigoReduce() + change(data.m_stunresincrease(), data.m_stunresdecrease()));
    } else if (entry.first == BuffKangXingType::BEF_Disability) {
      data.SetVnStrDisabilityReduce(data.m_vnStrDisabilityReduce() +
                                    change(data.m_controlresincrease(), data.m_controlresdecrease()));
    }
  }
}

ActorFeatureRes& ActorAttributeComponent::FeatureRes() {
  // Set up on first use, since `Initialize` replaces the object with a fresh one. `UpdateLogic`
  // asks for it every tick, so that is the first tick at the latest.
  if (!_m_featureRes.IsValid) _m_featureRes.Init(*this);
  return _m_featureRes;
}

// ---- Moving

void ActorAttributeComponent::SetIsNav(bool isNav) {
  m_isNav = isNav;
  // The event goes out even when the value is the same as before. For other actors the state is
  // stored without telling the windows.
  if (LockStepRoles::IsHeroHere(GetOwner())) EventSys::AddEventNow(EEventType::UI_Msg_ChangeNavState, box(isNav));
}

}  // namespace brelm
