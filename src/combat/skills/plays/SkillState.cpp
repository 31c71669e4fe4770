/*
 * Guards an actor's casting and drives the play that carries it out. Create registers the rules
 * for going in and out. EnterState takes the combo from the event, ends any former play, then
 * fetches and starts one that suits the skill. The two updates drive it at the fight logic's speed
 * until its end is reported or another state takes over, and LeaveState ends it. The current play
 * is the shared state here: it is taken out of its field before it is ended, so whatever its last
 * steps call finds no current combo.
 */
#include "combat/skills/plays/SkillState.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillEvent.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/pools/GenericPool/PoolManager.h"
#include "core/settings/ConstantsData.h"
#include "core/states/GameState.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "lua/CacheLuaVariable.h"
#include "schema/tables/skill_display.h"

namespace brelm {

namespace {

/// A SkillInterruptType: when a block may cut a skill short.
constexpr int kInterruptToBlockType = 2003914;

// Kinds without a case, the normal one among them, get the base play. A pooled object may still
// hold values of its last use, so Init has to come before Enter.
Ptr<SkillStatePlay> fetchPlay(SkillPlayType type) {
  GenericPool::PoolManager& pools = GenericPool::PoolManager::Instance();
  switch (type) {
    case SkillPlayType::Peerless:
      return pools.GetObject<PeerlessSkillPlay>();
    case SkillPlayType::CardSwitch:
      return pools.GetObject<CardSwitchPlay>();
    case SkillPlayType::RideSwitch:
      return pools.GetObject<RideSwitchPlay>();
    case SkillPlayType::Combine:
      return pools.GetObject<CombineSkillPlay>();
    case SkillPlayType::Dodge:
      return pools.GetObject<DodgeSkillPlay>();
    default:
      return pools.GetObject<SkillStatePlay>();
  }
}

/// A play may end from within one of its own steps. It is then not used again: that step has yet to return.
void returnPlay(const Ptr<SkillStatePlay>& play) {
  // One reference means that only the caller's local is left, since both callers empty
  // m_currentSkillPlay first. If the play is ended from within Update, the local there makes it
  // two, and the object is dropped instead of pooled.
  if (play->referenceCount() == 1) GenericPool::PoolManager::Instance().ReturnObject(play);
}

/// Whatever ends a combo hands it back.
void StoreCurrentCombo(const Ptr<CCombo>& combo) { AttackComboMgr::Instance()->Store(combo); }

// An event of another kind yields no combo. CanEnterSkillState lets that pass, while
// CanterElseEnterState refuses it.
Ptr<CCombo> comboOfEvent(const IStateEvent& evt) {
  const auto* event = dynamic_cast<const SkillEvent*>(&evt);
  return event ? event->m_Combo() : Ptr<CCombo>();
}

}  // namespace

Ptr<CCombo> SkillState::CurrentCombo() const {
  return m_currentSkillPlay ? m_currentSkillPlay->Combo() : Ptr<CCombo>();
}

Ptr<CCombo> SkillState::ComboOf(const SceneActor* actor) {
  const auto* state = actor ? dynamic_cast<const SkillState*>(actor->ActiveState()) : nullptr;
  return state ? state->CurrentCombo() : Ptr<CCombo>();
}

bool SkillState::IsSteppingOut(const SceneActor* actor) {
  const Ptr<CCombo> combo = ComboOf(actor);
  return combo && combo->m_triggerKey == SkillKey::CallCard;
}

bool SkillState::CheckCanRotate() const {
  const Ptr<CCombo> combo = CurrentCombo();
  return !combo || combo->m_skill->CanRoateDuringSkill(GameActorMgr::m_fActorTime() - combo->m_comboBeginTime);
}

bool SkillState::CheckIsInterrupt(const BaseState* nextState) {
  // State types are bit flags, so one mask tests both. Idle, a contest or no next state at all
  // count as a natural end; another skill counts as an interruption. The answer decides how the
  // play clears its attack.
  return nextState && !(nextState->GetStateType() & (ActorStateType::Idle | ActorStateType::Compete));
}

bool SkillState::CanVibrate(SceneActor* actor) {
  return LockStepRoles::IsHeroHere(actor) && !CacheLuaVariable::GetMapTypeState(MapKind::ARENA) &&
         !AutoBattleSys::Instance()->IsAutoState;
}

void SkillState::CastVibration(SceneActor* actor, const CCombo& combo) {
  if (!CanVibrate(actor)) return;
  for (const Ptr<ResVibration>& row : combo.m_skill->m_resVibrationList) {
    // The row is captured by value because the combo may have been handed back when the timer
    // fires. A row from 200 to 500 waits 200 thousandths and then vibrates for 300; an end before
    // the start gives 0.
    const auto vibrate = [row](int) {
      EventSys::AddEventNow(EEventType::PhoneVibrate, box(row->Intensity),
                            box(std::max(row->EndTime - row->StartTime, 0)));
    };
    TimerSys::Instance()->AddTimerEventByLeftTime(vibrate, Thousandths(row->StartTime), true);
  }
}

// ---- Guards

void SkillState::Create() {
  using Type = ActorStateType;
  using Event = const IStateEvent&;
  StateLeaveTransit(Type::Skill, [this](BaseState*, Event evt) { return CanEnterSkillState(evt); });
  StateLeaveTransit(Type::Idle | Type::Move, [this](BaseState*, Event evt) { return CanEnterMoveOrIdleState(evt); });
  StateLeaveTransit(Type::Dead, &Always);
  StateLeaveTransit(Type::Damage, [this](BaseState*, Event) { return !m_Owner()->attributeComponent->IsInPeerless; });
  StateLeaveTransit(Type::Block, [this](BaseState*, Event) { return CanEnterBlock(); });
  StateEnterTransit(Type::All, [this](BaseState*, Event evt) { return CanterElseEnterState(evt); });
}

// Other kinds of actors may repeat a skill at once. For an NPC that plays combo 7 at index 1, the
// same pair is refused, while index 2 of combo 7 passes.
bool SkillState::CanEnterSkillState(const IStateEvent& evt) const {
  const Ptr<CCombo> next = comboOfEvent(evt), current = CurrentCombo();
  if (!next || !current || m_Owner()->GetSceneActorType() != ActorType::NPC) return true;
  // A monster does not begin again what it is doing.
  return next->m_id != current->m_id || next->m_comboIndex != current->m_comboIndex;
}

// This holds an ordinary actor in its skill: only a forced idle gets through. A stone effect plays
// no skill animation that could be cut off, so it may go at any time.
bool SkillState::CanEnterMoveOrIdleState(const IStateEvent& evt) const {
  const auto* idle = dynamic_cast<const IdleEvent*>(&evt);
  return (idle && idle->IsForce) || !SkillStatePlay::CanPlayAnimator(m_Owner());
}

// A skill that forbids interruption wins over the setting. Of the setting's values, None refuses
// and All permits; with the rest, a block has to wait until the combo's protected time is over.
bool SkillState::CanEnterBlock() const {
  const auto when = static_cast<SkillInterruptType>(ConstantsData::GetIntValue(kInterruptToBlockType));
  if (m_Owner()->attributeComponent->IsInNoInterruptSkill() || when == SkillInterruptType::None) return false;
  const Ptr<CCombo> combo = CurrentCombo();
  return when == SkillInterruptType::All || !combo || !combo->IsInProtectTime();
}

bool SkillState::CanterElseEnterState(const IStateEvent& evt) const {
  const Ptr<CCombo> combo = comboOfEvent(evt);
  if (!combo || !combo->m_skill) return false;
  SceneActor* owner = m_Owner();
  // A dead owner may still cast as part of a combined skill. The buff check takes the skill's
  // priority, so the same buffs can stop one skill and not another.
  const bool isAble = owner->fightLogicComponent && !owner->isBuffState(combo->m_skill->m_skillPri) &&
                      (owner->attributeComponent->IsInCombineSkill || !owner->IsDead());
  // The static cast holds because comboOfEvent returns a combo only for a SkillEvent.
  const bool isTime = static_cast<const SkillEvent&>(evt).m_ingoreGameState ||
                      GameState::GetLevelStateType() == ELevelStateType::Level_Normal ||
                      CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
  if (!(isAble && isTime) && LockStep::IsLogging())
    LockStep::Log(owner->m_uniqueID, " SkillRefused able:", isAble, " level:", nameOf(GameState::GetLevelStateType()));
  return isAble && isTime;
}

// ---- In and out

void SkillState::EnterState(BaseState* preState, const IStateEvent& evt) {
  const auto* event = dynamic_cast<const SkillEvent*>(&evt);
  // Without a combo nothing is touched. If no play is held either, IsAnimationEnd is true at once,
  // so the state does not get stuck.
  if (!event || !event->m_Combo()) return;
  // m_Combo() refers to the event's own field. The copy keeps this combo even if the event is
  // given another one during the entry.
  const Ptr<CCombo> combo = event->m_Combo();
  SkillStatePlay::Start start{
      .isRelease = event->IsRelease, .isForce = event->m_bForce, .isFirstEnterSkill = preState != this};
  SceneActor* owner = m_Owner();
  m_isStateEnd = false;
  if (!LockStep::IsOn() && owner->m_isHero()) PauseRefreshMonster(true);
  // From here on the damage rule in Create keeps hits from ending the skill, until LeaveState
  // resets the flag.
  if (combo->m_triggerKey == SkillKey::Peerless || combo->m_triggerKey == SkillKey::HorsePeerless)
    owner->attributeComponent->IsInPeerless = true;

  if (const Ptr<SkillStatePlay> old = std::exchange(m_currentSkillPlay, nullptr)) {
    start.lastSkillSeq = old->SelfSkillSeq();
    // Only a strictly higher priority clears the former skill's effects: 2 followed by 3 does, 2
    // followed by 2 does not.
    start.isClearFx = old->Combo()->m_skill->m_skillPri < combo->m_skill->m_skillPri;
    old->Replace();
    // An adjusted combo may follow itself.
    if (old->Combo() != combo) StoreCurrentCombo(old->Combo());
    returnPlay(old);
  }
  const Ptr<SkillStatePlay> play = m_currentSkillPlay = fetchPlay(combo->m_skill->m_skillPlayType);
  // Enter can bring about the owner's end. The announcements below read the owner, so they must
  // not run after that.
  const LifePtr<SceneActor> alive = owner;
  play->Init(owner, combo, start);
  play->Enter();
  if (!alive) return;

  AnnounceCast(*combo);
  // The former skill's length is measured from m_enterStateTime, so this has to come before that
  // field is set anew.
  if (preState == this) AnnounceEnd();
  m_enterStateTime = GameActorMgr::m_fActorBattleTime();
}

void SkillState::LeaveState(BaseState* nextState) {
  SceneActor* owner = m_Owner();
  if (const Ptr<CCombo> combo = CurrentCombo(); combo && LockStep::IsLogging() && OwnerAnimation()) {
    LockStep::Log(owner->m_uniqueID, " LeaveSkill combo:", combo->m_id, " skill", combo->m_skillID,
                  " t:", OwnerAnimation()->GetNormalizedTime().ToString());
  }
  owner->attributeComponent->m_isInHorseSkill = owner->attributeComponent->IsInPeerless = false;
  if (const Ptr<SkillStatePlay> play = std::exchange(m_currentSkillPlay, nullptr)) {
    play->Leave(CheckIsInterrupt(nextState));
    // The combo goes back only after Leave, which still reads it for the weapon, the combo step
    // and the report.
    StoreCurrentCombo(play->Combo());
    returnPlay(play);
  }
  if (owner->m_isPlayer() && owner->fightLogicComponent) owner->fightLogicComponent->ClearTarget();
  if (m_isCastSkillPauseRefreshMonster) PauseRefreshMonster(false);
  AnnounceEnd();
  if (IsOwnerOnMount()) owner->attributeComponent->m_moveData.SetMoveType(EMoveType::None, false);
}

// The play is dropped without its leaving steps, but the pause must still be lifted: it sits in a
// shared container and would outlast this state.
void SkillState::Destroy() {
  m_currentSkillPlay = nullptr;
  m_enterStateTime = VInt::zero;
  if (m_isCastSkillPauseRefreshMonster) PauseRefreshMonster(false);
}

void SkillState::AnnounceCast(const CCombo& combo) const {
  SceneActor* owner = m_Owner();
  EventSys::AddEventNow(EEventType::ActorCastSkill, owner, box(combo.m_skillBeigin));
  if (const Ptr<MonsterData>& data = owner->GetMonsterData())
    EventSys::AddEventNow(EEventType::MonsterCastSkill, box(data->m_ID), box(combo.m_skillID));
  if (CacheLuaVariable::GetMapTypeState(MapKind::FUBEN_TEACH))
    CFightInfoSys::Instance()->HandlePassCastSkillTimes(combo.m_skillBeigin);
  LockStep::Log(owner->m_uniqueID, " EnterSkill combo:", combo.m_id, " skill", combo.m_skillID);
}

void SkillState::AnnounceEnd() const {
  if (m_Owner()->GetSceneActorType() != ActorType::Player) return;
  // Dividing the raw fixed-point value turns it into whole milliseconds: a skill entered at 12 and
  // ended at 13.5 gives 1500.
  const int64_t milliseconds =
      (GameActorMgr::m_fActorBattleTime() - m_enterStateTime).L() / VIntConst::PrecisionDiv1000;
  EventSys::AddEvent(EEventType::OnPlayerCardEndSKill, m_Owner(), box(milliseconds));
}

// The state's own flag remembers who paused, so that LeaveState and Destroy lift only a pause that
// was set here.
void SkillState::PauseRefreshMonster(bool isPause) {
  ActorViewSightContainer::Shared().m_pauseRefreshView = m_isCastSkillPauseRefreshMonster = isPause;
}

// ---- Meanwhile

bool SkillState::IsStateEnded(VInt) { return m_isStateEnd = IsAnimationEnd(); }

bool SkillState::IsAnimationEnd() const {
  const Ptr<CCombo> combo = CurrentCombo();
  if (!combo) return true;
  // A skill with a hard time ends when that has passed, whatever the animation does; otherwise the
  // play decides. The play cannot be null here, as the combo came from it.
  return combo->m_skill->m_hardTime.z > VInt::zero ? combo->IsPassAllHardTime() : m_currentSkillPlay->IsFinish();
}

void SkillState::Update(float deltaTime) {
  // The local reference keeps the play alive if this step leads out of the state. Time is scaled
  // by the play speed: 0.02 at speed 1.5 advances the play by 0.03.
  if (const Ptr<SkillStatePlay> play = m_currentSkillPlay)
    play->Update(deltaTime * m_Owner()->fightLogicComponent->GetPlaySpeed().scalar());
}

void SkillState::UpdateLogic(VInt deltaTime) {
  if (const Ptr<SkillStatePlay> play = m_currentSkillPlay)
    play->UpdateLogic(deltaTime * m_Owner()->fightLogicComponent->GetPlaySpeed());
}

}  // namespace brelm
