#include "combat/damage/state/ActorPABodyComponent.h"

#include <algorithm>
#include <limits>
#include <string>
#include <utility>

#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/ActorStateType.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/state/PABodyStateInfo.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleEvent.h"
#include "core/time/TimeScaleSys.h"
#include "core/time/TimerSys.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/bullets.h"
#include "schema/tables/monsters.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioSys.h"
#include "view/camera/skills/CameraEntries.h"

namespace brelm {
namespace {

/// The stage of all who have no pool.
constexpr int kPlainStage = 1;

struct ArmourTuning {
  int m_superArmorBuffID = ConstantsData::GetIntValue(EnumConstants::SuperArmor_Buff);
  VInt paBodyValueRecoveryTime{ConstantsData::GetValue(EnumConstants::EC_PABodyValueRecoveryTime)};
  float m_hitFxLifeTime = ConstantsData::GetThousandthsVInt(2002005).scalar();
};

/// The moment of slow motion and blur in which a boss breaks. The constants are real seconds from the break; timers run
/// on scaled time, so the two ends are converted.
struct BreakSlowMotion {
  float Scaled(float real) const {
    return real <= end ? delay + scale * (real - delay) : delay + scale * (end - delay) + (real - end);
  }

  void Start() const {
    constexpr int kBuildUpMs = 100;
    TimerSys& timers = *TimerSys::Instance();
    const auto request = [](VInt timeScale, TSTypeState state) {
      return TimeScaleSys::Instance()->SetTimeScale(
          {.m_scaleType = TimeScaleType::BossCollapse, .m_scale = timeScale, .m_tsTypeState = state});
    };
    // Time that stands still would never reach the way back.
    if (scale > 0) {
      const int revert =
          timers.AddTimerEventByLeftTime([request](int) { request(VInt::One, TSTypeState::Revert); }, Scaled(end));
      timers.AddTimerEventByLeftTime(
          [request, revert, slow = VInt(scale)](int) {
            if (!request(slow, TSTypeState::Start)) TimerSys::Instance()->RemoveTimerEvt(revert);
          },
          delay);
    }
    timers.AddTimerEventByLeftTime(
        [](int) {
          EventSys::AddEventNow(EEventType::RadialBlur, box(RadialBlurType::reduce), make<CameraRadialBlur>());
        },
        scale > 0 ? Scaled(blurEnd) : blurEnd);
    EventSys::AddEventNow(EEventType::RadialBlur, box(RadialBlurType::enhance),
                          make<CameraRadialBlur>(0, kBuildUpMs, blurDistance, blurStrength));
  }

