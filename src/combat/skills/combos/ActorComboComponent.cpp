/*
 * Turns a pressed key into a combo, hands that to the actor's state machine, and keeps the books
 * while it plays. A key goes into m_curInput, AcceptsInput asks whether the present combo lets it
 * through, ChooseCombo borrows a combo from AttackComboMgr, and RaiseSkillEvent tries to enter the
 * skill state. UpdateComboPlay reports back when the combo begins or ends, and only then do
 * m_currentCombo and the key chain change. UpdateLogic replays a key that came too early. A
 * borrowed combo that is not played has to go back with Store.
 */
#include "combat/skills/combos/ActorComboComponent.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/SpecialBattleContext.h"
#include "combat/skills/ActiveSkillData.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorSkill.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/plays/SkillEvent.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "math/random/RandomMgr.h"
#include "schema/tables/skills.h"

namespace brelm {

// From a key to the skill state. What the actor can cast is in ComboSkillSet.cpp, what the player is told in
// ComboFeedback.cpp.

namespace {

bool isChainKey(const std::string& key) { return key == SkillKey::SkillKeyA || key == SkillKey::SkillKeyB; }

/// A tactic without an animation does not disturb what the actor does.
bool isBackgroundTactic(const std::string& key, const CCombo& combo) {
  return key == SkillKey::Tactic && combo.m_skill->m_animName.empty();
}

}  // namespace

// ---- Keys

void ActorComboComponent::PushComboByInputKey(const std::string& key, bool isRelease, bool isForce,
                                              const Ptr<Object>& data, bool isCacheKey, bool ignoreGameState,
                                              bool fromAI) {
  if (GetOwner()->IsDead()) return;
  const InputKeyData input{key, isRelease, data, isCacheKey};
  // AcceptsInput and ChooseCombo read the key from here, so it has to be set before either is
  // called.
  m_curInput = input;
  Ptr<CCombo> combo;
  // A refused combo has already been handed back by AcceptsInput, so there is nothing to store on
  // this way out.
  if (!isForce && !AcceptsInput(fromAI, Asker::Logic, combo)) return;
  // Still empty if the input is forced or was accepted without a choice. One that is there must
  // not be chosen again: a second choice could draw from the generator once more.
  if (!combo) combo = ChooseCombo(fromAI, Asker::Logic);
  if (!combo || DropIfSilenced(combo)) return;

  // These play beside the skill state: m_currentCombo and the key chain stay as they are, but
  // cooldown and cost are paid.
  if (input.m_key == SkillKey::Assist || input.m_key == SkillKey::AntiSkill || isBackgroundTactic(input.m_key, *combo))
    return PushComboSkipSkillState(combo, input.m_key, true);
  combo->m_skill->m_data = input.m_data;
  RaiseSkillEvent(combo, isRelease, isForce, ignoreGameState);
}

// Yes means that the key would get past AcceptsInput. While no combo plays that says little:
// conditions and levels are looked at only when the key is pushed. Off lockstep maps the question
// counts as a real input, so the key stays in m_curInput, and one that comes too early may be kept
// and cast later by UpdateLogic.
bool ActorComboComponent::CheckSkillKeyInput(const std::string& key, bool isRelease, const Ptr<Object>& data,
                                             bool isCacheKey) {
  // On lockstep maps only one player may be asking, so the question must leave no trace.
  const Asker asker = LockStep::IsOn() ? Asker::LocalProbe : Asker::Logic;
  const InputKeyData before = std::exchange(m_curInput, {key, isRelease, data, isCacheKey});
  Ptr<CCombo> combo;
  const bool isAccepted = AcceptsInput(false, asker, combo);
  AttackComboMgr::Instance()->Store(combo);
  if (asker == Asker::LocalProbe) m_curInput = before;
  return isAccepted;
}

// Leaves `combo` filled only if it had to choose one to decide and the answer is yes; the caller
// then has to play it or hand it back. A yes with an empty `combo` means that the choice is still
// to be made.
bool ActorComboComponent::AcceptsInput(bool fromAI, Asker asker, Ptr<CCombo>& combo) {
  const std::string& key = m_curInput.m_key;
  if (!m_actorSkillInfo || !m_actorSkillInfo->m_skillDic().contains(key) ||
      GetOwner()->attributeComponent->IsInNoInterruptSkill())
    return false;
  // These need no look at the windows of the present combo. A cached key has waited for them
  // already, and UpdateLogic sends it when the hard time is over.
  if (key == SkillKey::Peerless || key == SkillKey::Combine || key == SkillKey::Ride || !m_currentCombo ||
      m_curInput.m_isCacheKey)
    return true;

  combo = ChooseCombo(fromAI, asker);
  if (!combo) return false;
  const SkillInterruptType interrupts = combo->InterruptType();
  // ChekInputTime has to stay last, because it may put the key into the cache, and an accepted key
  // must not be cast a second time from there. An OutProtectTime combo that comes within the
  // protect time can still pass through the input window, but is not cached.
  if (isBackgroundTactic(key, *combo) || interrupts == SkillInterruptType::All ||
      (interrupts == SkillInterruptType::OutProtectTime && !m_currentCombo->IsInProtectTime()) ||
      ChekInputTime(interrupts == SkillInterruptType::None && asker == Asker::Logic))
    return true;
  // Emptied as it goes back, so that the caller does not store it twice.
  AttackComboMgr::Instance()->Store(std::exchange(combo, nullptr));
  return false;
}

// Needs a present combo. Outside the input window the key is lost; inside it the key passes once
// the hard time is over, and before that it can wait.
bool ActorComboComponent::ChekInputTime(bool mayWait) {
  if (!m_currentCombo->DuringTrueInputTime()) return false;
  if (!m_currentCombo->DuringSkillHardTime()) return true;
  if (mayWait) {
    // There is room for one key, so a later one replaces it.
    m_cacheInput = m_curInput;
    m_cacheInput.m_isCacheKey = true;
  }
  return false;
}

// Which skill the key would cast now; null if the key is refused, no row fits, or the skill is
// silenced. It asks as a local probe, so it throws no coin and caches nothing, and m_curInput is
// put back.
Ptr<CSkill> ActorComboComponent::SkillOfKey(const std::string& key) {
  const InputKeyData before = std::exchange(m_curInput, {key});
  Ptr<CCombo> combo;
  if (AcceptsInput(false, Asker::LocalProbe, combo) && !combo) combo = ChooseCombo(false, Asker::LocalProbe);
  m_curInput = before;
  AttackComboMgr::Instance()->Store(combo);
  return combo && !IsSilenced(*combo) ? combo->m_skill : Ptr<CSkill>();
}

// Does not ask AcceptsInput, so the windows of the present combo do not count here. Conditions,
// level and silence still do.
void ActorComboComponent::PushComboBySkillID(int skillID, bool isRelease, const Ptr<Object>&, bool skipSkillState) {
  const Ptr<CCombo> combo = GetComboBySkillID(skillID, false);
  if (!combo || DropIfSilenced(combo)) return;
  combo->m_skill->m_data = m_curInput.m_data;
  if (skipSkillState) return PushComboSkipSkillState(combo, combo->m_triggerKey, true);
  RaiseSkillEvent(combo, isRelease, false, false);
}

// The row is given, so neither conditions nor silence are checked; only a level below 1 stops it
// here. The event is not a forced one, and the state machine may still refuse it.
void ActorComboComponent::ForceToPlayCombo(const Ptr<ResCombo>& row, bool isRelease) {
  if (const Ptr<CCombo> combo = row ? TakeCombo(*row) : Ptr<CCombo>()) RaiseSkillEvent(combo, isRelease, false, false);
}

bool ActorComboComponent::IsSilenced(const CCombo& combo) const {
  return GetOwner()->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Slience,
                                                                              combo.m_skill->m_skillPri);
}

