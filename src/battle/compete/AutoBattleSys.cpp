#include "battle/compete/AutoBattleSys.h"
#include "actors/LockStepRoles.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/settings/ConstantsData.h"
#include "core/time/OwnHand.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/WindowCalls.h"
#include "schema/tables/maps.h"

namespace brelm {

namespace {

constexpr int kPauseAfterMove = 2008143, kPauseAfterSkill = 2008144;
constexpr int kAutoBattleFunction = 9000;

/// The numbers are parted by the full-width comma; without any, all are allowed.
bool allowsDifficulty(const std::string& list, int difficulty) {
  return list.empty() || std::ranges::any_of(splitText(list, "，"), [&](const std::string& piece) {
           return Fight::Parse<int>(piece) == difficulty;
         });
}

/// The AI that plays for an absent player runs on all clients: his own must not switch it off while it catches up.
bool isHosted(const SceneActor& actor) {
  const auto* card = dynamic_cast<const CardActor*>(&actor);
  return card && BattleContextMgr::Instance()->CheckIsOffLineHostingPlayer(card->Rid());
}

}  // namespace

void AutoBattleSys::Init() {
  AutoBattleInterval_Move = ConstantsData::GetThousandthsVInt(kPauseAfterMove);
  AutoBattleInterval_Skill = ConstantsData::GetThousandthsVInt(kPauseAfterSkill);
  EventSys::AddHandler(EEventType::Dungeon_End, bind(this, &AutoBattleSys::HandleDungeonEnd));
}

void AutoBattleSys::Release() {
  EventSys::RemoveHander(this);
  IsAutoState = CanAutoState = false;
  AIStateCache = {};
}

void AutoBattleSys::ResetState() {
  m_nextAutoTime = VInt::negativeOne;
  IsAutoState = CanAutoState = false;
  _activeDisOffset = VInt::zero;
}

void AutoBattleSys::HandleSetCanAutoBattle() {
  IsAutoState = CanAutoState = false;
  if (!CSCallLua::CheckFunctionOpenById(kAutoBattleFunction)) return;
  const auto row = Fight::Row<ResAutoBattleList>(Fight::Map().m_currentMapId);
  if (!row) return;
  _activeDisOffset = VInt(row->Aiview * 0.001f);
  CanAutoState = allowsDifficulty(row->difficulty, Fight::Map().m_currentMapDiff);
}

void AutoBattleSys::SetAutoState() const {
  SceneActor* hero = Fight::Hero();
  if (!hero || isHosted(*hero)) return;
  const OwnHand player;
  if (!IsAutoState) ActorBehaviorTools::SetIdleState(hero);
  hero->HandleAIEvent(IsAutoState);
}

void AutoBattleSys::OpenAutoState(bool open) {
  if (std::exchange(IsAutoState, open) != open) SetAutoState();
}

bool AutoBattleSys::IsSteeredByHand(const SceneActor& actor) {
  return LockStepRoles::IsHeroHere(&actor) && !Instance()->IsAutoState;
}

void AutoBattleSys::ChangeAutoBattleState(bool state) {
  m_nextAutoTime = VInt::negativeOne;
  OpenAutoState(state);
}

void AutoBattleSys::HandlePlayerInput(bool moveInput) {
  if (!CanAutoState || (!IsAutoState && m_nextAutoTime < VInt::zero)) return;
  m_nextAutoTime = Fight::Time() + (moveInput ? AutoBattleInterval_Move : AutoBattleInterval_Skill);
  OpenAutoState(false);
  EventSys::AddEvent(EEventType::ChangeAutoBattleState, box(false));
}

void AutoBattleSys::Update() {
  if (!CanAutoState || IsAutoState || m_nextAutoTime <= VInt::zero || Fight::Time() < m_nextAutoTime) return;
  ChangeAutoBattleState(true);
  EventSys::AddEvent(EEventType::ChangeAutoBattleState, box(true));
}

void AutoBattleSys::ActorEnterOrLeave(CardActor* card, bool enter) {
  const SharedLogic::ForTheView onlyHere;
  if (!CanAutoState || !card || !card->m_isMyCard || isHosted(*card)) return;
  if (Fight::Map().m_isMultiActorGame && !card->m_isHero()) return;
  if (enter) return card->HandleAIEvent(IsAutoState, AIStateCache);
  if (!card->behaviorComponent) return;
  AIStateCache = card->behaviorComponent->CurrentAIState();
  card->HandleAIEvent(false);
}

}  // namespace brelm
