#include "actors/states/PoseStates.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/PvpCalls.h"
#include "lua/interface/WrapSys.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {
namespace {

/// What `Dungeon_End` tells.
constexpr int kDungeonWon = 0, kDungeonLost = 1, kVictoryPoseOver = 2;
constexpr float kEntranceOver = 0.99f;

bool isHeroOfDungeon(const SceneActor* actor) {
  return CFightInfoSys::Instance()->getFightType() == FightType::TYPE_Fuben && LockStepRoles::IsHeroHere(actor);
}

}  // namespace

// ---- Appear

void AppearState::EnterState(BaseState* preState, const IStateEvent&) {
  if (OwnerAnimation() && preState != this) OwnerAnimation()->PlayAppear(1);
}

bool AppearState::IsStateEnded(VInt) {
  if (!OwnerAnimation()) return false;
  const Ptr<AnimationContext>& body = OwnerAnimation()->m_AnimationContext();
  return body->GetNormalizedTime() >= kEntranceOver && body->m_currentStateName == "appear";
}

// ---- Victory

void VictoryState::EnterState(BaseState* preState, const IStateEvent&) {
  m_isFinish = false;
  WrapSys::PostprocessToggleDOF(true);
  if (const Ptr<SceneObject> podium = SceneObject::find("victorydian")) {
    m_Owner()->moveComponent->PositionComponent->SetPostion(podium->transform()->position(), true);
  }
  if (OwnerAnimation() && preState != this) {
    BrelmWindowMgr::Instance()->SetWindowStatus("PlayUIWindow", false, 0, nullptr, nullptr, false);
    CSCallLua::CloseBattleUI();
  }
  if (LockStepRoles::IsHeroHere(m_Owner())) ReportVictory();
}

void VictoryState::ReportVictory() {
  const FightType fight = CFightInfoSys::Instance()->getFightType();
  switch (fight) {
    case FightType::TYPE_Fuben:
      EventSys::AddEvent(EEventType::Dungeon_End, box(kDungeonWon));
      break;
    case FightType::TYPE_ExperienceFight:
      EventSys::AddEvent(EEventType::ExperienceFight_End, box(0));
      break;
    case FightType::TYPE_SevenDay:
      EventSys::AddEvent(EEventType::SEVENDAY_FINISH, box(0));
      break;
    case FightType::TYPE_DropTreasure:
    case FightType::TYPE_RakaiMettle:
      return EventSys::AddEvent(EEventType::Dungeon_End, box(kDungeonWon));
    default:
      break;
  }
  if (CacheLuaVariable::GetMapTypeState(MapKind::BAIHUA)) EventSys::AddEvent(EEventType::ChallengeEnd, box(1));
  if (CacheLuaVariable::GetMapTypeState(MapKind::GREATSECRET)) EventSys::AddEvent(EEventType::ChallengeEnd, box(0));
  if (fight != FightType::TYPE_Greatsecret) EventSys::AddEvent(EEventType::ChallengeEnd, box(1));
}

void VictoryState::Update(float) {
  if (m_isFinish || !OwnerAnimation() || !OwnerAnimation()->m_AnimationContext()->IsStop()) return;
  m_isFinish = true;
  if (isHeroOfDungeon(m_Owner())) EventSys::AddEvent(EEventType::Dungeon_End, box(kVictoryPoseOver));
}

void VictoryState::LeaveState(BaseState*) { WrapSys::PostprocessToggleDOF(false); }

// ---- Fail

void FailState::EnterState(BaseState* preState, const IStateEvent&) {
  if (OwnerAnimation() && preState != this) OwnerAnimation()->PlayFail(1);
  if (isHeroOfDungeon(m_Owner())) EventSys::AddEvent(EEventType::Dungeon_End, box(kDungeonLost));
}

void FailState::HideOwnWeapon(bool hide) { m_Owner()->HandleHideWeaponEvent(hide); }

}  // namespace brelm