// After a yes the combo has been handed back, and the caller must not go on with it.
bool ActorComboComponent::DropIfSilenced(const Ptr<CCombo>& combo) {
  const bool isSilenced = IsSilenced(*combo);
  if (isSilenced) AttackComboMgr::Instance()->Store(combo);
  return isSilenced;
}

// Afterwards the combo goes back unless the skill state has taken it, or it no longer belongs to
// this actor.
void ActorComboComponent::RaiseSkillEvent(const Ptr<CCombo>& combo, bool isRelease, bool isForce,
                                          bool ignoreGameState) {
  // An event of its own: leaving the present state may make others cast.
  SkillEvent event;
  event.SetCombo(combo);
  event.IsRelease = isRelease;
  event.m_bForce = isForce;
  event.m_ingoreGameState = ignoreGameState;
  SceneActor* owner = GetOwner();
  owner->TryChangeState(event);
  // Other states refuse without knowing that a combo is borrowed.
  if (combo->m_initFrame != -1 && combo->m_actor.get() == owner && SkillState::ComboOf(owner) != combo)
    AttackComboMgr::Instance()->Store(combo);
}

// ---- Choosing

Ptr<ResCombo> ActorComboComponent::ChooseRow(const List<Ptr<ResCombo>>& rows, Asker asker) const {
  // A coin that only one player throws would put that player's generator out of step with the others'.
  const auto winsTie = [asker] { return asker == Asker::Logic && RandomMgr::Instance()->GetRandom(0, 2, true) == 1; };
  Ptr<ResCombo> best;
  for (const Ptr<ResCombo>& row : rows) {
    if (!ComboConditionChecker::Check(row->condition, m_comboState)) continue;
    // The coin is thrown only for equal priorities: rows with 2, 5 and 5 cost one draw, three
    // equal ones cost two. A local probe keeps the first of equals, so it may name another row
    // than the one that is played.
    if (!best || row->Priority > best->Priority || (row->Priority == best->Priority && winsTie())) best = row;
  }
  return best;
}

