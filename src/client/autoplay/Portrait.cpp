/*
 * Writes down an actor's fighting state as named texts, and looks through the registry for actors
 * who no longer belong in its lists. portraitOf asks the components that the actor has, and one he
 * lacks adds no entries. Two portraits can be compared name by name; a name that is missing from
 * one of them is a difference too. findStrayActors checks each camp's lists and the bosses against
 * the registry's own look-up by id.
 */
#include "client/autoplay/Portrait.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/CreatureData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

class Portrait {
 public:
  template <class T>
  void add(const std::string& name, const T& value) {
    m_parts[name] = concat(value);
  }
  OrderedMap<std::string, std::string> m_parts;
};

void describeNumbers(Portrait& portrait, CreatureData& data) {
  using enum CreatureAttributeType;
  constexpr CreatureAttributeType kGauges[] = {
      CurrentHP, BlockValue, CurrentPaBodyValue, FeatureResCurrent, CurrentAbsoluteHP, CurrentPeerless, MoveSpeedAdd};
  // Goes by number, so the attribute types must run from 0 without gaps up to kAttributeCount.
  // Totals of zero are left out: if only type 5 has a total, say 12, this loop adds the single
  // entry attribute 5, and it is missing again once the total is back at zero.
  for (int type = 0; type < CreatureData::kAttributeCount; ++type) {
    if (std::ranges::find(kGauges, CreatureAttributeType{type}) != std::end(kGauges)) continue;
    if (const VInt total = data.GetTotal(CreatureAttributeType{type}); total != VInt::zero)
      portrait.add(concat("attribute ", type), total);
  }
  portrait.add("less stun", data.m_vnVertigoReduce());
  portrait.add("less disability", data.m_vnStrDisabilityReduce());
  portrait.add("less shock", data.m_vnElectricReduce());
}

void describeMarks(Portrait& portrait, const ActorAttributeComponent& marks) {
  // Starts at 1 and stops before C_Max, so neither 0 nor the end mark is asked for. Each control
  // gets an entry, whether it is in force or not.
  for (int control = 1; control < static_cast<int>(EActorControllState::C_Max); ++control)
    portrait.add(concat("control ", control), marks.m_actorStateSnapshot.CheckInControll(EActorControllState{control}));
  portrait.add("camp", static_cast<int>(marks.camp()));
  portrait.add("large super armour", marks.LargeSuperArmor());
  portrait.add("broken super armour", marks.m_superArmorBreak);
  portrait.add("super armour", marks.m_totalSuperArmorDefense());
  portrait.add("least health", marks.minHp);
  portrait.add("ignores damage", marks.IgnoreDamage);
  portrait.add("ignores staggers", marks.IngoreHard);
  portrait.add("near death", marks.m_isNearDeath);
  portrait.add("wild", marks.m_isWild);
  portrait.add("chaotic", marks.m_isChaos);
  portrait.add("in Peerless", marks.IsInPeerless);
  portrait.add("in a combined skill", marks.IsInCombineSkill);
  portrait.add("in a called skill", marks.IsCallCardSkill);
  portrait.add("in a rider's skill", marks.m_isInHorseSkill);
  portrait.add("anti-skill stance", marks.m_isAntiSkill());
  portrait.add("moves in guard", marks.m_isInBlockMove);
  // Only the lengths of the lists are noted, so an entry left behind shows, but not which one it
  // is.
  portrait.add("bonuses to damage", marks.m_buffDamageAddList.count());
  portrait.add("buffs for victims", marks.m_addBuffToAttackEnemy.count());
  portrait.add("longer buffs", marks.m_addBuffTime.m_time);
  portrait.add("conditional attributes", marks.m_conditionalAttribs->ItemList().count());
}

void describeSkills(Portrait& portrait, ActorFightLogicComponent& skills) {
  portrait.add("skill's slowness", skills.SkillSlowRate());
  portrait.add("skill stands still", skills.PauseAnimation());
  // True while there are entries; their number is not told.
  portrait.add("skill's entries", !skills.skillEffectHandle().IsEmpty());
}

void describeModel(Portrait& portrait, ActorDisplayComponent& looks) {
  portrait.add("layer", looks.layer());
  // Nobody draws whom the player does not look at.
  if (looks.rendererLayer() != ActorDisplayComponent::GetHideLayer())
    portrait.add("drawn layer", looks.rendererLayer());
  // The model's transform and its animator may be absent, and then their entries are too.
  if (looks.m_mainModelTransform) portrait.add("scale", looks.m_mainModelTransform->localScale().x);
  if (const auto& animator = looks.m_animationComponent->m_animator())
    portrait.add("animator's speed", animator->speed);
}

}  // namespace

OrderedMap<std::string, std::string> portraitOf(SceneActor& actor) {
  Portrait portrait;
  if (actor.GetCreatureData()) describeNumbers(portrait, *actor.GetCreatureData());
  if (actor.attributeComponent) describeMarks(portrait, *actor.attributeComponent);
  if (actor.fightLogicComponent) describeSkills(portrait, *actor.fightLogicComponent);
  // Out of view the model's entries are missing altogether, so portraits match only if both were
  // taken in view or both out of it.
  if (actor.viewComponent && actor.m_isInView() && actor.ActorIsInViewList())
    describeModel(portrait, *actor.viewComponent);
  if (actor.buffComponent) portrait.add("adjustments by buffs", actor.buffComponent->InEffectAdjustBuffList().count());
  if (const auto& reins = actor.m_ActorController) {
    portrait.add("height", reins->height());
    portrait.add("logic height", reins->m_HeightLogic);
    portrait.add("is deaf", reins->m_disableInput);
  }
  return portrait.m_parts;
}

std::string findStrayActors() {
  const GameActorMgr& registry = *GameActorMgr::Instance();
  std::string strays;
  const auto look = [&](const char* where, const List<SceneActor*>& actors, bool areAlive) {
    for (const SceneActor* actor : actors) {
      // The pointer is compared and not only the id: if the registry knows another actor by this
      // number, the one in the list still counts as gone.
      const bool isThere = registry.GetActorByID(actor->m_SerialID) == actor;
      // The dead are strays only where areAlive asks for the living. A dead actor 17 among the
      // targets adds "dead 17 among the targets of a camp; ", and whoever is a stray in several
      // lists is named for each.
      if (isThere && !(areAlive && actor->StateType == ActorStateType::Dead)) continue;
      strays += concat(isThere ? "dead " : "gone ", actor->m_SerialID, " among the ", where, "; ");
    }
  };
  for (int camp = 0; camp < static_cast<int>(CampType::Num); ++camp) {
    look("members of a camp", registry.GetFriends(CampType{camp}), false);
    look("targets of a camp", registry.GetEnemys(CampType{camp}), true);
  }
  look("bosses", registry.GetCurrentBossList(), false);
  return strays;
}

}  // namespace brelm
