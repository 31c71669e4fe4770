/*
 * Lets a blow set off a follow-up, either a further cast or effects with their own attack entries.
 * TriggerEffect allows one trigger per attacker and key, filters the targets, drops the trigger
 * when they all guard, and otherwise runs the handler a frame later. The used keys are kept by the
 * actor's serial number, from InitActorInfo until UnInitActofInfo; HandleAttackDamage passes the
 * skill sequence as the key.
 */
#include "combat/damage/DamageTrigger.h"

#include <algorithm>
#include <optional>
#include <string_view>
#include <utility>

#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/data/MonsterTypeEnum.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/FilterType.h"
#include "combat/damage/formula/DamageCalculate.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/entries/CFx.h"
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"

namespace brelm {
namespace {

using TriggerTargets = List<LifePtr<SceneActor>>;

/// Effects that follow a blow are numbered from here, far from those of the skill.
constexpr int kFirstTriggeredFxIndex = 10000;
/// The places of effects that are not tied to an actor: these appear where the target stands.
constexpr int kFreeFxPositions[] = {0, 7};

void castComboKey(SceneActor& attacker, const DamageInfoTrigger& trigger, const TriggerTargets& targets,
                  const HurtInfo&) {
  List<int64_t> ids;
  for (const LifePtr<SceneActor>& target : targets) {
    // Targets may have gone in the frame between blow and cast; the cast goes on even if the list
    // ends up empty.
    if (target) ids.add(Fighter::SharedID(*target));
  }
  if (LockStep::IsOn()) {
    // Every client has seen the blow. The hero's controller would send the key round by the server, while the other
    // clients cast it now, and then once more.
    if (attacker.comboComponent && !attacker.isBuffState())
      attacker.comboComponent->PushComboByInputKey(trigger.m_strParam, false, true, box(std::move(ids)));
  } else if (attacker.m_ActorController) {
    attacker.m_ActorController->CastSkill(trigger.m_strParam, false, true, box(std::move(ids)));
  }
}

void spawnFxDamage(SceneActor& attacker, const DamageInfoTrigger&, const TriggerTargets& targets,
                   const HurtInfo& hurt) {
  const Ptr<CAttackedInfo::FXTriggerList> following = hurt.m_attackInfo->m_fxTriggerDataList;
  if (!following) return;
  const auto queue = [&attacker](const Ptr<BaseEffectInfo>& entry) {
    entry->m_SkillStartPlayTime = GameActorMgr::m_fActorTime();
    attacker.HandleQueueEffect(entry);
  };
  // Runs on across the targets, so two targets with three effects each take 10000 to 10005 and
  // share no number.
  int index = kFirstTriggeredFxIndex;
  for (const LifePtr<SceneActor>& target : targets) {
    if (!target) continue;
    for (const FXTriggerData& data : following->items) {
      // The list belongs to the attack entry and is read once per target, so index, origin and
      // start time are written to copies.
      const Ptr<CFx> fx = data.m_fx->Clone();
      fx->m_fxIndex = index++;
      if (std::ranges::count(kFreeFxPositions, fx->m_position) > 0) fx->m_origin = target->GetPosition();
      queue(fx);
      if (data.m_atkInfo) queue(data.m_atkInfo->Clone());
    }
  }
}

using TriggerHandler = void (*)(SceneActor&, const DamageInfoTrigger&, const TriggerTargets&, const HurtInfo&);

// A null result makes TriggerEffect return before it uses up the key.
TriggerHandler handlerOf(int type) {
  return type == DamageTriggerType::TriggerComboKey   ? &castComboKey
         : type == DamageTriggerType::TriggerFXDamage ? &spawnFxDamage
                                                      : nullptr;
}

bool isFilteredOut(int filter, SceneActor* attacker, SceneActor* candidate, const HurtInfo& hurt) {
  const auto leavesOut = [&](int bit, CreatuerShape shape) {
    return (filter & bit) && Fighter::ShapeOf(candidate) == static_cast<int>(shape);
  };
  // Each bit excludes one kind of target, and one match is enough; a filter of 0 keeps everybody.
  return ((filter & FilterType::PassNoHard) && candidate->isNotNeedHard()) ||
         ((filter & FilterType::PassSuperArmor) && Fighter::ArmourHolds(attacker, *hurt.m_damageInfo(), candidate)) ||
         leavesOut(FilterType::PassSmall, CreatuerShape::Small) ||
         leavesOut(FilterType::PassMiddle, CreatuerShape::Middle) ||
         leavesOut(FilterType::PassLarge, CreatuerShape::Large);
}

}  // namespace

void DamageTrigger::InitActorInfo(SceneActor* actor) {
  if (!m_skillSeqTri.add(actor->m_SerialID, {}))
    Log::error(concat("DamageTrriger.InitActorInfo already have key, m_SerialID : ", actor->m_SerialID));
}

void DamageTrigger::UnInitActofInfo(SceneActor* actor) { m_skillSeqTri.remove(actor->m_SerialID); }

bool DamageTrigger::CheckHasTri(int64_t serialID, int hashID) const {
  const OrderedSet<int>* fired = m_skillSeqTri.get(serialID);
  return fired && fired->contains(hashID);
}

void DamageTrigger::TriggerEffect(int hashID, const DamageInfoTrigger& trigger, SceneActor* attacker,
                                  const List<SceneActor*>& targets, const Ptr<HurtInfo>& hurt) {
  const TriggerHandler handler = handlerOf(trigger.m_type);
  // The key is added last, so an unknown type or a missing attacker does not use it up. Once added
  // it stays, even if the targets are then filtered out or guard.
  if (!handler || !attacker || !m_skillSeqTri[attacker->m_SerialID].add(hashID)) return;
  const List<SceneActor*> selected = GetTargetList(attacker, targets, trigger, *hurt);
  // The formula is asked only whether they guard; its draws count all the same.
  const bool allGuard = std::ranges::all_of(selected, [&](SceneActor* target) {
    // The search stops at the first target that does not guard, so the order of targets decides
    // how many draws are made. No result counts as not guarding.
    const std::optional<DamageResult> result = DamageCalculate::CalculateDamageForUpdate(*hurt, target);
    return result && result->isBlockSuc;
  });
  // Also true for an empty selection, so no handler is started without targets.
  if (allGuard) return;
  // The callback keeps the hurt and a copy of the trigger, but tests its pointers to actors again,
  // as they may be gone a frame later.
  TimerSys::Instance()->AddFrameEvtByLeftFrame(
      [handler, trigger, hurt, caster = LifePtr<SceneActor>(attacker),
       kept = TriggerTargets(selected.begin(), selected.end())](int) {
        if (caster) handler(*caster.get(), trigger, kept, *hurt);
      },
      1);
}

int DamageTrigger::GetFilterType(std::string_view text) {
  int filter = 0;
  for (const char digit : text) {
    // Digit n sets bit n - 1: "13" gives 1 + 4 = 5. Repeated digits change nothing and other
    // characters are skipped.
    if (digit >= '1' && digit <= '8') filter |= 1 << (digit - '1');
  }
  return filter;
}

List<SceneActor*> DamageTrigger::GetTargetList(SceneActor* attacker, const List<SceneActor*>& candidates,
                                               const DamageInfoTrigger& trigger, const HurtInfo& hurt) {
  const int filter = GetFilterType(trigger.m_targetType);
  List<SceneActor*> selected = candidates;
  selected.removeIf(
      [&](SceneActor* candidate) { return !candidate || isFilteredOut(filter, attacker, candidate, hurt); });
  // An empty selection must stay empty, since TriggerEffect relies on that to stop; a list of one
  // made from no candidates would get past it.
  if ((filter & FilterType::Single) && !selected.empty())
    return {GameActorMgr::GetBestQualifiedActor(attacker, selected, filter)};
  return selected;
}

}  // namespace brelm
