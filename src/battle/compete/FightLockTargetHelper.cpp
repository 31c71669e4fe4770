/*
 * Keeps a list of lockable monsters and hands them out one by one as targets for the hero.
 * SetLockTarget fills the list; SetUnLockTarget, also reached through ActorOutSight, takes entries
 * out. A request drops what JudgeIsInOutOfFight rejects, scores the rest by distance or by
 * nearness to the middle of the view, and returns the best one not yet in m_chooseTargetList. Init
 * must come first, since it loads the limits used here.
 */
#include "battle/compete/FightLockTargetHelper.h"
#include <numbers>
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/compete/CardCompeteTeamMgr.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Transform.h"
#include "lua/calls/BossCalls.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

constexpr int kLockQuality = 2171004, kPriorityDistance = 2171207, kPriorityAngle = 2171210;
constexpr int kLockDistanceFromAbove = 2171220;

Vector3 directionOnGround(const Vector3& from, const Vector3& to) {
  return Vector3(to.x - from.x, 0, to.z - from.z).normalized();
}

}  // namespace

void FightLockTargetHelper::Init() {
  m_normalLockQuality = ConstantsData::GetIntValue(kLockQuality);
  m_lockTargetPriorityDis = ConstantsData::GetThousandths(kPriorityDistance);
  // A cosine compares directly with the dot products below: 60 degrees become cos 30, about 0.87,
  // and anything above that lies inside the angle.
  m_lockTargetPriorityRotate =
      std::cos(ConstantsData::GetValue(kPriorityAngle) * 0.5f * std::numbers::pi_v<float> / 180);
  m_lockTargetUnlockDis = ConstantsData::GetThousandths(static_cast<int>(EnumConstants::Fight_LockDistance));
  m_lockTargetUnlockDisHighAngleView = ConstantsData::GetThousandths(kLockDistanceFromAbove);
  EventSys::AddHandler(EEventType::ActorOutSight, bind(this, &FightLockTargetHelper::SetUnLockTargetHandle));
}

void FightLockTargetHelper::Release() { EventSys::RemoveHander(this); }

bool FightLockTargetHelper::QualityIsLock(SceneActor* actor) const {
  if (!actor || !actor->GetMonsterData()) return false;
  const int quality = actor->GetMonsterData()->m_quality;
  return quality >= m_normalLockQuality && quality <= Constants::BOSS_MIN_QUALITY && !actor->isNotNeedHard();
}

void FightLockTargetHelper::SetLockTarget(SceneActor* actor) {
  if (!QualityIsLock(actor) || m_lockTargetDic.contains(actor)) return;
  const CampType camp = actor->attrCompCamp();
  if (camp == CampType::RedCamp || camp == CampType::DragonCamp) m_lockTargetDic.add(actor);
}

void FightLockTargetHelper::SetUnLockTarget(SceneActor* actor) {
  // Entries that have become null go on each call, even if `actor` is null. UpdateTarget is sent
  // only when the actor was in the list.
  m_lockTargetDic.removeIf([](const SceneActor* target) { return !target; });
  if (QualityIsLock(actor) && m_lockTargetDic.remove(actor)) EventSys::AddEventNow(EEventType::UpdateTarget, actor);
}

void FightLockTargetHelper::SetUnLockTargetHandle(EventArg actor, EventArg) {
  SetUnLockTarget(argAs<SceneActor>(actor));
}

SceneActor* FightLockTargetHelper::GetNextTarget(bool lockTargetDistanceFirst, bool lockTargetReleaseMode) {
  if (isOnMap(MapKind::CARDCOMPETE)) return CardCompeteTeamMgr::Instance()->GetTargetByRid(Fight::LocalRid());
  SceneActor* target = GetToHeroNearActor(lockTargetDistanceFirst, lockTargetReleaseMode);
  // An empty answer ends the round, so the next call starts over. With A nearer than B, repeated
  // calls give A, B, none, A, or in release mode A, B, A.
  target ? m_chooseTargetList.add(target->m_SerialID) : ClearChooseTargetList();
  return target;
}

SceneActor* FightLockTargetHelper::GetToHeroNearActor(bool distanceFirst, bool releaseMode) {
  struct Candidate {
    SceneActor* actor;
    float score;
    bool hasPriority;
  };
  List<Candidate> candidates;
  for (SceneActor* actor : m_lockTargetDic) {
    // The judgement must come first: it also rejects null entries, which the state check would
    // dereference.
    if (JudgeIsInOutOfFight(actor, false) || actor->StateType == ActorStateType::Dead) continue;
    if (distanceFirst) {
      const float distance = ActorBehaviorTools::GetDisToTarget(Fight::Hero(), actor).scalar();
      candidates.add({actor, distance, distance <= m_lockTargetPriorityDis});
    } else {
      const float centred = GetCameraToActorDotCameraForward(*actor);
      // The dot product lies between -1 and 1, so adding 2 keeps the divisor positive. The score
      // falls toward the middle (1 gives 0.33, 0 gives 0.5, -1 gives 1), and both modes can sort
      // ascending.
      candidates.add({actor, 1 / (centred + 2), centred >= m_lockTargetPriorityRotate});
    }
  }
  // One candidate within the priority range shuts out those beyond it, even if it has already come
  // in this round.
  if (std::ranges::any_of(candidates, &Candidate::hasPriority))
    candidates.removeIf(std::not_fn(&Candidate::hasPriority));
  candidates.sort([](const Candidate& a, const Candidate& b) { return a.score < b.score; });

  for (const Candidate& candidate : candidates) {
    if (!m_chooseTargetList.contains(candidate.actor->m_SerialID)) return candidate.actor;
  }
  if (candidates.empty() || !releaseMode) return nullptr;
  ClearChooseTargetList();
  return candidates[0].actor;
}

float FightLockTargetHelper::GetCameraToActorDotCameraForward(SceneActor& actor) {
  const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans;
  if (!camera) return -1;
  const auto seenFrom = [&](const Vector3& place) {
    return Vector3::dot(camera->forward(), directionOnGround(place, actor.GetViewPosition()));
  };
  // A monster level with the hero or behind him, as the camera looks, keeps this value of 0 or
  // less. Otherwise one standing between camera and hero could rank as centred.
  if (const SceneActor* hero = Fight::Hero()) {
    if (const float behindHero = seenFrom(hero->GetViewPosition()); behindHero <= 0) return behindHero;
  }
  return seenFrom(camera->position());
}

bool FightLockTargetHelper::JudgeIsInOutOfFight(SceneActor* actor, bool bLock) const {
  SceneActor* hero = Fight::Hero();
  if (!hero || !actor || !actor->IsInSight() || !actor->GetMonsterData()) return true;
  if (!Fight::HasHealth(actor) && !isOnMap(MapKind::BATTLEPVP, MapKind::WHEELWAR, MapKind::GUILD_GBK3v3)) return true;
  if (!Fight::Actors().CheckIsEnemy(actor)) return true;

  // The limits differ at the edge: a locked target is out at exactly m_outOfFightDis, a new one
  // still in at exactly the reach.
  const VInt distance = ActorBehaviorTools::GetDisToTarget(actor, hero);
  if (bLock) return distance >= actor->GetMonsterData()->m_outOfFightDis;
  const float reach = Fight::Map().m_useHighAngleView ? m_lockTargetUnlockDisHighAngleView : m_lockTargetUnlockDis;
  return distance.scalar() > reach && !(isOnMap(MapKind::FUBEN_TEACH) && CSCallLua::FuBenTeachSys_CheckIsLockFuben());
}

}  // namespace brelm
