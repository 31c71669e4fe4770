#include <string>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/damage/state/PABodyStateInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "core/events/EventSys.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "math/random/RandomMgr.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/bullets.h"
#include "schema/tables/damage.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {

// The weakness point of a stage of super armour.

SceneActor* ActorPABodyComponent::SelectActor() const { return m_weakness.owner; }

bool ActorPABodyComponent::SetWeaknessState(WeaknessState state) {
  const uint32_t life = lifeNumber();
  m_weakness.state = state;
  if (IsStrongNpc()) EventSys::AddEventNow(EEventType::UpdatePABodyWeaknessState, GetOwner(), GetCurStateInfo());
  return lifeNumber() == life;
}

bool ActorPABodyComponent::CheckCanBlock(const HurtInfo& hurt) const {
  return m_weakness.state != WeaknessState::Open ||
         !CheckDamageLabel(Stage().Label, hurt.m_damageInfo()->m_breakPABodyLabel);
}

void ActorPABodyComponent::AnnounceWeakness(WeaknessChange change) {
  EventSys::AddEvent(EEventType::MonsterChangeWeaknessState,
                     box(concat(static_cast<int>(change), ";", GetOwner()->GetMonsterData()->m_ID, ";", Stage().ID)));
}

// ---- Opening

bool ActorPABodyComponent::CheckOpenByProgress(SceneActor* source) {
  const bool opens = m_weakness.type == WeaknessPointType::OpenByProgress && m_weakness.state == WeaknessState::Wait &&
                     GetOwner()->PABodyValueRatio() <= FromThousandths(Stage().WeaknessLength);
  return !opens || OpenWeaknessPoint(source);
}

void ActorPABodyComponent::HandleEnterCombo(const ActorEnterComboEvent& event) {
  if (!m_gauge.isActive || m_weakness.type != WeaknessPointType::OpenBySkillPRI || isInCollapse ||
      m_weakness.state == WeaknessState::Open)
    return;
  const VInt moment =
      event.m_combo && event.m_combo->m_skill ? event.m_combo->m_skill->m_weaknessOpenMoment : VInt::zero;
  if (moment <= VInt::zero || GameActorMgr::m_fActorTime() - m_weakness.lastOpenTime < m_weakness.cooldown) return;
  m_weakness.skillDelay = VInt::Min(moment, m_weakness.skillDelay.value_or(moment));
}

void ActorPABodyComponent::UpdateWeakness(VInt deltaTime) {
  if (m_weakness.state == WeaknessState::Open) {
    m_weakness.leftTime -= deltaTime;
    if (m_weakness.leftTime <= VInt::zero || (m_weakness.owner && Fighter::Health(m_weakness.owner) <= 0))
      StopOpenWeakness();
  }
  if (m_weakness.skillDelay && (*m_weakness.skillDelay -= deltaTime) <= VInt::zero) OpenWeaknessPoint(GetOwner());
}

bool ActorPABodyComponent::OpenWeaknessPoint(SceneActor* opener) {
  if (!FireCrashEffects(CrashEffectTrigger::WeaknessOpen, opener)) return false;
  m_weakness.leftTime = FromThousandths(Stage().WeakDuration);
  m_weakness.lastOpenTime = GameActorMgr::m_fActorTime();
  m_weakness.cooldown = FromThousandths(Stage().WeaknessCD);
  m_weakness.skillDelay.reset();

  const bool needsOwner = Stage().WeaknessBreakBuff >= 1;
  if (needsOwner) {
    m_weakness.owner = SelectWeaknessOwner();
    Fighter::AddBuff(m_weakness.owner, Stage().WeaknessBreakBuff, GetOwner());
  }
  AddWeaknessOpenFX();
  if (!SetWeaknessState(WeaknessState::Open)) return false;
  PlaySound(Stage().WeaknessOpenSound.str());
  EventSys::AddEvent(EEventType::MonsterEnterWeaknessState, box(GetOwner()->GetMonsterData()->m_ID),
                     m_weakness.owner.get());
  AnnounceWeakness(WeaknessChange::Opened);
  if (!needsOwner || m_weakness.owner) EventSys::AddEvent(EEventType::PlotBubble, box(Stage().plotBubbleID));
  return true;
}

SceneActor* ActorPABodyComponent::SelectWeaknessOwner() {
  if (Stage().RelateMonsterID >= 1)
    return ElementOrZero(GameActorMgr::Instance()->GetActorsByMonsterID(Stage().RelateMonsterID), 0);
  const int64_t range = FromThousandths(Stage().ChooseRange).L();
  List<CardActor*> cards;
  for (CardActor* card : BattleTeamMgr::Instance()->GetAllPlayerFightCards()) {
    if (Fighter::Health(card) > 0 && card->IsInSight() &&
        ActorBehaviorTools::GetDistanceSqrL(GetOwner(), card) <= range * range)
      cards.add(card);
  }
  return cards.empty() ? nullptr : cards[RandomMgr::Instance()->GetRandom(0, cards.count(), true)];
}

// ---- Its effects

std::string ActorPABodyComponent::WeaknessFxKey(int index) {
  return concat(GetOwner()->m_SerialID, Stage().WeaknessOpen[index]->Fx.str(), index);
}

bool ActorPABodyComponent::CheckNeedSetGray() const {
  if (!m_weakness.owner) return false;
  const CardActor* card = Fighter::AsCard(m_weakness.owner);
  return !card || card->Rid() != CAccMgr::Instance()->RID ||
         !BattleTeamMgr::Instance()->CheckIsMainCard(card->m_SerialID);
}

