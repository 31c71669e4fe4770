/*
 * Runs a single cast for an actor. Init binds the play to actor and combo, and Enter leads to
 * DoSkill, which starts the animation, draws a sequence number and sends out the attack. Each
 * update then moves the actor by the animation's root motion, and the logic step may also open a
 * contest with a monster. Leave or Replace ends the cast and clears the attack under the number
 * drawn at the start. Along the way casts and their lengths go into the battle's report.
 */
#include "combat/skills/plays/SkillStatePlay.h"

#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/EffectActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/CompetePlay.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/records/SkillNumber.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/PvpCalls.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

// The course of a play. How the hero aims and walks meanwhile is in SkillSteering.cpp.

SkillPlayType SkillStatePlay::GetSkillStateType(int skillKind) {
  // The range check relies on Normal being the lowest value and Dodge the highest; a kind outside
  // of them is played as a normal skill.
  const auto type = static_cast<SkillPlayType>(skillKind);
  return type >= SkillPlayType::Normal && type <= SkillPlayType::Dodge ? type : SkillPlayType::Normal;
}

bool SkillStatePlay::CanPlayAnimator(SceneActor* actor) {
  const auto* effect = dynamic_cast<const EffectActor*>(actor);
  return !effect || effect->m_effecttype != EffectActorType::Stone;
}

CSkill& SkillStatePlay::skill() const { return *m_combo->m_skill; }

ActorFightLogicComponent& SkillStatePlay::fightLogic() const { return *m_sceneActor->fightLogicComponent; }

// ---- The start

void SkillStatePlay::Init(SceneActor* actor, const Ptr<CCombo>& combo, const Start& start) {
  m_sceneActor = actor;
  m_combo = combo;
  m_start = start;
  // Values of an earlier use must not carry over; the cast has no number until DoSkill draws one.
  m_selfSkillSeq = 0;
  m_lockTarget = nullptr;
  // Kept from the start, since ClearAttack needs it at the end, when the attribute may have
  // changed.
  m_isInCombineSkill = actor->attributeComponent->IsInCombineSkill;
  skill().m_disableMoveCamera = false;
}

void SkillStatePlay::Enter() {
  m_startTime = ActorClock::Now();
  // The combo component's step may end the actor's life, and the skill must then not start.
  const LifePtr<SceneActor> alive = m_sceneActor;
  if (m_sceneActor->comboComponent)
    m_sceneActor->comboComponent->UpdateComboPlay(SkillStep::Enter, m_start.isForce, m_combo);
  if (alive) PlaySkillCheck();
}

void SkillStatePlay::PlaySkillCheck() {
  HideWeapon(true);
  DoSkill();
}

void SkillStatePlay::DoSkill() {
  const bool isHero = LockStepRoles::IsHeroHere(m_sceneActor);
  PlayAnimation();
  if (isHero) {
    EventSys::AddEventNow(EEventType::SkillCameraAnim, box(skill().m_cameraAnim));
    HandleLockTarget();
  }

  m_combo->m_comboBeginTime = ActorClock::Now();
  // The number has to be drawn before the attack event that carries it. ClearAttack later passes
  // the same number to end this cast.
  m_selfSkillSeq = fightLogic().GetNextSeq();
  // The former skill's number goes along only if its effects are to be cleared: after cast 41 that
  // is 41 for a skill of higher priority, otherwise 0.
  m_sceneActor->HandlePlayAttackEvent(m_combo, m_selfSkillSeq, false, m_start.isClearFx ? m_start.lastSkillSeq : 0,
                                      false);
  if (m_sceneActor->buffComponent) m_sceneActor->buffComponent->SendTriggerEvent(TriggerBuffType::Attack);
  EventSys::AddEventNow(EEventType::SkillPlay, m_sceneActor, m_combo);
  ReportCast();
  m_sceneActor->attributeComponent->m_attackedEnemyDic.clear();

  // With lock-step on, the hero's attack is reported to the network and no rage is added here.
  // Otherwise a skill worth at least 1 adds its rage, for a card of this player only.
  if (LockStep::IsOn()) {
    if (isHero) LockStepNetMsgLogic::OnPlayAttack();
  } else if (skill().m_combineSkillRage >= 1 && m_sceneActor->m_isMyCard && ReportedCard() != 0) {
    CombineSkillMgr::Instance()->ChangeCombineSkillRage(skill().m_combineSkillRage, true);
  }
}

