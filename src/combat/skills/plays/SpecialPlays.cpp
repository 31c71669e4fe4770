/*
 * Adapts the common course of a skill play to peerless skills, card switches, mounting, dodges and
 * combine skills. Each kind does its own work before or after the inherited step, and the side
 * matters: facing and camera choices come first, while marks that depend on the play having
 * started come after. Two steps can do without the inherited one: mounting decides by frame when
 * it is finished, and a combine play that has begun leaves in its own way. Peerless skills, dodges
 * and combine skills also count their use for the battle's report.
 */
#include "combat/skills/plays/SpecialPlays.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/entries/ScreenEntries.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/time/TimeScaleSys.h"
#include "engine/render/Camera.h"
#include "lua/CacheLuaVariable.h"
#include "view/audio/VibrateSys.h"
#include "view/camera/CameraWalls.h"

namespace brelm {

// ---- Peerless

void PeerlessSkillPlay::Enter() {
  // Decided before the inherited Enter, so that whatever it starts finds the flag set. The room
  // ahead is tested last, and only for a skill that has camera moves at all.
  skill().m_disableMoveCamera =
      LockStep::IsOn() || (CacheLuaVariable::GetMapTypeState(MapKind::WORLDBOSS) && !m_sceneActor->m_isMyCard) ||
      (!skill().m_skillMoveCamera.empty() && !PeerlessRayHitUnTransparentObject(m_sceneActor, 0));
  for (const Ptr<SceneDisappear>& entry : skill().m_sceneDisappearList) entry->m_camera = Camera::main();
  SkillStatePlay::Enter();
}

// True means room, not a hit. Any index other than 0 gets true without a test.
bool PeerlessSkillPlay::PeerlessRayHitUnTransparentObject(SceneActor* actor, int index) {
  const uint32_t layers = CameraWalls::Mask() | static_cast<uint32_t>(LayerConstants::DoorLayerMask());
  return index != 0 || CameraWalls::HasRoomAhead(*actor, {0.7f, 2, 2.2f}, layers, false);
}

void PeerlessSkillPlay::DoSkill() {
  ReportUse(FightInfoKey::MilitarySkillMMCount, FightInfoKey::MilitarySkillMMCD, ReportedTime());
  SkillStatePlay::DoSkill();
}

// ---- Cards

void CardSwitchPlay::Enter() {
  // Kept for the comparison after the inherited Enter. If the play has ended by then, FinishSwitch
  // has already run, and a flag set afterwards would stay on.
  const Ptr<CCombo> combo = m_combo;
  SkillStatePlay::Enter();
  // Unless something has ended the play within its first tick.
  if (SkillState::ComboOf(m_sceneActor) == combo) m_sceneActor->attributeComponent->IsCallCardSkill = true;
}

void CardSwitchPlay::DoSkill() {
  // Calling a card takes it off its mount and ends its attack before the skill starts. Any other
  // key turns the card to an arena target, if there is one.
  if (m_combo->m_triggerKey == SkillKey::CallCard) {
    RideSwitchPlay::RideSwitch(m_sceneActor, 0, -1);
    fightLogic().ClearAttack({});
    m_start.isClearFx = true;
  } else if (SceneActor* target = GetArenaTarget()) {
    m_sceneActor->moveComponent->LookAt(target->GetLogicPosition(), VInt::MaxValue);
  }
  SkillStatePlay::DoSkill();
}

// The current target comes first, then the first enemy in the manager's order that can execute
// logic, which need not be the nearest. Null leaves the facing as it is.
SceneActor* CardSwitchPlay::GetArenaTarget() const {
  if (!CacheLuaVariable::GetMapTypeState(MapKind::ARENA) || !m_sceneActor->behaviorComponent) return nullptr;
  if (SceneActor* target = m_sceneActor->behaviorComponent->GetCurTarget()) return target;
  for (SceneActor* enemy : GameActorMgr::Instance()->GetEnemys(m_sceneActor)) {
    if (enemy->CanExecuteLogic()) return enemy;
  }
  return nullptr;
}

void CardSwitchPlay::Leave(bool interrupt) {
  SkillStatePlay::Leave(interrupt);
  FinishSwitch();
}

// A play that is replaced gets no Leave, so the switch has to be finished here as well.
void CardSwitchPlay::Replace() {
  SkillStatePlay::Replace();
  FinishSwitch();
}

// Only a called card of type Player is announced, but the flag is cleared for all. It is still set
// when the event goes out.
void CardSwitchPlay::FinishSwitch() {
  SceneActor* card = m_sceneActor;
  if (m_combo->m_triggerKey == SkillKey::CallCard && card->GetSceneActorType() == ActorType::Player)
    EventSys::AddEventNow(EEventType::SwitchCardLeaveBattleFinish, box(card->m_SerialID));
  card->attributeComponent->IsCallCardSkill = false;
}

// ---- Mounts

void RideSwitchPlay::RideSwitch(SceneActor* actor, int mountID, int skillID) {
  // The short form stands for no genes, suit 0 and a change.
  RideSwitch(actor, mountID, {}, skillID, 0, true);
}

void RideSwitchPlay::RideSwitch(SceneActor* actor, int mountSpeciesID, const List<int>& geneList, int skillID,
                                int suitId, bool bChange) {
  if (!actor) return;
  ActorRideMountEvent event;
  event.m_mountID = mountSpeciesID;
  event.m_geneList = geneList;
  event.m_skillID = skillID;
  event.m_suitId = suitId;
  event.m_change = bChange;
  actor->RideMountHandle(event);
}

void RideSwitchPlay::DoSkill() {
  // Nobody rides in a shared battle: only the player's own client would have him in the saddle.
  if (const Ptr<ActorMountComponent> mount = m_sceneActor->mountComponent; mount && !LockStep::IsOn())
    RideSwitch(m_sceneActor, mount->m_serverMountID(), m_combo->m_skillID);
  // Noted even where the mounting itself is skipped, since IsFinish measures from this frame.
  m_doFrame = TimeScaleSys::FrameCount();
  SkillStatePlay::DoSkill();
}

// Done in frame 100, the play is unfinished for the rest of that frame and finished from 101 on.
bool RideSwitchPlay::IsFinish() { return TimeScaleSys::FrameCount() > m_doFrame; }

// ---- Dodges

void DodgeSkillPlay::DoSkill() {
  // The actor turns before the inherited step, which thus starts with the new facing; a centered
  // stick keeps the old one.
  m_sceneActor->moveComponent->SetForword(SteeredForward());
  if (LockStepRoles::IsHeroHere(m_sceneActor)) {
    if (const Ptr<VibrateSys>& vibration = VibrateSys::InstanceIfExists()) vibration->StopVibration();
    EventSys::AddEventNow(EEventType::UI_Msg_OnHeroCastDodgeSkill, box(true));
  }
  ReportUse(FightInfoKey::MilitaryDodgeCount, FightInfoKey::MilitaryDodgeCDMin, ReportedTime());
  SkillStatePlay::DoSkill();
}

// ---- Combine skills

void CombineSkillPlay::DoSkill() {
  SkillStatePlay::DoSkill();
  // An empty result means that no cast came about, and Leave then ends the play like that of an
  // ordinary skill.
  m_hasBegun =
      !CombineSkillMgr::Instance()->CastCombineSkill(skill().m_id, BattleTeamMgr::Instance()->GetAllCards()).empty();
  ReportUse(FightInfoKey::MilitarySkillFetterCount, FightInfoKey::MilitarySkillFetterCD, ReportedTime());
}

// Once the cast has begun, it ends the combos of its members itself, so only the weapon is left to
// bring back here.
void CombineSkillPlay::Leave(bool interrupt) {
  // Otherwise nobody would ever end this combo, and it would keep all later keys out.
  m_hasBegun ? HideWeapon(false) : SkillStatePlay::Leave(interrupt);
}

}  // namespace brelm