void ActorPABodyComponent::AddWeaknessOpenFX() {
  const SharedLogic::ForTheView onlySeen;
  if (CacheLuaVariable::Shared().m_isPeakednessPVP && GetOwner()->m_isMyCard) return;
  for (int i = 0; i < Stage().WeaknessOpen.count(); ++i) {
    const WeaknessOpen& row = *Stage().WeaknessOpen[i];
    AddFxEvent fx;
    fx.fxName = row.Fx.str();
    fx.parentName = row.FxBone.str();
    fx.lifeTime = m_weakness.leftTime.scalar();
    fx.isControl = fx.isFollow = true;
    fx.speed = FromThousandths(row.Fxspeed).scalar();
    fx.fxType = FxType::WeaknessFX;
    fx.setGray = CheckNeedSetGray();
    fx.keyWord = WeaknessFxKey(i);
    GetOwner()->HandleAddFx(fx);
  }
}

void ActorPABodyComponent::ShowWeakness() {
  if (m_weakness.state == WeaknessState::Open) AddWeaknessOpenFX();
}

void ActorPABodyComponent::RemoveWeaknessOpenFX() {
  for (int i = 0; i < Stage().WeaknessOpen.count(); ++i) GetOwner()->HandleRemoveFx(WeaknessFxKey(i));
  ReleaseWeaknessOwner();
}

void ActorPABodyComponent::ReleaseWeaknessOwner() {
  SceneActor* owner = std::exchange(m_weakness.owner, nullptr);
  if (!owner) return;
  owner->HanleRemoveBuff(Stage().WeaknessBreakBuff);
  EventSys::AddEvent(EEventType::MonsterLeaveWeaknessState, owner);
}

// ---- Breaking and ending

bool ActorPABodyComponent::BreaksWeakness(SceneActor* source) const {
  if (m_weakness.state != WeaknessState::Open) return false;
  const bool mayBreak = Stage().RelateMonsterID >= 1
                            ? Fighter::AsNpc(source) != nullptr
                            : Fighter::AsCard(source) && BattleTeamMgr::Instance()->CheckIsMainCard(source->m_SerialID);
  return mayBreak && (Stage().WeaknessBreakBuff < 1 ||
                      (source->buffComponent && source->buffComponent->Constains(Stage().WeaknessBreakBuff)));
}

bool ActorPABodyComponent::BreakWeakness(SceneActor* source) {
  if (!SetWeaknessState(WeaknessState::Broken)) return false;
  if (Fighter::IsHero(source))
    EventSys::AddEvent(EEventType::PlayerBreakWeaknessPoint, box(Stage().WeaknessBreakBuff > 0));
  AnnounceWeakness(WeaknessChange::Broken);
  AddFx(Stage().WeakCrashfx.str(), Stage().WeakCrashfxBone.str());
  if (!FireCrashEffects(CrashEffectTrigger::WeaknessBroken, source)) return false;
  RemoveWeaknessOpenFX();
  PlaySound(Stage().WeaknessBreakSound.str());
  return true;
}

void ActorPABodyComponent::StopOpenWeakness() {
  if (!SetWeaknessState(WeaknessState::End) || !FireCrashEffects(CrashEffectTrigger::WeaknessEnd, nullptr)) return;
  RemoveWeaknessOpenFX();
  m_weakness.leftTime = VInt::zero;
  AnnounceWeakness(WeaknessChange::Ended);
  if (m_gauge.changeType == WeaknessChangeType::ChangeWhenWeaknessPointEnd) MoveToNextPABody(true);
}

void ActorPABodyComponent::PauseWeaknessPoint(bool pause) {
  if (pause ? m_weakness.state != WeaknessState::Open : !m_weakness.isPaused) return;
  m_weakness.isPaused = pause;
  SetWeaknessState(pause ? WeaknessState::End : WeaknessState::Open);
}

void ActorPABodyComponent::HandlePlayerQuit(const Ptr<Object>& playerID, const Ptr<Object>&) {
  if (m_weakness.state != WeaknessState::Open || !m_weakness.owner || !playerID) return;
  if (BattleTeamMgr::Instance()->GetMainCard(toInt64(playerID)) == m_weakness.owner.get()) StopOpenWeakness();
}

void ActorPABodyComponent::HandleSwitchCard(const Ptr<Object>& leaving, const Ptr<Object>& incoming) {
  const CardActor* gone = as<CardActor>(leaving).get();
  if (m_weakness.state != WeaknessState::Open || !gone || !m_weakness.owner) return;

  if (CacheLuaVariable::Shared().m_isMultiActorGame) {
    if (!GetOwner()->viewComponent) return;
    const bool isGray = CheckNeedSetGray();
    if (!isGray) EventSys::AddEvent(EEventType::LockSelectTarget, GetOwner());
    for (int i = 0; i < Stage().WeaknessOpen.count(); ++i)
      GetOwner()->viewComponent->m_fxComponent->SetFxGray(WeaknessFxKey(i), isGray);
  } else if (gone == m_weakness.owner.get()) {
    ReleaseWeaknessOwner();
    CardActor* next = as<CardActor>(incoming).get();
    if (!next) return;
    m_weakness.owner = next;
    Fighter::AddBuff(next, Stage().WeaknessBreakBuff, GetOwner());
    EventSys::AddEvent(EEventType::MonsterEnterWeaknessState, box(GetOwner()->GetMonsterData()->m_ID), next);
  }
}

}  // namespace brelm