// Chooses for the key that is in m_curInput; the caller has to play the combo or hand it back.
Ptr<CCombo> ActorComboComponent::GetComboByInputKey(bool, bool fromAI) { return ChooseCombo(fromAI, Asker::Logic); }

Ptr<CCombo> ActorComboComponent::ChooseCombo(bool fromAI, Asker asker) {
  const NewSkillInfo* skill = m_actorSkillInfo ? m_actorSkillInfo->m_skillDic().get(m_curInput.m_key) : nullptr;
  if (!skill) return nullptr;
  const Ptr<ResCombo> row = ChooseRow(skill->m_combos, asker);
  // A forced move type holds for one real choice, whether or not a row was found. It is cleared
  // after ChooseRow, whose conditions are checked against this state.
  if (asker == Asker::Logic) m_comboState.m_froceSetMoveType = EMoveType::None;
  if (!row) return nullptr;

  // Begin ids from here on are those of riders; they have the levels of their counterparts on foot.
  constexpr int kFirstRidingBegin = 20;
  const int cardID = std::max(m_comboState.m_cardID(), 0);
  const bool rides = m_comboState.m_cardID() >= 0 && m_comboState.m_actorOnMount();
  // Begin 20 becomes 1, and 23 becomes 4.
  const int begin = rides && row->Begin >= kFirstRidingBegin ? row->Begin - (kFirstRidingBegin - 1) : row->Begin;
  const int level = LevelOf(begin, cardID);
  // Leaves before a combo is borrowed, so nothing has to go back.
  if (level < 1) return nullptr;

  // Without a card, and for the card kNuPaoCardID, the row's own skill stays.
  const int skillID = cardID != 0 && cardID != CardActor::kNuPaoCardID ? ReplacedSkill(row->SkillID) : row->SkillID;
  const Ptr<CCombo> combo = AttackComboMgr::Instance()->GetComobo(GetOwner(), skillID, row->ID->ID, row->ID->ComboID,
                                                                  level, cardID, fromAI, asker == Asker::Logic);
  // Uses the begin on foot: a row with Begin 23 counts as 4 and gets its id plus 30.
  if (rides && !ComboConditionChecker::IsHorseSkill(row->SkillID)) combo->m_skillID = row->ID->ID + 10 * (begin - 1);
  return combo->m_skill ? combo : Ptr<CCombo>();
}

// Rows whose conditions hold come first even with `ignoreConditions`; only if there are none does
// the last row of the list stand in.
Ptr<CCombo> ActorComboComponent::GetComboBySkillID(int skillID, bool ignoreConditions) {
  const auto* rows = m_actorSkillInfo ? m_actorSkillInfo->m_skillIDDic().get(skillID) : nullptr;
  if (!rows || rows->empty()) return nullptr;
  const Ptr<ResCombo> row = ChooseRow(*rows, Asker::Logic);
  return row || ignoreConditions ? TakeCombo(row ? *row : *rows->back()) : Ptr<CCombo>();
}

