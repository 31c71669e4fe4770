#include "combat/damage/Fighter.h"

#include <algorithm>
#include <initializer_list>

#include "actors/ActorType.h"
#include "actors/BaseSceneActor.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/machines/ActorState.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "math/Integers.h"
#include "math/VInt.h"

namespace brelm {

namespace Fighter {

CardActor* AsCard(BaseSceneActor* actor) {
  return actor && actor->GetSceneActorType() == ActorType::Player ? static_cast<CardActor*>(actor) : nullptr;
}

NPCActor* AsNpc(BaseSceneActor* actor) {
  return actor && actor->GetSceneActorType() == ActorType::NPC ? static_cast<NPCActor*>(actor) : nullptr;
}

bool IsHero(const BaseSceneActor* actor) { return LockStepRoles::IsHeroHere(actor); }

bool IsMine(const BaseSceneActor* actor) { return LockStepRoles::IsOwnHere(actor); }

CardActor* AsMyCard(BaseSceneActor* actor) { return IsMine(actor) ? AsCard(actor) : nullptr; }

int64_t SharedID(const BaseSceneActor& actor) { return LockStep::IsOn() ? actor.m_uniqueID : actor.m_SerialID; }

int QualityOf(const BaseSceneActor* actor) {
  return actor && actor->GetMonsterData() ? actor->GetMonsterData()->m_quality : 0;
}

bool IsEnemyBoss(const BaseSceneActor* actor) {
  return QualityOf(actor) >= Constants::BOSS_MIN_QUALITY && actor->m_isEnemy;
}

bool IsOfType(const BaseSceneActor* actor, std::initializer_list<MonsterTypeEnum> types) {
  return actor && actor->GetMonsterData() && std::ranges::count(types, actor->GetMonsterData()->m_type) > 0;
}

int ShapeOf(const SceneActor* actor) {
  constexpr int kShapeless = 10;
  return actor && actor->GetMonsterData() ? actor->GetMonsterData()->m_shape : kShapeless;
}

int64_t WholePoints(VInt value) { return RoundHalfEven(static_cast<double>(value.i) / VIntConst::Precision); }

int64_t Health(const BaseSceneActor* actor) {
  return actor && actor->GetCreatureData() ? WholePoints(actor->GetCreatureData()->m_currentHPVint()) : 0;
}

bool IsInvincible(const SceneActor* actor) {
  return actor && actor->attributeComponent && actor->attributeComponent->m_isInvincible();
}

bool IsUnder(const SceneActor* actor, EActorControllState control) {
  return actor && actor->attributeComponent && actor->attributeComponent->m_actorStateSnapshot.CheckInControll(control);
}

bool ArmourHolds(const SceneActor* attacker, const CDamageInfo& damage, const SceneActor* victim) {
  if (!victim || !victim->attributeComponent) return false;
  VInt level = damage.m_nSuperArmorLevel;
  if (attacker && attacker->attributeComponent) level += attacker->attributeComponent->m_superArmorBreakAdd();
  return level < victim->attributeComponent->m_totalSuperArmorDefense();
}

bool IsInState(const SceneActor* actor, int stateType) {
  const ActorState* state = actor ? actor->ActiveState() : nullptr;
  return state && state->GetStateType() == stateType;
}

Ptr<CCombo> CurrentCombo(const SceneActor* actor) {
  if (!IsInState(actor, ActorStateType::Skill)) return nullptr;
  return static_cast<const SkillState*>(actor->ActiveState())->CurrentCombo();
}

bool IsRiding(const BaseSceneActor* actor) {
  return actor && actor->viewComponent && actor->viewComponent->m_isOnMount();
}

bool IsDriving(const BaseSceneActor* actor) {
  return actor && actor->viewComponent && actor->viewComponent->m_isDriving;
}

bool WantsPopups(const SceneActor* actor) { return actor && actor->CheckNeedDamagePopup(); }

void AddBuff(SceneActor* carrier, int buffId, SceneActor* source) {
  if (!carrier || buffId < 1) return;
  carrier->HandleAddTargetBuff(
      ActorBuffAddEvent{.m_targetActor = carrier, .m_sourceActor = source, .m_buffId = buffId});
}

}  // namespace Fighter

}  // namespace brelm
