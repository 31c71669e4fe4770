/*
 * Turns the camera effects of a skill into events. InitByCombo queues the skill's entries and
 * Execute raises the event for one; shakes and cut shots also act in EndExecute. The kinds differ
 * in where they test for the hero: some don't queue entries for others, some queue them and stay
 * silent later. Shakes on hits keep their remaining count and next frame in the entry, which
 * Update uses up.
 */
#include "view/camera/skills/CameraHandles.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "view/camera/CameraWalls.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/camera/skills/CameraEntries.h"
#include "view/camera/skills/ShakeCamera.h"

namespace brelm {

namespace {

bool isHeroes(const ActorFightLogicComponent& fightLogic) { return LockStepRoles::IsHeroHere(fightLogic.GetOwner()); }

void fireShake(ShakeCamera& shake) {
  // This shake answers the hits of the present frame, so only those from the next frame on count.
  shake.m_nextShakeFrame = Clock::frameCount() + 1;
  EventSys::AddEventNow(EEventType::ShakeCamera, &shake, box(true));
}

// An attack counts in full if its window overlaps this one or just touches it. For a window of 200
// to 600, an attack of 100 to 200 with 3 repeats gives 3, one of 500 to 900 with m_repeatMutex
// gives 1, and one of 700 to 800 gives none: 4 in all.
int countHitsWithin(const CSkill& skill, const VInt2& window) {
  int hits = 0;
  for (const Ptr<CAttackedInfo>& attack : skill.m_attckedInfoList) {
    if (window.y < attack->m_time.x || window.x > attack->m_time.y) continue;
    hits += attack->m_repeatMutex ? 1 : std::max(1, attack->m_repeatTime);
  }
  // A window without attacks still allows one shake.
  return std::max(1, hits);
}

}  // namespace

void CameraEffectHandle::AskForOffset(ActorFightLogicComponent& fightLogic, EEventType event,
                                      const BaseEffectInfo& info, float distance) {
  if (isHeroes(fightLogic)) EventSys::AddEventNow(event, box((info.m_time.y - info.m_time.x).scalar()), box(distance));
}

void ZoomCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_ZoomCameraList, EffectType::ZoomCameraEffect, skillSeq, fightLogic);
}

void ZoomCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  AskForOffset(fightLogic, EEventType::ZoomCamera, info, static_cast<ZoomCamera&>(info).m_Distance);
}

void TranslateCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_TranslateCameraList, EffectType::TranslateCameraEffect, skillSeq, fightLogic);
}

void TranslateCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  AskForOffset(fightLogic, EEventType::TranslateCamera, info, static_cast<TranslateCamera&>(info).m_Distance);
}

void UpCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  // Entries of others aren't even queued, unlike zooms and sideways moves, which are queued for
  // everybody and dropped in AskForOffset.
  if (isHeroes(fightLogic)) QueueCopies(skill.m_upCameraList, EffectType::UpCameraEffect, skillSeq, fightLogic);
}

void UpCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  AskForOffset(fightLogic, EEventType::CameraEffectUp, info, static_cast<TranslateCamera&>(info).m_Distance);
}

void RotateCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (isHeroes(fightLogic)) QueueCopies(skill.m_rotateCameraList, EffectType::RotateCameraEffect, skillSeq, fightLogic);
}

void RotateCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  // The entry has the same type as for moves; only the event tells the listener that the distance
  // is an angle.
  AskForOffset(fightLogic, EEventType::CameraEffectRotate, info, static_cast<TranslateCamera&>(info).m_Distance);
}

void RadialBlurHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_CameraRadialBlur, EffectType::CameraRadialBlurEffect, skillSeq, fightLogic);
}

void RadialBlurHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  if (isHeroes(fightLogic)) EventSys::AddEventNow(EEventType::RadialBlur, box(RadialBlurType::vary), &info);
}

// ---- Shakes

void ShakeCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (Ptr<ShakeCamera>& prototype : skill.m_shakeCameraList) {
    ShakeCamera& shake = TakeIdle(prototype);
    // Reset must come before the count: it puts m_time back to the configured window, which
    // countHitsWithin reads, and it clears m_leftShakeCnt.
    shake.Reset();
    if (shake.m_timeOnHit > VInt::zero) shake.m_leftShakeCnt = countHitsWithin(skill, shake.m_time);
    Queue(shake, EffectType::ShakeCameraEffect, skillSeq, fightLogic);
  }
}

void ShakeCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& shake = static_cast<ShakeCamera&>(info);
  // A shake on hits raises nothing yet; it leaves that to Update, which waits for a hit.
  if (shake.m_timeOnHit > VInt::zero) {
    shake.m_IsUpdate = true;
  } else if (isHeroes(fightLogic)) {
    fireShake(shake);
  }
}

void ShakeCameraHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& shake = static_cast<ShakeCamera&>(info);
  // After a shake in frame 100 m_nextShakeFrame is 101, so a hit recorded in frame 100 can't set
  // off a second one.
  const bool hasNewHits = fightLogic.m_isSkillHitActors && fightLogic.m_recordHitFrame >= shake.m_nextShakeFrame;
  if (shake.m_leftShakeCnt < 1 || !hasNewHits || !isHeroes(fightLogic)) return;
  --shake.m_leftShakeCnt;
  fireShake(shake);
}

void ShakeCameraHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool isForceStop) {
  // An ordinary end raises nothing, so a shake started by a late hit can run out by itself.
  if (isForceStop) EventSys::AddEventNow(EEventType::ShakeCamera_End, &info);
}

// ---- Cut shots

void MoveCameraHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  if (!isHeroes(fightLogic) || LockStep::IsOn() || skill.m_disableMoveCamera) return;
  const Ptr<CCombo> combo = SkillState::ComboOf(fightLogic.GetOwner());
  for (const Ptr<SkillMoveCamrea>& prototype : skill.m_skillMoveCamera) {
    // Each shot is a copy because the combo's key is written into it; the skill's prototype stays
    // unchanged.
    const Ptr<SkillMoveCamrea> shot = prototype->Clone();
    shot->m_skillKey = combo ? combo->m_triggerKey : "";
    Queue(*shot, EffectType::MoveCameraEffect, skillSeq, fightLogic);
  }
}

void MoveCameraHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  using Parameters = MoveCameraEvent::CameraMoveParams;
  const auto& shot = static_cast<SkillMoveCamrea&>(info);
  if (!isHeroes(fightLogic) || shot.m_aniName.empty()) return;
  const bool isPeerless = shot.m_skillKey == SkillKey::Peerless, isLast = shot.m_beSetMainCamrea;
  const Ptr<SyncPeerlessSys>& team = SyncPeerlessSys::Instance();
  // Returning from this branch also skips the angle and UI events below, and shots after the first
  // raise nothing at all.
  if ((team->m_isCastingSysncPeerless() || team->CheckCanCastSyncPeerless()) && isPeerless) {
    // A team has its own flight: of the shots only a glimpse is left.
    if (shot.m_index != 0) return;
    const auto glimpse = make<Parameters>(false, true, true, false);
    glimpse->m_animLenth = 0.1f;
    return EventSys::AddEventNow(EEventType::MoveCamera, box(shot.m_aniName), glimpse);
  }

  if ((isPeerless || shot.m_skillKey == SkillKey::Combine) && shot.m_index == 1)
    EventSys::AddEventNow(EEventType::SetCameraAngle, box(180.0f), box(true));
  const bool isCutShort = isLast && (isPeerless || shot.m_skillKey == SkillKey::Passive);
  // For the last shot of a Combine skill the first flag is false and the others are true; for a
  // shot that isn't the last, all are false.
  EventSys::AddEventNow(EEventType::MoveCamera, box(shot.m_aniName),
                        make<Parameters>(isCutShort, isLast, isLast, isLast, shot.m_fov, shot.m_smoothSpeed, isLast));
  if (isPeerless) EventSys::AddEventNow(EEventType::UI_Msg_HideAllHP, box(shot.m_index != 0));
}

// No test for the hero is needed, since InitByCombo queues shots for nobody else. A forced stop
// raises the animation too.
void MoveCameraHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool) {
  const auto& shot = static_cast<SkillMoveCamrea&>(info);
  if (shot.m_beSetMainCamrea && !shot.m_cameraAniName.empty())
    EventSys::AddEventNow(EEventType::SkillCameraAnim, box(shot.m_cameraAniName));
}

bool MoveCameraHandle::PeerlessRayHitUnTransparentObject(SceneActor* actor, int index) {
  // The index is tested first, so a later shot gets true without a look at the actor; for index 0
  // the actor must not be null.
  return index != 0 || CameraWalls::HasRoomAhead(*actor, {1.5f, 2.5f, 3}, CameraWalls::Mask(), true);
}

}  // namespace brelm
