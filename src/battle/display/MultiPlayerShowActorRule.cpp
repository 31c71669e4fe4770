#include "battle/display/MultiPlayerShowActorRule.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "engine/base/SharedLogic.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

/// The same for all clients, whatever their quality.
constexpr int kTeamBudget = 80;

BaseSceneActor* takeFirst(List<BaseSceneActor*>& actors) {
  BaseSceneActor* first = actors[0];
  actors.removeAt(0);
  return first;
}

}  // namespace

void MultiPlayerShowActorRule::UpdateQualitySetHandle() {
  m_maxShowActorNum = kTeamBudget;
  m_sectorViewRadiusInCurrentScene = m_sectorViewRadius;
}

void MultiPlayerShowActorRule::Clear() {
  ShowActorBaseRule::Clear();
  m_playerArray.clear();
  m_monsterReadyViewDic.clear();
}

void MultiPlayerShowActorRule::AddPlayer(BaseSceneActor* actor) {
  const auto* card = dynamic_cast<const CardActor*>(actor);
  const int64_t rid = card ? card->Rid() : 0, id = actor->m_uniqueID;
  // His reserve sees nothing before it takes over.
  if (rid > 0 && std::ranges::any_of(m_playerArray, [&](const Player& player) {
        return player.rid == rid && player.uniqueID != id;
      }))
    return;
  const auto place = std::ranges::lower_bound(m_playerArray, id, {}, &Player::uniqueID);
  const int count = m_playerArray.count(), index = static_cast<int>(place - m_playerArray.begin());
  const bool isFull = count >= m_playerNum, isKnown = index < count && place->uniqueID == id;
  if (!isFull && !isKnown) return m_playerArray.insertAt(index, {actor, rid, id, count, actor->GetLogicPosition()});
  Log::error(concat("======>>>>>  MultiPlayerShowActorRule.AddPlayerAndSort   isOverMaxPlayer = ",
                    isFull ? "True" : "False", " :  maxPlayerNum = ", m_playerNum, "   m_currentPlayerNum = ", count,
                    "      actorIsExist = ", isKnown ? "True" : "False", "  index = ", isKnown ? index : -1,
                    "    m_uniqueID = ", id));
}

// ---- Who sees which monster

void MultiPlayerShowActorRule::CountSeen(Viewers viewers, int change) {
  for (Player& player : m_playerArray) player.seenMonsters += viewers[player.bit] ? change : 0;
}

bool MultiPlayerShowActorRule::InViewActorsAdd(EnumActorViewType type, BaseSceneActor* actor) {
  if (!AddActorToInViewActors(type, actor)) return false;
  if (type == MONSTER_TYPE_VALUE) CountSeen(ViewersOf(*actor), 1);
  return true;
}

bool MultiPlayerShowActorRule::RemoveActorFromInViewAndReady(EnumActorViewType type, BaseSceneActor* actor) {
  if (type == MONSTER_TYPE_VALUE) {
    if (actor->ActorIsInViewList()) CountSeen(ViewersOf(*actor), -1);
    m_monsterReadyViewDic.remove(actor->m_uniqueID);
  }
  return ShowActorBaseRule::RemoveActorFromInViewAndReady(type, actor);
}

const MultiPlayerShowActorRule::MonsterInViewData* MultiPlayerShowActorRule::RefreshMonsterInViewData(
    BaseSceneActor& monster, bool updateCounts) {
  MonsterInViewData now;
  for (const Player& player : m_playerArray) {
    const VInt distance = monster.RefreshLogicDistHeroSqLogic(player.position);
    now.m_viewFlag[player.bit] = monster.m_DistHeroSq < m_sectorViewRadiusInCurrentScene;
    now.isClose |= distance <= VInt(m_sectorMaxDis);
  }
  if (auto* one = dynamic_cast<SceneActor*>(&monster)) one->ResetLastHeroDistSignFrame();
  if (updateCounts) {
    CountSeen(ViewersOf(monster), -1);
    CountSeen(now.m_viewFlag, 1);
  }
  if (now.m_viewFlag.any()) return &(m_monsterReadyViewDic[monster.m_uniqueID] = now);
  m_monsterReadyViewDic.remove(monster.m_uniqueID);
  return nullptr;
}

// ---- A step

void MultiPlayerShowActorRule::Update() {
  if (m_playerArray.empty()) return;
  for (Player& player : m_playerArray) {
    if (CardActor* card = player.rid > 0 ? BattleTeamMgr::Instance()->GetMainCard(player.rid) : nullptr)
      player.actor = card;
    if (player.actor) player.position = player.actor->GetLogicPosition();
  }
  RefreshShowActors();
  UpdateInViewActors();
  if (GetInViewActorsNum() > m_maxShowActorNum) PrefetchResource();
}

void MultiPlayerShowActorRule::RefreshShowActors() {
  for (const EnumActorViewType type : kLowestFirst) {
    const Actors& all = (*m_ViewTypedActors)[type];
    const bool areMonsters = type == MONSTER_TYPE_VALUE;
    const Actors window = areMonsters ? NextWindow(all, m_monsterViewTypedStart, MAX_UPDATE_READY_VIEW_NUM) : Actors();
    for (BaseSceneActor* actor : walk(areMonsters ? window : all)) {
      if (actor->ActorIsInViewList()) {
        actor->m_DistHeroSq = 0;
      } else if (!areMonsters) {
        ActorAddToViewAndInSight(type, actor);
      } else {
        RefreshMonsterInViewData(*actor, false) ? ReadyViewActorsAdd(type, actor) : ReadyViewActorsRemove(type, actor);
      }
    }
  }
}