void SkillStatePlay::PlayAnimation() {
  if (!m_sceneActor->viewComponent) return;
  ActorAnimationComponent& animation = *m_sceneActor->viewComponent->m_animationComponent;
  // Root motion needs it, also off the screen.
  animation.m_AnimationContext()->SetAnimatorCullMode(CullingMode::AlwaysAnimate);
  if (!CanPlayAnimator(m_sceneActor)) return;
  animation.PlayAnimator(
      skill().m_animName, 1,
      {.fade = skill().m_animFusion ? 0 : 0.1f, .bForce = true, .ignoreMoveWhenFade = m_start.isFirstEnterSkill});

  // A riding skill is recognised by the table row for this combo and index. Its flag stays set
  // until the skill state is left.
  const Ptr<ResCombo> row = TableHelper::GetResCombo(m_combo->m_id, m_combo->m_comboIndex);
  if (!row || !ComboConditionChecker::IsHorseSkill(row->SkillID)) return;
  m_sceneActor->attributeComponent->m_isInHorseSkill = true;
  m_sceneActor->attributeComponent->m_moveData.SetMoveType(EMoveType::None, false);
}

// Both ways of ending call this with false, so a weapon hidden at the start comes back. Combos
// that do not ask for hiding send no event.
void SkillStatePlay::HideWeapon(bool hide) {
  if (m_combo->m_isHideWeapon == 1) m_sceneActor->HandleHideWeaponEvent(hide);
}

// ---- Meanwhile

void SkillStatePlay::Update(float deltaTime) { UpdateMonsterMove(deltaTime); }

void SkillStatePlay::UpdateLogic(VInt deltaTime) {
  // Root motion is turned by the view's direction, so a zero vector left by UpdateSkill would
  // cancel every step. The direction from before is then put back.
  const Vector3 forward = m_sceneActor->GetViewForward();
  UpdateSkill(deltaTime);
  if (m_sceneActor->GetViewForward() == Vector3::zero) m_sceneActor->moveComponent->SetForword(forward);
  UpdateMonsterMoveLogic(deltaTime);
  UpdateEnterCompeteState();
}

void SkillStatePlay::UpdateMonsterMove(float deltaTime) {
  if (!m_sceneActor->viewComponent) return;
  const Vector2 step = m_sceneActor->viewComponent->m_animationComponent->GetDeltaAnimationMove(deltaTime);
  if (step == Vector2::zero) return;
  const Vector3 forward = m_sceneActor->GetViewForward();
  // The step's y runs along the forward direction and its x to the right of it. Facing (1, 0, 0),
  // a step of x 0.2 and y 0.5 becomes (0.5, 0, -0.2).
  m_sceneActor->moveComponent->AddDeltaPosition(
      {forward.x * step.y + forward.z * step.x, 0, forward.z * step.y - forward.x * step.x});
}

void SkillStatePlay::UpdateMonsterMoveLogic(VInt deltaTime) {
  // The fixed-point counterpart of UpdateMonsterMove, which moves the logic position and is needed
  // only in lock-step.
  if (!LockStep::IsOn() || !m_sceneActor->viewComponent) return;
  const VInt2 step = m_sceneActor->viewComponent->m_animationComponent->GetDeltaAnimationMoveLogic(deltaTime);
  // While a player may steer, where the card goes comes from that player.
  const bool isSteered = m_sceneActor->GetSceneActorType() == ActorType::Player && !m_sceneActor->UsingAI1() &&
                         skill().CanRoateDuringSkill(fightLogic().SkillRunTime);
  if (isSteered || step == VInt2::zero) return;
  const VInt3 forward = m_sceneActor->GetLogicForward();
  m_sceneActor->moveComponent->AddDeltaLogicPosition(
      {forward.x * step.y + forward.z * step.x, VInt::zero, forward.z * step.y - forward.x * step.x});
}

void SkillStatePlay::UpdateEnterCompeteState() {
  SceneActor* hero = m_sceneActor;
  // Contests start only outside lock-step, for the hero, and within the combo's own window for
  // them.
  if (LockStep::IsOn() || !hero->m_isHero() || !m_combo->IsAPMFightTime()) return;
  if (CacheLuaVariable::GetMapTypeState(MapKind::EXPERIENCEFIGHT) && CSCallLua::IsInSkillGuide()) return;
  SceneActor* monster = CompetePlay::Instance()->SelectCompeteActor(hero);
  if (!monster) return;
  // This change of state may end the very play that is running, which is why the contest comes
  // last in UpdateLogic and the hero is held in a local.
  hero->TryChangeState(CompeteEvent::Default());
  monster->TryChangeState(CompeteEvent::Default());
  CompetePlay::Instance()->StartCompete(hero, monster);
}

