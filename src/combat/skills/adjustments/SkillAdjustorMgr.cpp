/*
 * Finds the combo that already carries an actor's adjustments, or makes the given one into it.
 * GetAdjustedCombo collects the adjustments that the card has for this combo, looks for a stored
 * combo with the same set and step, and otherwise lets Adjust change the given one in place and
 * stores it. The set has to be read before Adjust runs, because Adjust may add attacks, and their
 * ids would alter the key.
 */
#include "combat/skills/adjustments/SkillAdjustorMgr.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/kinds/CardActor.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "combat/skills/adjustments/SkillAdjustor.h"
#include "combat/skills/combos/CCombo.h"

namespace brelm {

namespace {

void SetupAdjustor(auto& adjustor, int adjustType, const SkillAdjustData& data, const List<int>& ids) {
  // An id that is listed twice is offered to its group twice.
  for (const int id : ids) {
    if (int stacks = 0, value = 0; id != 0 && data.GetAdjustData(adjustType, id, stacks, value))
      adjustor.AddSkillAdjust(id, stacks, value);
  }
}

template <class Adjustor, class Target>
void adjustWith(const SkillAdjustData& data, int adjustType, const List<int>* ids, Target& target) {
  if (!ids) return;
  Adjustor adjustor;
  SetupAdjustor(adjustor, adjustType, data, *ids);
  if (adjustor.CanAdjust()) adjustor.ApplySkillAdjust(target);
}

}  // namespace

Ptr<CCombo> SkillAdjustorMgr::GetAdjustedCombo(CardActor* actor, const Ptr<CCombo>& origCombo, bool mayAdjust) {
  const Ptr<SkillAdjustData> data =
      actor && actor->attributeComponent ? actor->attributeComponent->m_skillAdjustData() : nullptr;
  if (!data || data->IsEmpty() || !origCombo->m_skill) return nullptr;
  Present present;
  const int64_t key = GetAdjustUID(*data, *origCombo, present);
  // The set is asked and not the key: with more than 64 ids the early bits are shifted out, and
  // the key may be 0 though the card has some.
  if (present.empty()) return nullptr;

  // One skill may stand in several steps of a combo, each with its own key and chain.
  const auto stepOf = [](const CCombo& combo) {
    return std::tuple(combo.m_id, combo.m_comboIndex, combo.m_level, combo.m_skill->m_cardID);
  };
  List<Adjusted>& known = m_playerAdjustComboDic[{actor->m_SerialID, key}];
  for (const Adjusted& one : known) {
    if (one.present == present && stepOf(*one.combo) == stepOf(*origCombo)) return one.combo;
  }
  if (!mayAdjust) return nullptr;
  // Works on `origCombo` itself, so the caller that gets null goes on with a combo that is now
  // adjusted.
  Adjust(*data, *origCombo);
  known.add({std::move(present), origCombo});
  return nullptr;
}

void SkillAdjustorMgr::Adjust(SkillAdjustData& data, CCombo& combo) {
  adjustWith<SkillDisplayAdjustor>(data, SkillAdjustType::SkillDisplay,
                                   data.GetNeedCheckDisplayAdjustIDList(combo.m_skillID), *combo.m_skill);
  // Attacks that have just been added too.
  for (const Ptr<CAttackedInfo>& attack : combo.m_skill->m_attckedInfoList) {
    CDamageInfo& damage = *attack->m_attInfo;
    adjustWith<SkillDamageAdjustor>(data, SkillAdjustType::SkillDamage,
                                    data.GetNeedCheckDamageAdjustIDList(damage.m_damageID), damage);
  }
  // Set even if no row got in, by luck or by the rules of its group.
  combo.m_isAdjusted = true;
}

int64_t SkillAdjustorMgr::GetAdjustUID(SkillAdjustData& data, const CCombo& combo) {
  Present present;
  return GetAdjustUID(data, combo, present);
}

// Each id shifts the bits by one place and adds 1 if the card has it. Display ids 5 and 8 with
// only 8 present give 1, one damage id that is present makes it 3, and skill 1001 turns this into
// 30001001. The sum is unsigned, so a long list wraps around instead of overflowing.
int64_t SkillAdjustorMgr::GetAdjustUID(SkillAdjustData& data, const CCombo& combo, Present& present) {
  uint64_t bits = 0;
  const auto note = [&](int type, const List<int>& ids) {
    for (const int id : ids) {
      const bool isPresent = data.ConstainsAdjustData(type, id);
      bits = bits * 2 + isPresent;
      if (isPresent) present.add({type, id});
    }
  };
  if (const List<int>* ids = data.GetNeedCheckDisplayAdjustIDList(combo.m_skillID))
    note(SkillAdjustType::SkillDisplay, *ids);
  for (const Ptr<CAttackedInfo>& attack : combo.m_skill->m_attckedInfoList) {
    const List<int>* ids = data.GetNeedCheckDamageAdjustIDList(attack->m_attInfo->m_damageID);
    if (!ids) continue;
    // An attack with an empty list takes a place too: 3 becomes 6.
    if (ids->empty()) bits *= 2;
    note(SkillAdjustType::SkillDamage, *ids);
  }
  return bits == 0 ? 0 : static_cast<int64_t>(bits * 10'000'000 + static_cast<uint64_t>(combo.m_skillID));
}

}  // namespace brelm
