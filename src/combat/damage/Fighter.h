#pragma once
#include <initializer_list>

#include "actors/components/EActorControllState.h"
#include "actors/data/MonsterTypeEnum.h"
#include "math/VInt.h"

namespace brelm {

class BaseSceneActor;
class CCombo;
class CDamageInfo;
class CardActor;
class NPCActor;
class SceneActor;

/// The questions that blows and buffs ask about an actor again and again. Every one of them takes none, and answers it
/// with no.
namespace Fighter {

CardActor* AsCard(BaseSceneActor* actor);
NPCActor* AsNpc(BaseSceneActor* actor);
/// This and the next two: for what he alone sees or has counted; see LockStepRoles::IsHeroHere.
bool IsHero(const BaseSceneActor* actor);
/// The hero, or another card of the local player.
bool IsMine(const BaseSceneActor* actor);
/// The same as a card.
CardActor* AsMyCard(BaseSceneActor* actor);
/// The id by which all clients of the battle know the actor. Serial ids are each client's own.
int64_t SharedID(const BaseSceneActor& actor);
int QualityOf(const BaseSceneActor* actor);
bool IsEnemyBoss(const BaseSceneActor* actor);
bool IsOfType(const BaseSceneActor* actor, std::initializer_list<MonsterTypeEnum> types);
int ShapeOf(const SceneActor* actor);

/// Rounded, halves to even, without the detour through a float.
int64_t WholePoints(VInt value);
/// In whole points, exact at any size; 0 without creature data.
int64_t Health(const BaseSceneActor* actor);
bool IsInvincible(const SceneActor* actor);
bool IsUnder(const SceneActor* actor, EActorControllState control);
/// The level of the blow and the attacker's bonus stay below the victim's super armour.
bool ArmourHolds(const SceneActor* attacker, const CDamageInfo& damage, const SceneActor* victim);
bool IsInState(const SceneActor* actor, int stateType);
/// None outside the skill state.
Ptr<CCombo> CurrentCombo(const SceneActor* actor);
bool IsRiding(const BaseSceneActor* actor);
bool IsDriving(const BaseSceneActor* actor);
bool WantsPopups(const SceneActor* actor);

/// With no source the buff counts as the carrier's own. Ids below 1 are ignored.
void AddBuff(SceneActor* carrier, int buffId, SceneActor* source = nullptr);

}  // namespace Fighter

}  // namespace brelm
