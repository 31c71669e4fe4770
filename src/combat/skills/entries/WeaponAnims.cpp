/*
 * Gives a weapon its own animation for a cast: the entries are queued under the cast's sequence
 * number, and both the start and a forced stop go through one helper that reaches the weapon by
 * way of the view.
 */
#include "combat/skills/entries/WeaponAnims.h"

#include "actors/SceneActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"

namespace brelm {

namespace {

// Without a view component nothing happens, so callers need not check for one.
void playOnWeapon(ActorFightLogicComponent& fightLogic, const std::string& state, float speed, bool isRepeated) {
  if (const Ptr<ActorDisplayComponent>& view = fightLogic.GetOwner()->viewComponent)
    view->m_animationComponent->PlayWeaponAnimtion(state, speed, isRepeated);
}

}  // namespace

void SkillWeaponAnimHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  QueueCopies(skill.m_skillWeaponAnim, EffectType::SkillWeaponAnimEffect, skillSeq, fightLogic);
}

void SkillWeaponAnimHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const auto& anim = static_cast<SkillWeaponAnim&>(info);
  playOnWeapon(fightLogic, anim.m_animName, fightLogic.GetPlaySpeed().scalar(), anim.m_isChargeSkill);
}

// A window that runs out by itself leaves the weapon alone.
void SkillWeaponAnimHandle::EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo&, bool isForceStop) {
  if (isForceStop) playOnWeapon(fightLogic, "", 1, false);
}

}  // namespace brelm