// ---- The end

bool SkillStatePlay::IsFinish() {
  // Without a view there is no animation to wait for, so the play counts as finished. A normalized
  // time of 1 is one full run.
  return !m_sceneActor->viewComponent ||
         m_sceneActor->viewComponent->m_animationComponent->GetNormalizedTime() >= VInt::One;
}

void SkillStatePlay::Leave(bool interrupt) {
  HideWeapon(false);
  if (m_sceneActor->comboComponent) m_sceneActor->comboComponent->UpdateComboPlay(SkillStep::Leave, false, m_combo);
  ClearAttack(interrupt);
  ReportDuration();
}

// Unlike Leave, this tells the combo component of no leaving step and reports no duration, and it
// always counts as an interruption.
void SkillStatePlay::Replace() {
  HideWeapon(false);
  ClearAttack(true);
}

void SkillStatePlay::ClearAttack(bool interrupt) {
  if (!m_sceneActor->fightLogicComponent) return;
  // A natural end sets both clearAll and skillEnd, an interruption neither. Effects are retained
  // if the cast began within a combined skill.
  fightLogic().ClearAttack(
      {.retainEffect = m_isInCombineSkill, .clearSeq = m_selfSkillSeq, .clearAll = !interrupt, .skillEnd = !interrupt});
}

// ---- The battle's report

int SkillStatePlay::ReportedCard() const {
  // 0 stands for an actor that is not one of this player's own cards; the card reports and the
  // rage in DoSkill are then skipped.
  const auto* card = dynamic_cast<const CardActor*>(m_sceneActor);
  return LockStepRoles::IsOwnHere(card) ? card->m_cardID : 0;
}

int SkillStatePlay::ReportedTime() { return ActorClock::Now().scalari(); }

void SkillStatePlay::ReportUse(const ReportKey& count, const ReportKey& timePoint, int time) const {
  const int card = ReportedCard();
  if (card == 0) return;
  FightInfoReportHelper::Instance()->AddReportCardDataValue(count, card, 1);
  FightInfoReportHelper::Instance()->SetCardTimePoint(timePoint, card, time);
}

void SkillStatePlay::ReportCast() {
  if (m_sceneActor->m_isEnemy) {
    FightInfoReportHelper::Instance()->AddReportDataValue(FightInfoKey::MonsterUseSkillCount, 1);
    if (const auto& data = m_sceneActor->GetMonsterData(); data && data->m_quality >= Constants::BOSS_MIN_QUALITY)
      FightInfoReportHelper::Instance()->AddReportDataValue(FightInfoKey::BOSSUseSkillCount, 1);
  }
  // Skills are numbered from 1 in the report: FirstSkill gives 1, the next one 2. The extra skill
  // has keys of its own and needs no number.
  const int begin = m_combo->m_skillBeigin, number = begin - SkillNumber::FirstSkill + 1;
  if (begin == SkillNumber::Extra) {
    ReportUse(FightInfoKey::MilitarySkillEXCount, FightInfoKey::MilitarySkillEXCD, ReportedTime() * 1000);
  } else if (SkillNumber::IsSkill(begin)) {
    ReportUse({FightInfoSpecialKey::MilitarySkillCount, number}, {FightInfoSpecialKey::MilitarySkillCD, number},
              ReportedTime() * 1000);
  }
}

void SkillStatePlay::ReportDuration() {
  const int begin = m_combo->m_skillBeigin, card = ReportedCard();
  if (card == 0 || !(begin == SkillNumber::Extra || SkillNumber::IsSkill(begin))) return;
  const ReportKey key = begin == SkillNumber::Extra
                            ? ReportKey(FightInfoKey::MilitarySkillEXTime)
                            : ReportKey(FightInfoSpecialKey::MilitarySkillTime, begin - SkillNumber::FirstSkill + 1);
  // The end of a skill must not create a report that does not exist. The time runs from Enter, not
  // from the combo's begin.
  if (const auto& report = FightInfoReportHelper::InstanceIfExists())
    report->UpdateCardForMaxValue(key, card, (ActorClock::Now() - m_startTime).scalar());
}

}  // namespace brelm
