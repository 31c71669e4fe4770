#include "combat/damage/reactions/DamageState.h"

#include <array>
#include <cmath>
#include <optional>
#include <string>
#include <utility>

#include "actors/ActorType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/EActorControllState.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/MoveState.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/ActorState.h"
#include "actors/states/machines/BaseState.h"
#include "actors/states/machines/IStateEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/HitEffectFactory.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/events/EventSys.h"
#include "core/systems/SystemManager.h"
#include "core/time/LockStep.h"
#include "engine/animation/Playback.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/MapKind.h"
#include "schema/tables/damage.h"
#include "schema/tables/models.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "view/audio/VibrateSys.h"

namespace brelm {
namespace {

constexpr int kAnimationKinds = static_cast<int>(DamageAnimType::max) + 1, kSides = static_cast<int>(BeHitPos::max) + 1;

struct DamageAnimationNames {
  DamageAnimationNames() {
    const char* const kinds[kAnimationKinds] = {
        "None",    "hit",          "Knockdown",         "floating_up",         "floating_loop",   "hitground",
        "standup", "normal_float", "floating_up_zhong", "floating_loop_zhong", "hitground_zhong", "largeHit",
        "max"};
    const char* const sides[kSides] = {"None", "F", "R", "B", "L", "max"};
    for (int i = 0; i < kAnimationKinds * kSides; ++i) names[i] = concat(kinds[i / kSides], "_", sides[i % kSides]);
  }
  std::array<std::string, kAnimationKinds * kSides> names;
};

bool carriesFlag(const SceneActor* actor) { return Fighter::IsOfType(actor, {MonsterTypeEnum::FlagSolider}); }

}  // namespace

// ---- Asking

DamageState* DamageState::Of(const SceneActor* actor) {
  return actor && actor->StateType == ActorStateType::Damage ? dynamic_cast<DamageState*>(actor->ActiveState())
                                                             : nullptr;
}

BaseHitEffect* DamageState::EffectOf(const SceneActor* actor) {
  const DamageState* state = Of(actor);
  return state ? state->m_effect.get() : nullptr;
}

HitFloating* DamageState::FloatingOf(const SceneActor* actor) { return dynamic_cast<HitFloating*>(EffectOf(actor)); }
bool DamageState::IsCaught(const SceneActor* actor) { return Of(actor) && Of(actor)->IsCaught(); }
bool DamageState::IsFloating() const { return dynamic_cast<HitFloating*>(m_effect.get()); }
bool DamageState::IsCaught() const { return m_effect && m_effect->IsCatchHard(); }
bool DamageState::IsBeatenDown() const { return m_effect && m_effect->m_hitType == HitType::HT_BeatDown; }
DamageAnimType DamageState::m_damageAnimType() const {
  return m_effect ? m_effect->m_damageAniType : DamageAnimType::None;
}
SceneActor* DamageState::m_sceneActor() const { return m_Owner(); }

// ---- The stagger and its side

Ptr<CHard> DamageState::GetDamageHard(const CDamageInfo& damage) const {
  const SceneActor* owner = m_Owner();
  const bool isOffBalance = m_isCastingWeakSkill || IsFloating() ||
                            (m_effect && m_effect->m_hitType == HitType::HT_LargeBeatBack) ||
                            Fighter::IsUnder(owner, EActorControllState::C_Dizziness);
  const auto either = [isOffBalance](const Ptr<CHard>& standing, const Ptr<CHard>& floating) {
    const Ptr<CHard>& hard = isOffBalance ? floating : standing;
    hard->OverrideHardType(std::nullopt);
    return hard;
  };

  if (owner->GetSceneActorType() == ActorType::Player || CacheLuaVariable::GetMapTypeState(MapKind::ARENA))
    return either(damage.m_PVPHard, damage.m_floatingPVP);
  const CreatuerShape shape{Fighter::ShapeOf(owner)};
  if (shape == CreatuerShape::Small) return either(damage.m_smallHard, damage.m_floatingHard);
  if (shape == CreatuerShape::PlayerModel) return either(damage.m_smallHard, damage.m_smallHard);
  if (shape != CreatuerShape::Middle && shape != CreatuerShape::Large) return make<CHard>();
  if (Fighter::Health(owner) < 1 || (owner->PABodyComponent && owner->PABodyComponent->isInCollapse))
    return either(damage.m_collapseHard, damage.m_collapseBossFloatingHard);
  return shape == CreatuerShape::Middle ? either(damage.m_middleHard, damage.m_floatingHard)
                                        : either(damage.m_largeHard, damage.m_collapseBossFloatingHard);
}

BeHitPos DamageState::CaculateBeHitDir(const HurtInfo* hurt, SkillDir skillDir, HitType hitType,
                                       bool ignoreSide) const {
  using enum BeHitPos;
  if (!hurt) return None;
  const SceneActor* owner = m_Owner();
  if (skillDir == SkillDir::RANDOM) {
    const auto seed = static_cast<int32_t>(static_cast<uint32_t>(GameActorMgr::Instance()->m_gameFrame) -
                                           static_cast<uint32_t>(Fighter::SharedID(*owner)));
    constexpr BeHitPos kAnySide[] = {F, R, B, L}, kFrontOrBack[] = {F, F, B, B};
    return (ignoreSide ? kFrontOrBack : kAnySide)[std::abs(seed % 4)];
  }

  const VInt3 toAttacker = -hurt->m_dirFromAttToDefenser, forward = owner->GetLogicForward();
  const VInt forwardDot = VInt3::Dot2D(toAttacker, forward);
  if (ignoreSide) return forwardDot >= VInt::zero ? F : B;
  const int bearing = CaculateBearing(forwardDot, VInt3::Dot2D(toAttacker, {forward.z, VInt::zero, -forward.x}),
                                      owner->GetFrameRandom());
  if (hitType == HitType::HT_BeatFloating || hitType == HitType::HT_CircleBeatFloating) skillDir = SkillDir::GOFRONT;
  const Ptr<ResBeHitDir> row = TableHelper::GetResBeHitDir(bearing, static_cast<int>(skillDir));
  return row && row->bHitPos >= 0 && row->bHitPos < kSides ? BeHitPos{row->bHitPos} : F;
}

int DamageState::CaculateBearing(VInt forwardDot, VInt rightDot, int frameRandom) {
  // For each 30 degrees from the front: to the right with an even and an odd number, and the same to the left.
  constexpr int kBearings[6][4] = {{1, 1, 8, 8}, {1, 2, 7, 8}, {2, 2, 7, 7}, {3, 3, 6, 6}, {3, 4, 5, 6}, {4, 4, 5, 5}};
  int slice = 0;
  while (slice < 5 && forwardDot <= VInt::CosByDegreeFast(30 * (slice + 1))) ++slice;
  return kBearings[slice][(rightDot < VInt::zero ? 2 : 0) + (frameRandom & 1)];
}

const std::string& DamageState::GetDamageAniString(DamageAnimType type, BeHitPos side) {
  return processState<DamageAnimationNames>().names.at(static_cast<size_t>(type) * kSides + static_cast<size_t>(side));
}

void DamageState::PlayDamageAnim(DamageAnimType type, BeHitPos side, float startProcess, float speed,
                                 float fade) const {
  if (ActorAnimationComponent* animation = OwnerAnimation())
    animation->PlayAnimator(GetDamageAniString(type, side), speed, {.process = startProcess, .fade = fade});
  PlayFloatingAudio(type);
}

void DamageState::PlayFloatingAudio(DamageAnimType type) const {
  if (CheckPlayFloatingAudio(type)) m_Owner()->PlayFloatingAudio();
}

bool DamageState::CheckPlayFloatingAudio(DamageAnimType type) {
  return type == DamageAnimType::hitground || type == DamageAnimType::hitground_zhong;
}

void DamageState::DamgeParticialHit(BeHitPos side) const {
  m_Owner()->OnActorParticialHit(1, 1, static_cast<int>(side));
}

void DamageState::HandleAudio(const HurtInfo& hurt, bool shout) const {
  m_Owner()->playHitAndVoice(shout, hurt.m_damageInfo()->m_resDamage);
}

// ---- A blow enters

void DamageState::Init() {
  ActorState::Init();
  m_effect = nullptr;
  m_hurt = nullptr;
  m_hardProcess = EHardProcess::H_None;
  m_isCastingWeakSkill = m_preCollapse = false;
}

void DamageState::EnterState(BaseState* preState, const IStateEvent& event) {
  const auto& damage = dynamic_cast<const DamageEvent&>(event);
  SceneActor* owner = m_Owner();
  m_previousType = preState ? preState->GetStateType() : 0;
  if (preState != this) {
    m_enterStateTime = GameActorMgr::m_fActorBattleTime();
    m_slainTime = VInt::zero;
    m_hardProcess = EHardProcess::H_None;
    m_isStateEnd = false;
    if (const auto* move = dynamic_cast<MoveState*>(preState)) {
      m_preCollapse = move->MoveType() == EMoveType::Collapse;
    } else {
      owner->attributeComponent->m_actorStateSnapshot.AddControll(EActorControllState::C_Hard, 0);
    }
  }
  if (owner->m_isPlayer() && owner->m_ActorController) owner->m_ActorController->m_disableInput = false;
  if (Fighter::IsHero(owner)) {
    if (const Ptr<VibrateSys>& vibration = VibrateSys::InstanceIfExists()) vibration->StopVibration();
  }

  m_hurt = damage.m_hurtInfo;
  if (!m_hurt || !m_hurt->m_damageInfo()) return;
  const Ptr<CHard> hard = damage.m_directHard ? damage.m_directHard : GetDamageHard(*m_hurt->m_damageInfo());
  OverrideForVictim(*hard);
  if (owner->isNotNeedHard() || OfferEffect(hard)) {
    OnEffectEntered();
  } else {
    m_hardProcess = EHardProcess::H_None;
  }
}

void DamageState::OverrideForVictim(CHard& hard) const {
  const SceneActor* owner = m_Owner();
  if (const MonsterData* monster = owner->GetMonsterData().get()) {
    if (hard.m_hardType() == HitType::HT_None && Fighter::Health(owner) <= 0)
      hard.OverrideHardType(Fighter::IsRiding(owner) ? HitType::HT_BeatFloating : HitType::HT_BeatDown);
    if (IsLaunch(hard.m_hardType()) && monster->m_ignoreFloatingHard)
      hard.OverrideHardType(HitType::HT_ShowAttackedAnim);
  }
  // Catching a caught actor lets it go.
  if (!IsCatchHard(hard.m_hardType()) || !IsCaught()) return;
  if (const auto config =
          TableLoader::Instance()->GetEntry<ResProgramAniConfigList>(m_effect->m_hurtInfo->m_damageInfo()->m_damageID))
    hard.OverrideHardType(HitType{config->releaseHardType});
}

bool DamageState::OfferEffect(const Ptr<CHard>& hard) {
  const Ptr<BaseHitEffect> effect = HitEffectFactory::Instance()->Fetch(hard->m_hardType());
  if (!effect) return true;
  const BeHitPos side = CaculateBeHitDir(m_hurt.get(), m_hurt->m_damageInfo()->m_skillDir, hard->m_hardType(),
                                         m_Owner()->attributeComponent->m_ignoreSideHit());
  effect->InitEffectByHard(*this, side, hard, m_hurt);

  const bool isValid = effect->IsValid();
  if (!isValid || (m_effect && !m_effect->ReciveNewEffect(*effect))) {
    HitEffectFactory::Instance()->Store(effect);
    return isValid;
  }
  DropEffect();
  m_effect = effect;
  effect->PlayEffect();
  if (IsCaught() && !std::exchange(m_lateUpdateRun, true))
    SystemManager::Instance()->RegisterLateUpdate(bind(this, &DamageState::LateUpdate));
  return true;
}

void DamageState::OnEffectEntered() {
  SceneActor* owner = m_Owner();
  if (IsFloating() && m_hurt->m_damageInfo()->m_canRideOff && Fighter::IsRiding(owner))
    owner->mountComponent->Dismount();
  if (!m_effect || m_effect->m_hitType != HitType::SP_PeerlessPreControll) HandleAudio(*m_hurt, true);
  if (!m_effect) return;

  if (m_hardProcess != EHardProcess::H_Playing) m_hardProcess = EHardProcess::H_PrePlay;
  if (Fighter::AsNpc(owner) && OwnerAnimation())
    OwnerAnimation()->m_AnimationContext()->SetAnimatorCullMode(CullingMode::AlwaysAnimate);
  const bool isFelled = m_damageAnimType() == DamageAnimType::Knockdown || IsAirborne(m_damageAnimType());
  if (isFelled && carriesFlag(owner) && !Fighter::IsHero(owner)) owner->HandleHideWeaponEvent(true, kWeaponDropped);
}

// ---- Running and ending

void DamageState::Update(float deltaTime) {
  if (m_effect) m_effect->HandleViewMove(deltaTime);
}

void DamageState::LateUpdate() {
  if (m_effect) m_effect->LateUpdate();
}

void DamageState::UpdateLogic(VInt deltaTime) {
  SceneActor* owner = m_Owner();
  m_slainTime = Fighter::Health(owner) < 1 ? m_slainTime + deltaTime : VInt::zero;
  if (Fighter::IsUnder(owner, EActorControllState::C_Dizziness)) {
    owner->attributeComponent->m_actorStateSnapshot.CleanControll(EActorControllState::C_Dizziness, 0);
    ActorBuffComponent* buffs = owner->buffComponent.get();
    const Ptr<BaseBuff> stun = buffs ? buffs->GetValidBuff(BuffEffectType::BUF_Dizziness) : nullptr;
    if (stun && stun->OwnBuff().m_isTriggerBuff()) {
      // Its condition may bring it again.
      stun->RequestEndExecute(false);
    } else if (stun) {
      buffs->RemoveBuff(Ptr<Buff>(&stun->OwnBuff()));
    }
  }

  if (!m_effect || !m_effect->IsDuringEffect()) {
    m_hardProcess = EHardProcess::H_None;
    return;
  }
  // It may have itself replaced.
  Ptr<BaseHitEffect>(m_effect)->Update(deltaTime);
  if (m_hardProcess == EHardProcess::H_PrePlay) m_hardProcess = EHardProcess::H_Playing;
  if (m_effect && m_effect->m_curProcess() == HitEffectProcess::Leaving) m_hardProcess = EHardProcess::H_ReCovering;
}

bool DamageState::IsStateEnded(VInt) {
  m_isStateEnd = m_hardProcess == EHardProcess::H_None;
  if (!m_isStateEnd) return false;
  SceneActor* owner = m_Owner();
  const int64_t health = owner->GetCreatureData() ? Fighter::Health(owner) : 1;
  if (LockStep::IsLogging())
    LockStep::Log(owner->m_uniqueID, " DmgStateEnd proc:H_None type:", m_effect ? m_effect->ClassName() : "null",
                  " hp:", health);
  if (health < 1 || !m_preCollapse) return health > 0;
  owner->TryChangeState(CollapseEvent::Default());
  return false;
}

void DamageState::LeaveState(BaseState* nextState) {
  SceneActor* owner = m_Owner();
  if (std::exchange(m_lateUpdateRun, false))
    SystemManager::Instance()->UnRegisterLateUpdate(bind(this, &DamageState::LateUpdate));
  DropEffect();
  owner->attributeComponent->m_actorStateSnapshot.CleanControll(EActorControllState::C_Hard, 0);
  const bool staysInTheAir = nextState && nextState->GetStateType() == ActorStateType::RollUp;
  if (owner->m_ActorController && !staysInTheAir) owner->m_ActorController->ResetHeight();

  const ActorWeaponControllerComponent* weapons = owner->weaponControllerComponent.get();
  if (carriesFlag(owner) && weapons && !weapons->IsShowWeapon() && Fighter::Health(owner) > 0)
    owner->HandleHideWeaponEvent(false, kWeaponDropped);
  if (Fighter::AsNpc(owner) && OwnerAnimation()) {
    OwnerAnimation()->ResetAnimationMode();
    OwnerAnimation()->m_AnimationContext()->SetAnimatorCullMode(CullingMode::CullUpdateTransforms);
  }
  if (Fighter::AsCard(owner))
    EventSys::AddEvent(EEventType::OnPlayerCardEndDamage, owner,
                       box((GameActorMgr::m_fActorBattleTime() - m_enterStateTime).L() / VIntConst::PrecisionDiv1000));
}

void DamageState::DropEffect() {
  if (const Ptr<BaseHitEffect> effect = std::exchange(m_effect, nullptr)) HitEffectFactory::Instance()->Store(effect);
}

}  // namespace brelm
