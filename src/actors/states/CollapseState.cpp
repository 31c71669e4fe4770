#include "actors/states/CollapseState.h"

#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorTools.h"
#include "core/events/EventSys.h"
#include "core/time/TimerSys.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "math/random/RandomMgr.h"
#include "schema/map/map_file.h"
#include "schema/tables/monsters.h"
#include "view/audio/AudioSys.h"

namespace brelm {

void CollapseState::Destroy() {
  m_isCollapse = false;
  m_collapsePos = VInt3::zero;
}

void CollapseState::EnterState(BaseState*, const IStateEvent&) {
  const SceneActor* owner = m_Owner();
  if (!HandleNav()) CollapseEnd();
  const Ptr<MonsterData>& monster = owner->GetMonsterData();
  if (!owner->m_reqMapItem || !owner->m_reqMapItem->m_needAudio || !monster || !monster->resMonsterSoundData) return;
  const std::string cry = monster->resMonsterSoundData->runawayVoise;
  if (!cry.empty()) AudioSys::Instance()->PlayEffect(cry, owner->GetPosition());
}

/// False on a map with nowhere to run to.
bool CollapseState::HandleNav() {
  SceneActor* owner = m_Owner();
  if (m_collapsePos == VInt3::zero) {
    const auto* points = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_CollapsePoint);
    if (!points || points->empty()) return false;
    m_collapsePos = VInt3(vectorOf((*points)[RandomMgr::Instance()->GetRandom(0, points->count(), true)]->m_position));
  }
  m_isCollapse = true;
  owner->HandleAIEvent(false);
  ActorBehaviorTools::SetNavState(owner, m_collapsePos, EMoveType::Collapse, VInt::zero,
                                  Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT, SceneNavType::AutoFight);
  owner->HandleCollapse();
  return true;
}

void CollapseState::HandleNavEnd(bool isSuccess, SceneActor* actor) {
  if (!m_isCollapse || actor != m_Owner()) return;
  if (isSuccess) return CollapseEnd();
  const auto retry = [this](int) {
    if (m_isCollapse && !HandleNav()) CollapseEnd();
  };
  TimerSys::Instance()->AddFrameEvtByLeftFrame(weakly(this, retry), 1);
}

void CollapseState::CollapseEnd() {
  Destroy();
  m_Owner()->ClearAttack();
  GameActorMgrHelper::Instance()->Destroy(m_Owner()->m_SerialID);
  EventSys::AddEventNow(EEventType::CheckTimerNextMoster);
}

}  // namespace brelm
