/*
 * Runs the step that decides which actors around the hero are displayed. A normal step first sorts
 * actors that are not in view into the ready lists by distance, then drops those in view that no
 * longer qualify, then admits ready ones that pass the check with the camera angle. When the
 * budget is full, a newcomer gets in only by pushing somebody else back to ready. Squared
 * distances and the view type stored on an actor carry results from one pass to the next.
 */
#include "battle/display/SinglePlayerShowActorRule.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/kinds/NPCActor.h"
#include "battle/Fight.h"

namespace brelm {

void SinglePlayerShowActorRule::Update() {
  const ELevelStateType level = Fight::Level();
  if (!Fight::Hero() || level == ELevelStateType::Level_Complete || level == ELevelStateType::Level_WaitAccount) return;
  const bool isPaused = ActorViewSightContainer::Shared().m_pauseRefreshView;
  // The ready lists are refreshed first in either case. A paused view skips the monsters there,
  // and goes on to the in-view pass only if another kind of actor has newly become ready;
  // otherwise just the distances are renewed.
  UpdateReadyViewActor(!isPaused) || !isPaused ? UpdateInViewActors() : RefreshToHeroDistance();
  CheckNeedPrefetchResource();
}

void SinglePlayerShowActorRule::Clear() {
  ShowActorBaseRule::Clear();
  m_normalMonsterTestLowProtect = false;
  m_normalMonsterTestLowCount = 0;
}

// ---- Who can be seen

float SinglePlayerShowActorRule::GetSightRadiusByActor(const BaseSceneActor& actor) const {
  const float range = actor.DisplayRange();
  return range != 0 ? range : (*m_Policies)[actor.GetSceneActorType()]->m_SightRadiusSQ;
}

ActorViewType SinglePlayerShowActorRule::CheckViewAngle(const BaseSceneActor& actor) const {
  const Vector3 offset = actor.GetViewPosition() - m_tempCameraVec;
  // An offset of zero has no direction from which an angle could be taken.
  if (offset == Vector3::zero) return ActorViewType::InSightButNotInView;
  const float angle = AngleFromCamera(offset);
  return angle > m_sectorViewAngle ? ActorViewType::NotInSight : CheckViewHeightAngle(offset.y, angle);
}

ActorViewType SinglePlayerShowActorRule::CheckCanEnterView(const BaseSceneActor& actor, bool useNormalMonsterTest,
                                                           bool withAngle) const {
  const bool isNear = actor.m_DistHeroSq < GetSightRadiusByActor(actor);
  const bool isInSector = actor.m_DistHeroSq < m_sectorViewRadiusInCurrentScene;
  const auto* npc = useNormalMonsterTest ? dynamic_cast<const NPCActor*>(&actor) : nullptr;
  // A normal monster under the test gets in here only if it may not be removed from view; the
  // others, however near, go on to the checks below.
  if (npc && npc->CheckIsNormalMonster() ? !actor.canRemoveFromView : isNear) return ActorViewType::InSight;
  if (isInSector) return withAngle ? CheckViewAngle(actor) : ActorViewType::InSight;
  return isNear ? CheckViewAngle(actor) : ActorViewType::NotInSight;
}

bool SinglePlayerShowActorRule::CheckCanEnterViewOnNotInView(BaseSceneActor* actor) {
  return CheckCanEnterView(*actor, true, true) > ActorViewType::InSightButNotInView;
}

bool SinglePlayerShowActorRule::CheckCanEnterViewAndUpdateActorViewType(BaseSceneActor& actor, bool useTest,
                                                                        bool withAngle) const {
  actor.viewType = CheckCanEnterView(actor, useTest, withAngle);
  return actor.viewType > ActorViewType::InSightButNotInView;
}

bool SinglePlayerShowActorRule::CheckCanRemoveActor(const BaseSceneActor& actor) const {
  return CheckCanOutSightRemove(actor) && actor.CanDestoryOnlyGb(false) && !actor.IsNeedNavPath();
}

// Without a crowd the first 60 steps still use the test while the count climbs to 60; the next one
// suspends it and sets the count to 300. From then on only crowded steps count down, so 300 of
// them must pass, not necessarily in a row, before the test can return.
bool SinglePlayerShowActorRule::GetUseNormalMonsterTestState(int inViewCount) {
  constexpr int kStepsToComeBack = 5;
  bool& isSuspended = m_normalMonsterTestLowProtect;
  int& steps = m_normalMonsterTestLowCount;
  const bool isCrowded = inViewCount >= USE_NORMAL_MONSTER_TEST_PARAM;
  if (isSuspended) {
    if (isCrowded && --steps <= 0) {
      // The test stays off while everyone fits: with a budget of 120, 70 in view and 30 ready need
      // no filter, and the question comes up again after 60 more crowded steps.
      isSuspended = inViewCount + GetReadyViewActorsNum() <= m_maxShowActorNum;
      if (isSuspended) steps = NORMAL_MONSTER_TEST_LOW_FRAME_MAX;
    }
    return false;
  }
  if (isCrowded || steps < NORMAL_MONSTER_TEST_LOW_FRAME_MAX) {
    steps = isCrowded ? 0 : steps + 1;
    return true;
  }
  steps *= kStepsToComeBack;
  isSuspended = true;
  return false;
}

// ---- Who is ready

bool SinglePlayerShowActorRule::UpdateReadyViewActor(bool withMonsters) {
  const Vector3 viewer = Fight::Actors().GetControlActorViewPos();
  bool hasNew = false;
  for (const EnumActorViewType type : kLowestFirst) {
    const Actors& all = (*m_ViewTypedActors)[type];
    if (type != MONSTER_TYPE_VALUE) {
      hasNew |= RefreshReadyViewActor(all, type, viewer);
    } else if (withMonsters) {
      hasNew |=
          RefreshReadyViewActor(NextWindow(all, m_monsterViewTypedStart, MAX_UPDATE_READY_VIEW_NUM), type, viewer);
    }
  }
  return hasNew;
}

bool SinglePlayerShowActorRule::RefreshReadyViewActor(const Actors& actors, EnumActorViewType type,
                                                      const Vector3& viewer) {
  bool hasNew = false;
  for (BaseSceneActor* actor : walk(actors)) {
    // Nobody here is a candidate for the ready list. The passes over the in-view lists measure the
    // distance again before they use it.
    if (actor->ActorIsInViewList() || actor->m_isHero()) {
      actor->m_DistHeroSq = 0;
      continue;
    }
    actor->RefreshDistSign(viewer);
    // Neither the test nor the angle applies here, so an actor behind the camera can be ready and
    // come in once the camera turns.
    if (CheckCanEnterView(*actor, false, false) == ActorViewType::NotInSight) {
      ReadyViewActorsRemove(type, actor);
    } else {
      hasNew |= ReadyViewActorsAdd(type, actor);
    }
  }
  return hasNew;
}

void SinglePlayerShowActorRule::RefreshToHeroDistance() {
  const Vector3 viewer = Fight::Actors().GetControlActorViewPos();
  for (const Actors& actors : *m_InViewActors) {
    for (BaseSceneActor* actor : walk(actors)) actor->RefreshDistSign(viewer);
  }
}

// ---- The normal step

void SinglePlayerShowActorRule::UpdateInViewActorsHandle(int inViewCount) {
  const bool useTest = GetUseNormalMonsterTestState(inViewCount);
  const Vector3 viewer = Fight::Actors().GetControlActorViewPos();
  // Leaving comes first, so the places it frees count as room for the newcomers.
  RemoveInViewActors(useTest, viewer);
  AddActorsToInViewActors(UpdateReadyToAddList(useTest), viewer);
}

void SinglePlayerShowActorRule::RemoveInViewActors(bool useTest, const Vector3& viewer) {
  ActorViewLists leaving;
  int left = ADD_OR_REMOVE_NUM_PER_FRAME;
  for (const EnumActorViewType type : kLowestFirst) {
    for (BaseSceneActor* actor : walk(InView(type))) {
      actor->RefreshDistSign(viewer);
      // The angle matters for leaving only while the test is on; otherwise turning the camera
      // drops nobody. The check stands first because it renews the view type even when the ten
      // removals of this step are used up.
      if (!CheckCanEnterViewAndUpdateActorViewType(*actor, useTest, useTest) && left > 0 &&
          CheckCanRemoveActor(*actor)) {
        leaving[type].add(actor);
        --left;
      } else {
        UpdateActorShowStateHandle(*actor, viewer);
      }
    }
  }
  // Removal runs other code that may change the lists, so it waits until the walk is over.
  RemoveAll(leaving);
}

void SinglePlayerShowActorRule::RemoveAll(const ActorViewLists& leaving) {
  for (const EnumActorViewType type : kHighestFirst) {
    for (BaseSceneActor* actor : leaving[type]) ActorRemoveFromViewAndDestory(type, actor);
  }
}

ActorViewLists SinglePlayerShowActorRule::UpdateReadyToAddList(bool useTest) {
  ActorViewLists candidates;
  for (const EnumActorViewType type : kLowestFirst) {
    const Actors& ready = (*m_readyViewActors)[type];
    candidates[type] =
        type == MONSTER_TYPE_VALUE ? NextWindow(ready, m_monsterReadyStart, MAX_UPDATE_READY_NUM_IN_VIEW) : ready;
    candidates[type].removeIf(
        [&](BaseSceneActor* actor) { return !CheckCanEnterViewAndUpdateActorViewType(*actor, useTest, true); });
  }
  return candidates;
}

void SinglePlayerShowActorRule::AddActorsToInViewActors(const ActorViewLists& candidates, const Vector3& viewer) {
  // With a budget of 120 and 117 in view, three candidates come in freely, the most important
  // types first; from the fourth on, somebody has to make way.
  int free = m_maxShowActorNum - GetInViewActorsNum(), left = ADD_OR_REMOVE_NUM_PER_FRAME;
  for (const EnumActorViewType type : kHighestFirst) {
    for (BaseSceneActor* candidate : candidates[type]) {
      if (!candidate->ActorIsInReadyList()) continue;
      bool isExchange = false;
      if (free > 0) {
        --free;
      } else if (type == MONSTER_TYPE_VALUE) {
        if (!MakeRoomForMonster(*candidate)) continue;
        isExchange = true;
      } else if (!MakeRoomBelow(type)) {
        continue;
      }
      ActorAddToViewAndInSight(type, candidate);
      UpdateActorShowStateHandle(*candidate, viewer);
      if (--left < 1) return;
      // One a step. Who comes takes the place that was freed for it: a farther one would have to leave again.
      if (isExchange) break;
    }
  }
}

// ---- A full budget

bool SinglePlayerShowActorRule::MakeRoomForMonster(const BaseSceneActor& candidate) {
  const Ptr<MonsterData>& data = candidate.GetMonsterData();
  // Who is seen from afar need not be before the camera.
  const bool mayAsk = candidate.viewType == ActorViewType::InView || !data || !data->NeedAsyncLoad();
  return mayAsk && RemoveMonsterFromViewByDistance(candidate);
}

bool SinglePlayerShowActorRule::MakeRoomBelow(EnumActorViewType type) {
  // The search ends at the latest at the type itself, so it never takes from an equal or higher
  // type. An elite that finds no collections but some monsters in view displaces a monster.
  const auto lesser =
      std::ranges::find_if(kLowestFirst, [&](EnumActorViewType one) { return one == type || !InView(one).empty(); });
  if (*lesser == type) return false;
  RemoveFromViewOnPriorityExchange(*lesser);
  return true;
}

void SinglePlayerShowActorRule::RemoveFromViewOnPriorityExchange(EnumActorViewType type) {
  BaseSceneActor* taken = nullptr;
  for (BaseSceneActor* actor : InView(type)) {
    if (!taken || actor->m_DistHeroSq > taken->m_DistHeroSq) taken = actor;
    // The first removable actor that is out of view and more than 7 m away ends the search, and is
    // taken if its display can go; failing that, the farthest one met so far goes. The caller
    // passes a type with somebody in view, so there is one to take.
    const bool isUnseen = actor->viewType == ActorViewType::InSightButNotInView && actor->m_DistHeroSq > m_sectorMaxDis;
    if (!isUnseen || !CheckCanOutSightRemove(*actor)) continue;
    if (actor->CanDestoryOnlyGb(false)) taken = actor;
    break;
  }
  SendBackToReady(type, taken);
}

bool SinglePlayerShowActorRule::RemoveMonsterFromViewByDistance(const BaseSceneActor& candidate) {
  BaseSceneActor* farthest = nullptr;
  // A tenth of the way: two who are as far as each other would take turns with every step that one of them makes.
  constexpr float kClearlyFarther = 1.1f * 1.1f;
  // A candidate at 10 m has 100, so a monster must stand beyond 121, or 11 m. One at 2 m would
  // give 4.84, but the floor of 49 keeps monsters within 7 m in place.
  float distance = std::max(candidate.m_DistHeroSq * kClearlyFarther, m_sectorMaxDis);
  for (BaseSceneActor* monster : InView(MONSTER_TYPE_VALUE)) {
    if (monster->m_DistHeroSq <= distance || !CheckCanOutSightRemove(*monster)) continue;
    farthest = monster;
    distance = monster->m_DistHeroSq;
  }
  if (farthest) SendBackToReady(MONSTER_TYPE_VALUE, farthest);
  return farthest;
}

void SinglePlayerShowActorRule::SendBackToReady(EnumActorViewType type, BaseSceneActor* actor) {
  // Hiding may destroy the actor, and only one that still exists may go back to the ready list.
  const LifePtr<BaseSceneActor> stillThere = actor;
  if (ActorRemoveFromViewAndDestory(type, actor) && stillThere) ReadyViewActorsAdd(type, actor);
}

void SinglePlayerShowActorRule::HandleMoreViewActor(int inViewCount) {
  const Vector3 viewer = Fight::Actors().GetControlActorViewPos();
  ActorViewLists leaving;
  // 125 in view with a budget of 120 make an excess of 5, taken from the lowest type first and
  // within it from the farthest. Actors that must stay are passed over, and nearer ones or the
  // next type make up for them.
  int excess = inViewCount - m_maxShowActorNum;
  for (const EnumActorViewType type : kLowestFirst) {
    if (excess < 1) break;
    Actors& actors = InView(type);
    for (BaseSceneActor* actor : walk(actors)) actor->RefreshDistSign(viewer);
    actors.sort([](const BaseSceneActor* a, const BaseSceneActor* b) { return a->m_DistHeroSq > b->m_DistHeroSq; });
    for (BaseSceneActor* actor : actors) {
      if (!CheckCanRemoveActor(*actor)) continue;
      leaving[type].add(actor);
      if (--excess < 1) break;
    }
  }
  RemoveAll(leaving);
}

}  // namespace brelm