// Unlike ChooseCombo it takes the row as it is: no begin of a rider is converted and no skill is
// replaced.
Ptr<CCombo> ActorComboComponent::TakeCombo(const ResCombo& row) {
  // In a lockstep battle a card is as strong on the machines of others as on its player's.
  const bool knowsLevels = LockStep::IsOn() || GetOwner()->m_isMyCard;
  // Where the level is not known, the combo is played at level 1 and not refused.
  const int level = knowsLevels && m_activeSkillData ? m_activeSkillData->GetSkillLevelByBegin(row.Begin) : 1;
  if (level < 1) return nullptr;
  const Ptr<CCombo> combo = AttackComboMgr::Instance()->GetComobo(GetOwner(), row.SkillID, row.ID->ID, row.ID->ComboID,
                                                                  level, std::max(m_comboState.m_cardID(), 0), false);
  return combo->m_skill ? combo : Ptr<CCombo>();
}

// The card of a special battle fights at level 1, whatever its skill data says.
int ActorComboComponent::LevelOf(int begin, int cardID) const {
  const SpecialBattleContext& special = SpecialBattleContext::Shared();
  if (!m_activeSkillData || (special.IsValid && special.CardID == cardID)) return 1;
  return m_activeSkillData->GetSkillLevelByBegin(begin);
}

// One skill may stand in for another; a 0 on either side means that there is no such pair.
int ActorComboComponent::ReplacedSkill(int skillID) {
  const Ptr<MonsterData>& data = GetOwner()->GetMonsterData();
  return data && data->m_skillOld != 0 && data->m_skillNew != 0 && skillID == data->m_skillOld ? data->m_skillNew
                                                                                               : skillID;
}

// ---- Playing

void ActorComboComponent::UpdateComboPlay(SkillStep step, bool isForce, const Ptr<CCombo>& combo) {
  if (step == SkillStep::Enter) EnterCombo(combo, isForce);
  if (step == SkillStep::Leave) ExitCombo();
}

void ActorComboComponent::EnterCombo(const Ptr<CCombo>& combo, bool isForce) {
  // Set before anyone is told, so that listeners already see the new combo.
  m_currentCombo = combo;
  m_currentVibrationStartTime.reset();
  // Whoever hears of the key may end the actor.
  const LifePtr<ActorComboComponent> stillHere(this);
  ActorEnterComboEvent entered;
  entered.m_combo = combo;
  GetOwner()->SendActorComponentEvent(entered);
  const std::string& key = combo->m_triggerKey;
  if (stillHere) EventSys::AddEventNow(EEventType::UI_Msg_Hero_SkillKey, box(key));
  if (!stillHere) return;

  if (isChainKey(key)) {
    // The chain grows from the one that the combo was made with, not from the present state, which
    // may have been cleared meanwhile.
    m_comboState.m_skillKeyInputChain = combo->m_strKeyChain + key;
  } else {
    // Any other key breaks the chain. Kick, stamp and combos that can interrupt then start a new
    // one that holds just their own key.
    m_comboState.ClearState();
    if (key == SkillKey::HorseKick || key == SkillKey::HorseStamp || combo->InterruptType() != SkillInterruptType::None)
      m_comboState.m_skillKeyInputChain = key;
  }
  // A key that still waits was meant for the combo before this one.
  m_cacheInput = {};
  TellHeroCombo(combo, isForce);
  Pay(*combo, key);
}

// A waiting key is left in m_cacheInput, but UpdateLogic does nothing without a combo, and
// EnterCombo empties the cache.
void ActorComboComponent::ExitCombo() {
  m_currentCombo = nullptr;
  m_currentVibrationStartTime.reset();
  m_comboState.ClearState();
}

void ActorComboComponent::PushComboSkipSkillState(const Ptr<CCombo>& combo, const std::string& key,
                                                  bool skipSkillState) {
  SceneActor* owner = GetOwner();
  if (!owner->fightLogicComponent) return;
  owner->HandlePlayAttackEvent(combo, owner->fightLogicComponent->GetNextSeq(), false, 0, skipSkillState);
  Pay(*combo, key);
  EventSys::AddEventNow(EEventType::SkillPlay, owner, combo);
  TellSkippedCombo(*combo, key);
}