MultiPlayerShowActorRule::Spare MultiPlayerShowActorRule::UpdateCanRemoveActors() {
  Spare spare;
  for (BaseSceneActor* monster : InView(MONSTER_TYPE_VALUE)) {
    const MonsterInViewData* view = RefreshMonsterInViewData(*monster, true);
    const auto& data = monster->GetMonsterData();
    if (!view) {
      spare.unseen.add(monster);
    } else if (!view->isClose && (!data || data->m_currentHPVint() == data->m_maxHP())) {
      spare.unhurt.add(monster);
    }
  }
  return spare;
}

bool MultiPlayerShowActorRule::TakeOutOfView(BaseSceneActor* monster) {
  if (monster->ActorIsInViewList()) CountSeen(ViewersOf(*monster), -1);
  return ActorRemoveFromViewAndDestory(MONSTER_TYPE_VALUE, monster);
}

int MultiPlayerShowActorRule::RemoveOutViewActorsFromInViewActors(Actors& monsters, int most) {
  int removed = 0;
  for (BaseSceneActor* monster : monsters) {
    if (removed < most && CheckCanOutSightRemove(*monster)) removed += TakeOutOfView(monster);
  }
  monsters.removeIf([](const BaseSceneActor* monster) { return !monster->ActorIsInViewList(); });
  return removed;
}

void MultiPlayerShowActorRule::HandleMoreViewActor(int inViewCount) {
  Spare spare = UpdateCanRemoveActors();
  int excess = inViewCount - m_maxShowActorNum;
  excess -= RemoveOutViewActorsFromInViewActors(spare.unseen, excess);
  RemoveOutViewActorsFromInViewActors(spare.unhurt, excess);
}

void MultiPlayerShowActorRule::UpdateInViewActorsHandle(int inViewCount) {
  Spare spare = UpdateCanRemoveActors();
  const int removed = RemoveOutViewActorsFromInViewActors(spare.unseen, ADD_OR_REMOVE_NUM_PER_FRAME);
  AddActorsToInViewActors(spare, inViewCount - removed);
  if (const SharedLogic::ForTheView onlySeen; const SceneActor* followed = FollowCamera::Shared().m_followActor)
    RefreshActorsShowState(followed->GetViewPosition());
}

void MultiPlayerShowActorRule::AddActorsToInViewActors(Spare& spare, int inViewCount) {
  const int share = (inViewCount - InView(MONSTER_TYPE_VALUE).count()) / m_playerArray.count();
  int free = m_maxShowActorNum - inViewCount, left = ADD_OR_REMOVE_NUM_PER_FRAME;
  for (BaseSceneActor* candidate :
       NextWindow((*m_readyViewActors)[MONSTER_TYPE_VALUE], m_monsterReadyStart, MAX_UPDATE_READY_NUM_IN_VIEW)) {
    if (!candidate->ActorIsInReadyList()) continue;
    if (free > 0) {
      --free;
    } else {
      const LifePtr<BaseSceneActor> replaced = ChooseReplaced(spare, *candidate, share);
      if (!replaced || !TakeOutOfView(replaced)) return;
      if (replaced) ReadyViewActorsAdd(MONSTER_TYPE_VALUE, replaced);
    }
    ActorAddToViewAndInSight(MONSTER_TYPE_VALUE, candidate);
    if (--left < 1) return;
  }
}

BaseSceneActor* MultiPlayerShowActorRule::ChooseReplaced(Spare& spare, const BaseSceneActor& candidate,
                                                         int share) const {
  if (!spare.unseen.empty()) return takeFirst(spare.unseen);
  Viewers belowShare;
  for (const Player& player : m_playerArray) belowShare[player.bit] = player.seenMonsters < share;
  if ((ViewersOf(candidate) & belowShare).none()) return nullptr;
  while (!spare.unhurt.empty()) {
    if (BaseSceneActor* monster = takeFirst(spare.unhurt); (ViewersOf(*monster) & belowShare).none()) return monster;
  }
  return nullptr;
}

// ---- What this client draws of them

void MultiPlayerShowActorRule::RefreshActorsShowState(const Vector3& viewer) {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  for (const EnumActorViewType type : kLowestFirst) {
    for (BaseSceneActor* actor : walk(InView(type))) {
      if (auto* one = dynamic_cast<SceneActor*>(actor)) one->ResetLastHeroDistSignFrame();
      actor->RefreshDistSign(viewer);
      const bool mayShow =
          actor->GetSceneActorType() == ActorType::Player || actor->m_DistHeroSq < m_sectorViewRadiusInCurrentScene;
      mayShow ? UpdateActorShowStateHandle(*actor, viewer) : SetActorHide(*actor);
    }
  }
}

void MultiPlayerShowActorRule::UpdateActorShowStateHandle(BaseSceneActor& actor, const Vector3& viewer) {
  CheckViewAngleInSight(actor, viewer) == ActorViewType::InView ? actor.SetActorHide(true) : SetActorHide(actor);
}

}  // namespace brelm
