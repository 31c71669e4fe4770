#include "combat/buffs/effects/BuffChangingEffects.h"

#include <algorithm>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/states/ActorStateType.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "math/random/RandomMgr.h"
#include "schema/tables/buffs.h"
#include "schema/tables/skills.h"

namespace brelm {
namespace {

/// With the effect's formula value.
void passOnBuff(const BaseBuff& effect, SceneActor* target, SceneActor* source, int buffId, int extraStacks) {
  target->HandleAddTargetBuff(ActorBuffAddEvent{.m_targetActor = target,
                                                .m_sourceActor = source,
                                                .m_buffId = buffId,
                                                .m_buffStackCount = extraStacks,
                                                .m_nFormulaValue = effect.m_nValue});
}

}  // namespace

void BuffAddBuff::Execute() {
  // A value that rounds to 0 brings a buff without stacks: a trigger buff works with it.
  const int stacks = m_effectValue > VInt::zero ? m_effectValue.scalari() * m_needExecuteStackCount() : 1;
  passOnBuff(*this, m_targetCreature, m_sourceActor, m_effectTypeValue, stacks - 1);
}

void BuffClear::Execute() {
  const bool isForOwnSource = TypeParam(1) == 1;
  // None would stand for any.
  if (!m_component() || (isForOwnSource && !m_sourceActor)) return;
  SceneActor* source = isForOwnSource ? m_sourceActor.get() : nullptr;
  const int count = m_effectValue > VInt::zero ? m_effectValue.scalari() : ActorBuffComponent::kAllStacks;
  m_component()->RemoveBuffs(BuffSelector::TypeOrId(m_effectTypeValue), source, count);
}

void BuffRandom::Execute() {
  // Ids and weights by turns.
  const List<int> pool = NumbersOf(OwnBuff().Row().buffPool.str());
  float sum = 0, bound = 0;
  for (int i = 1; i < pool.count(); i += 2) sum += static_cast<float>(pool[i]);
  if (sum <= 0) return;
  const float draw = RandomMgr::Instance()->GetRandom(0.f, 1.f, true);
  for (int i = 1; i < pool.count(); i += 2) {
    bound += static_cast<float>(pool[i]) / sum;
    if (draw < bound) return Fighter::AddBuff(m_targetCreature, pool[i - 1]);
  }
}

void BuffStackCountChange::Execute() {
  constexpr VInt kRaiseToTwo = 2, kAsCounted = 3;
  if (m_effectTypeValue == 0 || !m_component()) return;
  const Ptr<Buff> buff = m_component()->GetCurBuffById(m_effectTypeValue);
  const BuffConditionBase* condition = m_effectValue == kAsCounted ? OwnBuff().m_buffCondition.get() : nullptr;
  if (!buff) {
    if (m_effectValue <= VInt::One || condition)
      passOnBuff(*this, m_targetCreature, m_sourceActor, m_effectTypeValue,
                 (condition ? condition->m_buffStackCount : m_effectValue.scalari()) - 1);
    return;
  }
  const int present = buff->m_buffStackCount();
  int wanted = condition ? condition->m_buffStackCount : m_effectValue == kRaiseToTwo ? std::max(present, 2) : present;
  if (buff->m_maxBuffStackCount > 0) wanted = std::min(wanted, buff->m_maxBuffStackCount);
  // Without a change its effects must not begin anew.
  if (wanted != present) buff->AddBuffStackCount(wanted - present);
  if (ValueAt(1) == VInt::One) buff->RefreshTime();
}

void BuffSkillCastAddBuff::Execute() {
  m_registed = true;
  LockStep::Log(m_targetCreature->m_uniqueID, " BuffSkillCastAddBuff start BuffID:", m_id());
}

void BuffSkillCastAddBuff::EndExecute() {
  LockStep::Log(m_targetCreature->m_uniqueID, "  BuffSkillCastAddBuff end BuffID:", m_id());
  m_registed = false;
}

void BuffSkillCastAddBuff::Release() {
  m_registed = false;
  BaseBuff::Release();
}

List<NestedBuff> BuffSkillCastAddBuff::NestedBuffs() const { return {{TypeParam(1), NestedBuff::kForACrowd}}; }

void BuffSkillCastAddBuff::OnTriggerEvent(const BuffTriggerEvent& event) {
  constexpr int kAnySkill = -1;
  if (!m_registed || !event.m_param1 || !event.Is(TypeParam(2) == 1 ? TriggerBuffType::Crit : TriggerBuffType::Hit))
    return;
  if (!m_targetCreature) return Log::error("-----------[m_targetCreature]=为空=报错-------------");
  if (!Fighter::IsInState(m_targetCreature, ActorStateType::Skill)) return;
  const Ptr<CCombo> combo = Fighter::CurrentCombo(m_targetCreature);
  if (m_effectTypeValue != kAnySkill && !(combo && combo->m_skill && combo->m_skill->m_skillPri == m_effectTypeValue))
    return;
  if (RandomMgr::Instance()->GetRandom(VInt::zero, VInt::One, true) < m_effectRadio)
    passOnBuff(*this, event.m_param1, m_targetCreature, TypeParam(1), ValueAt(1).scalari());
}

void BuffAddTime::Execute() {
  if (!m_component() || Row().effectType.count() < 2) return;
  if (IsForLaterBuffs()) {
    Attributes()->m_addBuffTime = Promise();
    return;
  }
  for (const Ptr<Buff>& buff : StandingBuffs()) {
    const VInt extra = m_component()->GetLastTimeByTime(ExtraTime(), buff->m_kangXingType);
    if (!buff->IsEndless()) buff->SetBuffRealLastTime(buff->m_buffRealLastTime() + extra);
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
      if (!effect->IsForever()) effect->m_duration += extra;
    }
  }
}

VInt BuffAddTime::ExtraTime() const {
  // A share is in millionths in the table.
  return IsRatio() ? GetEffectValueFromType(m_effectValue) : m_effectValue * Constants::VALUE_RATIO;
}

List<Ptr<Buff>> BuffAddTime::StandingBuffs() const {
  const BuffSelector chosen = BuffSelector::OfStanding(m_effectTypeValue);
  List<Ptr<Buff>> standing = m_component()->GetBuffs(chosen);
  // An id means the first of them.
  if (chosen.by == BuffSelector::By::Id && standing.count() > 1) standing.resize(1);
  return standing;
}

void BuffAddTime::EndExecute() {
  if (!IsForLaterBuffs() || !m_component()) return;
  // The carrier has room for one promise: that of the newest effect that still runs.
  Attributes()->m_addBuffTime = {};
  for (const Ptr<Buff>& buff : m_component()->BuffList()) {
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
      const auto other = as<BuffAddTime>(effect);
      if (other && other->IsForLaterBuffs() && other->m_executedStackCount > 0)
        Attributes()->m_addBuffTime = other->Promise();
    }
  }
}

}  // namespace brelm