  float delay = ConstantsData::GetThousandthsVInt(2008081).scalar(), end = ConstantsData::GetValue(909502),
        scale = ConstantsData::GetValue(909501);
  float blurEnd = ConstantsData::GetThousandthsVInt(2008082).scalar();
  int blurDistance = ConstantsData::GetIntValue(901111), blurStrength = ConstantsData::GetIntValue(901112);
};

Ptr<ResPAbodyeffect> stageRow(int id) { return TableLoader::Instance()->GetEntry<ResPAbodyeffectList>(id); }

}  // namespace

// ---- The actor's life

void ActorPABodyComponent::Initialize() {
  isInCollapse = false;
  GetOwner()->RegisterComponentEvent<HitEvent>(bind(this, &ActorPABodyComponent::HandleAttacked), false);
  GetOwner()->RegisterComponentEvent<ActorEnterComboEvent>(bind(this, &ActorPABodyComponent::HandleEnterCombo), false);
}

void ActorPABodyComponent::UnInitialize() {
  if (std::exchange(m_isRegisterEvents, false)) EventSys::RemoveHander(this);
  GetOwner()->UnRegisterComponentEvent<HitEvent>(bind(this, &ActorPABodyComponent::HandleAttacked));
  GetOwner()->UnRegisterComponentEvent<ActorEnterComboEvent>(bind(this, &ActorPABodyComponent::HandleEnterCombo));
}

void ActorPABodyComponent::InitData(const Ptr<CreateActorParam>&) {
  InitPABodyInfo(false, false);
  if (!IsStrongNpc() || std::exchange(m_isRegisterEvents, true)) return;
  EventSys::AddHandler(EEventType::OnPlayerQuit, bind(this, &ActorPABodyComponent::HandlePlayerQuit));
  EventSys::AddHandler(EEventType::SwitchCardSuccess, bind(this, &ActorPABodyComponent::HandleSwitchCard));
}

void ActorPABodyComponent::UpdateLogic(VInt deltaTime) {
  UpdateCollapse();
  UpdateWeakness(deltaTime);
}

void ActorPABodyComponent::OnActorDestory() {
  ReleaseWeaknessOwner();
  SetWeaknessState(WeaknessState::None);
  isInCollapse = false;
  m_gauge = {};
  m_weakness = {};
}

void ActorPABodyComponent::OnChangeCamp(int) {
  // Whose enemy it is each client of a shared battle sees differently.
  if (!LockStep::IsOn() && !CacheLuaVariable::Shared().m_isPeakednessPVP &&
      !GameActorMgr::Instance()->CheckIsEnemy(GetOwner()))
    m_gauge.isActive = false;
}

void ActorPABodyComponent::HandleDeath() { RemoveWeaknessOpenFX(); }

bool ActorPABodyComponent::IsStrongNpc() const {
  const NPCActor* npc = Fighter::AsNpc(GetOwner());
  return npc && npc->CheckIsEliteOrBoss();
}

bool ActorPABodyComponent::TakesPart() const {
  return GetOwner()->GetMonsterData() && (LockStep::IsOn() || GetOwner()->attrCompCamp() != CampType::GreenCamp);
}

// ---- Stages

const ResPAbodyeffect& ActorPABodyComponent::Stage() const {
  struct Missing {
    const Ptr<ResPAbodyeffect> row = make<ResPAbodyeffect>();
  };
  const bool hasRow = m_gauge.stageIndex < m_gauge.stages.count() && m_gauge.stages[m_gauge.stageIndex];
  return hasRow ? *m_gauge.stages[m_gauge.stageIndex] : *processState<Missing>().row;
}

Ptr<ResPAbodypool> ActorPABodyComponent::GetPaBodyPoolData(int poolID, int level) {
  Ptr<ResPAbodypool> best;
  const auto endOf = [](const ResPAbodypool& row) {
    return row.ID->EndLv < 0 ? std::numeric_limits<int>::max() : row.ID->EndLv;
  };
  for (const auto& row : TableLoader::Instance()->GetTable<ResPAbodypoolList>()) {
    if (row->ID->ID == poolID && endOf(*row) >= level && (!best || endOf(*row) <= endOf(*best))) best = row;
  }
  return best;
}

void ActorPABodyComponent::InitPABodyInfo(bool reset, bool inherit) {
  if (reset && m_gauge.restoreTimes == 0) return;
  if (reset) --m_gauge.restoreTimes;
  const MonsterData* data = GetOwner()->GetMonsterData().get();
  if (!data || data->m_maxPABodyValue() == VInt::zero || data->m_type == MonsterTypeEnum::Ballista ||
      data->m_isCardCombo)
    m_gauge.isActive = false;
  if (!m_gauge.isActive) return;

  if (const Ptr<ResPAbodypool> pool =
          data->m_PABodyPoolID != 0 ? GetPaBodyPoolData(data->m_PABodyPoolID, data->m_level) : nullptr) {
    m_gauge.changeType = WeaknessChangeType{pool->Changetype};
    SetPABodyEffectByPool(*pool, reset);
  } else {
    if (!reset) m_gauge.restoreTimes = data->m_PABodyRestoreCount().scalari();
    m_gauge.stages = {stageRow(kPlainStage)};
  }
  m_gauge.stageIndex = 0;
  SetCurPaBodyInfo(inherit);
}

void ActorPABodyComponent::SetPABodyEffectByPool(const ResPAbodypool& pool, bool reset) {
  if (!reset) m_gauge.restoreTimes = pool.PABodyRestoreRounds != 0 ? pool.PABodyRestoreRounds : -1;
  // No monster has more than a few; a table that has lost its mind must not take all memory.
  constexpr int kMostStages = 1000;
  if (pool.Amount > kMostStages)
    Log::error(concat("A pool of super armour has ", pool.Amount, " stages; ", kMostStages, " count"));
  m_gauge.stages.resize(std::clamp(pool.Amount, 0, kMostStages));
  List<int> fixed;
  for (const Ptr<RigidPAbody>& stage : pool.rigidPAbody) {
    if (stage->num < 1 || stage->num > m_gauge.stages.count()) continue;
    m_gauge.stages[stage->num - 1] = stageRow(stage->ID);
    fixed.add(stage->num - 1);
  }

  VInt total;
  for (const Ptr<RandomPAbody>& stage : pool.randomPAbody) total += VInt(stage->Weight);
  for (int index = 0; index < m_gauge.stages.count(); ++index) {
    if (fixed.contains(index)) continue;
    const VInt draw = RandomMgr::Instance()->GetRandom(VInt::zero, VInt::One, true);
    VInt sum;
    const auto drawn = std::ranges::find_if(pool.randomPAbody, [&](const Ptr<RandomPAbody>& stage) {
      return (sum += VInt(stage->Weight)) / total >= draw;
    });
    if (drawn != pool.randomPAbody.end()) m_gauge.stages[index] = stageRow((*drawn)->ID);
  }
}

void ActorPABodyComponent::SetCurPaBodyInfo(bool inherit) {
  isInCollapse = false;
  m_weakness.type = WeaknessPointType{Stage().WeaknessKind};
  const bool byProgress = m_weakness.type == WeaknessPointType::OpenByProgress;
  SetWeaknessState(CrashType{Stage().CrashType} == CrashType::Weakness && byProgress ? WeaknessState::Wait
                                                                                     : WeaknessState::None);
  if (m_weakness.type == WeaknessPointType::OpenBySkillPRI && !inherit) m_weakness.lastOpenTime = VInt::zero;
}

void ActorPABodyComponent::MoveToNextPABody(bool inherit) {
  if (m_gauge.stageIndex + 1 >= m_gauge.stages.count()) {
    InitPABodyInfo(true, inherit);
  } else {
    ++m_gauge.stageIndex;
  }
  SetCurPaBodyInfo(inherit);
}

// ---- Blows

bool ActorPABodyComponent::CheckDamageLabel(const List<int>& stageLabels, const List<int>& damageLabels) {
  const auto maskOf = [](const List<int>& labels) {
    uint32_t mask = 0;
    for (const int label : labels) mask |= 1u << (label & 31);
    return mask;
  };
  return stageLabels.empty() || (maskOf(stageLabels) & maskOf(damageLabels)) != 0;
}

void ActorPABodyComponent::HandleAttacked(const HitEvent& hit) {
  if (hit.isHitOrHited || m_gauge.stages.empty() || !hit.dmgInfo) return;
  const bool matches = CheckDamageLabel(Stage().Label, hit.dmgInfo->m_breakPABodyLabel);
  const CrashType crash{Stage().CrashType};
  UpdateHurtPABodyValue(hit.dmgInfo->m_PABodyDamage,
                        matches || crash == CrashType::None || crash == CrashType::Weakness, matches, hit.sceneActor);
}

void ActorPABodyComponent::UpdateHurtPABodyValue(VInt changedValue, bool canStartCollapse, bool checkDamageLabel,
                                                 SceneActor* source) {
  SceneActor* owner = GetOwner();
  if (!m_gauge.isActive || !TakesPart() || Fighter::Health(owner) < 1 || owner->StateType == ActorStateType::Dead)
    return;
  if (isInCollapse) {
    if (checkDamageLabel && !std::exchange(m_gauge.collapseAttacked, true))
      FireCrashEffects(CrashEffectTrigger::DamageAgain, source);
    return;
  }

  const Ptr<MonsterData> data = owner->GetMonsterData();
  const VInt most = data->m_maxPABodyValue();
  const bool breaksPoint = checkDamageLabel && BreaksWeakness(source);
  if (breaksPoint) changedValue += most * FromThousandths(Stage().WeakBreakPADamage);
  const VInt value =
      most < VInt::zero ? most : VInt::Clamp(data->m_currentPABodyValue() - changedValue, VInt::zero, most);
  data->SetCurrentPABodyValue(value);
  const uint32_t life = lifeNumber();
  if (!(breaksPoint ? BreakWeakness(source) : CheckOpenByProgress(source))) return;
  EventSys::AddEvent(EEventType::UI_Msg_UpdateBossPAValue, owner);
  m_gauge.lastHurtTime = GameActorMgr::m_fActorTime();

  if (canStartCollapse && value <= VInt::zero && most > VInt::zero) {
    if (m_weakness.state == WeaknessState::Open) RemoveWeaknessOpenFX();
    StartCollapse(source);
  }
  if (lifeNumber() != life) return;
  // The end of a collapse moves on by itself; doing so now would end it with an empty gauge and without armour.
  if (breaksPoint && !isInCollapse && m_gauge.changeType == WeaknessChangeType::ChangeWhenWeaknessPointEnd)
    MoveToNextPABody(true);
}

// ---- The collapse

void ActorPABodyComponent::StartCollapse(SceneActor* source) {
  SceneActor* owner = GetOwner();
  const uint32_t life = lifeNumber();
  m_gauge.collapseAttacked = false;
  m_gauge.collapseStartTime = GameActorMgr::m_fActorTime();
  isInCollapse = true;
  if (HasGauge()) {
    if (m_weakness.state != WeaknessState::Broken && !SetWeaknessState(WeaknessState::End)) return;
    owner->HanleRemoveBuff(processState<ArmourTuning>().m_superArmorBuffID);
    if (lifeNumber() != life) return;
  }
  owner->ClearAttack();
  m_weakness.skillDelay.reset();
  PlaySound(Stage().PAbodyBreakSound.str());
  if (!FireCrashEffects(CrashEffectTrigger::start, source)) return;
  AddFx(Stage().Crashfx.str(), Stage().CrashfxBone.str());

  if (Stage().IfBreakBullettime == 0) return;
  EventSys::AddEventNow(EEventType::BossCollapseStart, owner);
  if (!LockStep::IsOn() && owner->attrCompCamp() != CampType::GreenCamp &&
      !CacheLuaVariable::Shared().m_currentMapIsOnline)
    processState<BreakSlowMotion>().Start();
}

bool ActorPABodyComponent::HasGauge() const {
  return GetOwner()->GetMonsterData() && GetOwner()->GetMonsterData()->m_maxPABodyValue() > VInt::zero;
}

void ActorPABodyComponent::UpdateCollapse() {
  if (!HasGauge() || !TakesPart()) return;
  MonsterData& data = *GetOwner()->GetMonsterData();
  const VInt now = GameActorMgr::m_fActorTime(), most = data.m_maxPABodyValue();
  if (!isInCollapse) {
    const ActorAttributeComponent& attributes = *GetOwner()->attributeComponent;
    if (data.m_currentPABodyValue() > most && !attributes.IsInCombineSkill && !attributes.IsInPeerless &&
        now - m_gauge.lastHurtTime >= processState<ArmourTuning>().paBodyValueRecoveryTime)
      data.SetCurrentPABodyValue(most);
    return;
  }

  const VInt refilling = now - m_gauge.collapseStartTime - data.m_PABodyBreakTime();
  if (m_gauge.restoreTimes == 0 || refilling <= VInt::zero) return;
  if (refilling >= data.m_PABodyRestoreTime()) {
    data.SetCurrentPABodyValue(most);
    EndCollapse();
  } else if (Fighter::Health(GetOwner()) < 1) {
    EndCollapse();
  } else {
    data.SetCurrentPABodyValue(most * refilling / data.m_PABodyRestoreTime());
  }
  EventSys::AddEvent(EEventType::UI_Msg_UpdateBossPAValue, GetOwner());
}

void ActorPABodyComponent::EndCollapse() {
  if (!isInCollapse) return;
  SceneActor* owner = GetOwner();
  const uint32_t life = lifeNumber();
  for (const Ptr<CrashEffect>& effect : Stage().CrashEffect) {
    const bool hasFired = CrashEffectTrigger{effect->Trigger} == CrashEffectTrigger::start || m_gauge.collapseAttacked;
    if (hasFired && effect->DuringBuff > 0) owner->HanleRemoveBuff(effect->DuringBuff);
  }
  for (const int buff : Stage().CrashEndbuff) Fighter::AddBuff(owner, buff);
  if (lifeNumber() != life) return;
  MoveToNextPABody(false);
  EventSys::AddEventNow(EEventType::BossCollapseEnd, owner);
  if (lifeNumber() == life && HasGauge()) Fighter::AddBuff(owner, processState<ArmourTuning>().m_superArmorBuffID);
}

bool ActorPABodyComponent::FireCrashEffects(CrashEffectTrigger trigger, SceneActor* source) {
  const uint32_t life = lifeNumber();
  for (const Ptr<CrashEffect>& effect : Stage().CrashEffect) {
    if (CrashEffectTrigger{effect->Trigger} != trigger) continue;
    if (lifeNumber() != life) return false;
    Fighter::AddBuff(GetOwner(), effect->Buff, source);
    Fighter::AddBuff(GetOwner(), effect->DuringBuff, source);
    Fighter::AddBuff(source, effect->attackerBuff);
  }
  return lifeNumber() == life;
}

void ActorPABodyComponent::AddFx(const std::string& name, const std::string& bone) {
  if (name.empty() || LockStepNetMsgLogic::IsInStartingPhase()) return;
  AddFxEvent fx;
  fx.fxName = name;
  fx.parentName = bone;
  fx.lifeTime = processState<ArmourTuning>().m_hitFxLifeTime;
  fx.isControl = true;
  GetOwner()->HandleAddFx(fx);
}

void ActorPABodyComponent::PlaySound(const std::string& name) {
  if (!name.empty() && !LockStepNetMsgLogic::IsInStartingPhase())
    AudioSys::Instance()->PlayActorEffect(GetOwner(), name);
}

// ---- For the interface

Ptr<PABodyStateInfo> ActorPABodyComponent::GetCurStateInfo() {
  if (!GetOwner()->GetMonsterData()) return nullptr;
  PABodyStateInfo& info = *m_curStateInfo;
  info.m_curIndex = m_gauge.stageIndex;
  info.m_valuePercent = GetOwner()->PABodyValueRatio();
  info.m_state = info.m_valuePercent == VInt::zero ? PABodyChangeState::ReadyToCollapse : PABodyChangeState::Normal;
  if (isInCollapse) info.m_state = PABodyChangeState::Collapse;
  info.m_weaknessState = m_weakness.state;
  info.m_weaknessTime = m_weakness.leftTime;
  info.m_selectActor = m_weakness.owner;
  return m_curStateInfo;
}

List<int> ActorPABodyComponent::GetStarIDs() const {
  List<int> ids;
  for (const Ptr<ResPAbodyeffect>& stage : m_gauge.stages) ids.add(stage ? stage->ID : 0);
  return ids;
}

bool ActorPABodyComponent::NeedShowStar() const {
  return m_gauge.stages.count() > 1 || (!m_gauge.stages.empty() && Stage().ID != kPlainStage);
}

}  // namespace brelm
