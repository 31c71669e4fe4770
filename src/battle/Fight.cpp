#include "battle/Fight.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "core/states/GameState.h"
#include "engine/scene/Clock.h"
#include "map/MapDatas.h"
#include "map/props/SceneProp.h"
#include "map/props/ScenePropComponent.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {

FightType Fight::Type() { return CFightInfoSys::Instance()->getFightType(); }

ELevelStateType Fight::Level() { return GameState::GetLevelStateType(); }

void Fight::SetLevel(ELevelStateType state) { GameState::SetLevelStateType(state, true); }

Ptr<GamePassState> Fight::State() {
  return Map().m_monsterComponent ? Map().m_monsterComponent->getCurrentState() : nullptr;
}

List<int> Fight::ParseList(std::string_view text) {
  List<int> numbers;
  for (const std::string& piece : splitText(text, ",")) {
    if (const auto number = Parse<int>(piece)) numbers.add(*number);
  }
  return numbers;
}

bool Fight::AreSameIDs(std::string_view first, std::string_view second) {
  const auto these = splitText(first, ","), those = splitText(second, ",");
  if (these.size() != those.size()) return false;
  List<std::optional<int>> ours, theirs;
  for (size_t i = 0; i < these.size(); ++i) {
    if (these[i].empty()) continue;
    ours.add(Parse<int>(these[i]));
    theirs.add(Parse<int>(those[i]));
  }
  return !ours.contains(std::nullopt) && std::ranges::is_permutation(ours, theirs);
}

std::optional<Vector3> Fight::ParseVector(std::string_view text) {
  const auto pieces = splitText(text, ",");
  Vector3 read;
  const bool isRead = pieces.size() == 3 && parseNumber(pieces[0], read.x) && parseNumber(pieces[1], read.y) &&
                      parseNumber(pieces[2], read.z);
  return isRead ? std::optional(read) : std::nullopt;
}

List<Ptr<Object>> Fight::AllProps(PointType type) {
  const auto* props = Map().m_propComponent ? Map().m_propComponent->GetPropList(type) : nullptr;
  return props ? List<Ptr<Object>>(props->begin(), props->end()) : List<Ptr<Object>>();
}

VInt Fight::FrameTime() { return VInt(Clock::delta()); }

int64_t Fight::LocalRid() { return CAccMgr::Instance()->RID; }

void Fight::EnableAI(bool enable) {
  if (const auto& actors = GameActorMgr::InstanceIfExists()) actors->EnableAI = enable;
}

int Fight::MonsterID(const BaseSceneActor* actor) {
  return actor && actor->GetMonsterData() ? actor->GetMonsterData()->m_ID : -1;
}

bool Fight::IsMonster(const BaseSceneActor* actor, int monsterID) {
  return actor && actor->GetMonsterData() && actor->GetMonsterData()->m_ID == monsterID;
}

bool Fight::HasHealth(const BaseSceneActor* actor) {
  return actor && actor->GetCreatureData() && actor->GetCreatureData()->m_currentHP() > 0;
}

bool Fight::IsAlive(const SceneActor* actor) {
  return HasHealth(actor) && actor->StateType != ActorStateType::Dead &&
         actor->GetState() != EnumActorState::EAS_PrepareDestory;
}

int Fight::CountAlive(int monsterID) {
  return static_cast<int>(std::ranges::count_if(Actors().GetActorsByMonsterID(monsterID), &IsAlive));
}

bool Fight::IsInCombineSkill(const SceneActor* actor) {
  return actor && actor->attributeComponent && actor->attributeComponent->IsInCombineSkill;
}

void Fight::SetInvincible(SceneActor* actor, bool isInvincible) {
  if (actor && actor->attributeComponent) actor->attributeComponent->SetIsInvincible(isInvincible);
}

void Fight::SetIgnoreDamage(SceneActor* actor, bool ignores) {
  if (actor && actor->attributeComponent) actor->attributeComponent->IgnoreDamage = ignores;
}

void Fight::SetInputEnabled(SceneActor* actor, bool isEnabled) {
  if (actor && actor->m_ActorController) actor->m_ActorController->m_disableInput = !isEnabled;
}

void Fight::AddBuff(SceneActor* actor, int buffID) {
  if (actor) actor->HandleAddTargetBuff({.m_targetActor = actor, .m_buffId = buffID});
}

void Fight::PutOnGround(SceneActor& actor, VInt3 position) {
  position.y = MapDatas::GetMapHeight(position);
  actor.SetLogicPosition(position, true);
}

void Fight::Place(SceneActor& actor, const VInt3& position, const VInt3& forward) {
  actor.SetLogicPosition(position, true);
  actor.moveComponent->RotationComponent->SetLockStepForward(forward);
  actor.moveComponent->SetForword(forward.vec3());
}

void Fight::GoIdle(SceneActor* actor) {
  if (actor) actor->TryChangeState(IdleEvent::Default());
}

void Fight::ForceDeath(SceneActor* actor) {
  if (!actor) return;
  DeadEvent& event = DeadEvent::Default();
  event.m_isForce = true;
  actor->TryChangeState(event);
}

}  // namespace brelm