// Also true while no combo plays.
bool ActorComboComponent::CheckIsInParitcalHitTime() const {
  return !m_currentCombo || m_currentCombo->IsDuringParticalHitTime();
}

void ActorComboComponent::UpdateLogic(VInt) {
  if (!m_currentCombo) return;
  if (m_currentCombo->DuringNoSkillHardTime()) {
    // Taken out before it is pushed: it gets one try, and a combo that begins by it finds the
    // cache empty.
    if (const InputKeyData waiting = std::exchange(m_cacheInput, {}); !waiting.m_key.empty())
      PushComboByInputKey(waiting.m_key, waiting.m_isRelease, false, waiting.m_data, waiting.m_isCacheKey);
  } else if (m_currentCombo->IsPassAllHardTime()) {
    m_cacheInput = {};
  }
  // A combo that has just begun, and ended its actor, is not there any more.
  if (!m_currentCombo) return;
  // A waiting key keeps the chain alive, so that it can still continue it.
  if (m_currentCombo->IsPassClearTime() && m_cacheInput.m_key.empty()) m_comboState.ClearState();
  UpdateVibration();
}

// ---- Cooldowns and costs

void ActorComboComponent::Pay(const CCombo& combo, const std::string& key) {
  // Has to come first: PushComboCD reads this id for the statistics, and the cost is looked up by
  // it.
  m_comboState.m_PerComboID = {combo.m_id, combo.m_comboIndex};
  PushComboCD(key);
  m_comboState.ChangeAttributeByCondition(*m_comboState.m_PerComboID, true);
}

// A key without a base cooldown starts none, and is not counted in the statistics here either.
void ActorComboComponent::PushComboCD(const std::string& key) {
  const VInt* base = m_actorSkillInfo ? m_actorSkillInfo->m_comboCDDic().get(key) : nullptr;
  if (!base) return;
  const VInt fixed = *base + m_fixComboCDDic.valueOr(key, VInt::zero);
  // The fixed part comes first and the percentage applies to the result: base 10 with -2 fixed and
  // -0.25 gives 8, then 6. However much is taken off, VInt::One remains.
  m_comboState.AddComboCD(key, VInt::Max(fixed + m_percentComboCDDic.valueOr(key, VInt::zero) * fixed, VInt::One));
  CFightInfoSys::Instance()->HandleCastSkill1(GetOwner(), key, m_comboState.m_PerComboID->ID);
  CFightInfoSys::Instance()->HandleCastEquipmentSkill(GetOwner(), key, m_comboState.m_PerComboID->ID);
}

// The base value from the skill data, without the fixed and percentage changes.
VInt ActorComboComponent::GetComboCD(const std::string& key) const {
  return m_actorSkillInfo ? m_actorSkillInfo->m_comboCDDic().valueOr(key, VInt::zero) : VInt::zero;
}

// The state holds the end on the actor's clock, so the result falls below zero once that has
// passed.
VInt ActorComboComponent::GetComboCDLeft(const std::string& key) const {
  return m_comboState.GetComboCD(key) - ActorClock::Now();
}

// The values add up, so a change is undone by adding its negative. With both flags only the fixed
// part changes, with neither nothing does. PushComboCD reads them at the next cast; a cooldown
// that runs already is not touched.
void ActorComboComponent::AddComboCD(const std::string& key, VInt value, bool isFix, bool isPercent) {
  if (isFix || isPercent) (isFix ? m_fixComboCDDic : m_percentComboCDDic)[key] += value;
}

void ActorComboComponent::ReduceSkillCD(const std::string& key, VInt time) {
  // Sets what is left as a new cooldown from now: 5 left less 2 gives 3, less 8 gives 0.
  m_comboState.AddComboCD(key, VInt::Max(GetComboCDLeft(key) - time, VInt::zero));
}

// Gives back what Pay took for the present combo: the cooldown of its key ends and its cost is
// returned.
void ActorComboComponent::RevertComboConsume() {
  if (!m_currentCombo) return;
  m_comboState.AddComboCD(m_currentCombo->m_triggerKey, VInt::zero);
  // The id comes from the combo and not from m_PerComboID, which a combo played beside the skill
  // state may have overwritten since.
  m_comboState.ChangeAttributeByCondition({m_currentCombo->m_id, m_currentCombo->m_comboIndex}, false);
}

}  // namespace brelm
