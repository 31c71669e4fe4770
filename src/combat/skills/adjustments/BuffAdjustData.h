/*
 * Holds the buffs that a row of adjustments brings, folds further stacks into them and writes the
 * outcome into the buff list of a skill or a damage. The Group methods change this object alone;
 * the DamageAdjust methods are const and change the target alone. Buffs meet by index and not by
 * id, so their order in the row and in the target decides which belongs to which.
 */
#pragma once
#include "combat/buffs/BuffAddData.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/ExSkillFormulaMgr.h"
#include "combat/skills/adjustments/SkillAdjustGroup.h"
#include "schema/tables/shared_records.h"

namespace brelm {

class CDamageInfo;

/// The buffs of a skill or of a damage, matched by their place. Durations are milliseconds where they replace or are
/// appended, but seconds where they are added: the tables are tuned to that.
template <class Target>
class BuffAdjustData {
  /// Only a skill's buffs can end with it, and its sums are of rounded values.
  static constexpr bool kOfSkill = std::is_same_v<Target, CSkill>;

 public:
  // A row without buffs has to be kept out, as replacing with it would empty the target's list.
  static bool IsCfgValid(const auto& row) { return !row.Buff.empty(); }

  BuffAdjustData(const auto& row, int formulaValue) {
    for (const Ptr<ResBuffAdd>& buff : row.Buff) {
      const VInt rate =
          ExSkillFormulaMgr::GetExSkillFormulaValue(buff->Probabilityformula, formulaValue, buff->Probability);
      const VInt duration = ExSkillFormulaMgr::GetExSkillFormulaValue(buff->Duringformula, formulaValue, buff->During);
      BuffAddData& data = m_buffList.emplace_back(buff->id, 0.0f, 0.0f, Thousandths(buff->Time), formulaValue,
                                                  kOfSkill && buff->BindSkill == 1);
      data.m_effectRate = RoundedValue(rate);
      data.m_duration = RoundedValue(duration);
      // The first stack is rounded for both targets, but a damage's summands keep the fraction. A
      // rate of 12.5 starts as 12; one more stack makes 24 for a skill and 24.5 for a damage.
      m_summands.add(kOfSkill ? Values{data.m_effectRate, data.m_duration} : Values{rate, duration});
    }
  }

  // Both sides must list the same buffs in the same order, since neither counts nor ids are
  // compared.
  void GroupAddAdjust(const BuffAdjustData& stack, int n) {
    for (int k = 0; k < m_buffList.count(); ++k) {
      m_buffList[k].m_effectRate += stack.m_summands[k].rate * n;
      m_buffList[k].m_duration += stack.m_summands[k].duration * n;
    }
  }
  void GroupMultiplyAdjust(const BuffAdjustData& stack, int n) {
    for (int k = 0; k < m_buffList.count(); ++k) {
      MultiplyByStacks(m_buffList[k].m_effectRate, stack.m_buffList[k].m_effectRate, n);
      MultiplyByStacks(m_buffList[k].m_duration, stack.m_buffList[k].m_duration, n);
    }
  }
  void GroupExtendAdjust(const BuffAdjustData& stack) { AppendAll(m_buffList, stack.m_buffList); }

  void AddDamageAdjust(Target& target) const {
    Combine(target, [](VInt& own, VInt given) { own += given; });
  }
  void MultiplyDamageAdjust(Target& target) const {
    Combine(target, [](VInt& own, VInt given) {
      if (given > VInt::zero) own *= kOfSkill ? given * Constants::VALUE_RATIO_VINT : PerMille(given);
    });
  }
  void ReplaceDamageAdjust(Target& target) const {
    target.m_buffList.clear();
    ExtendDamageAdjust(target);
  }
  void ExtendDamageAdjust(Target& target) const {
    // The buff is copied before scaling, so this object keeps its milliseconds and can be written
    // into another target. A duration of 1500 arrives as 1.5 seconds.
    for (BuffAddData buff : m_buffList) {
      buff.m_duration *= Constants::TIME_RATIO_VINT;
      target.m_buffList.add(buff);
    }
  }

 private:
  struct Values {
    VInt rate, duration;
  };

  void Combine(Target& target, void (*combine)(VInt& own, VInt given)) const {
    // Buffs beyond the shorter list are passed over, so adding and multiplying never append one.
    for (int k = 0; k < std::min(m_buffList.count(), target.m_buffList.count()); ++k) {
      combine(target.m_buffList[k].m_effectRate, m_buffList[k].m_effectRate);
      combine(target.m_buffList[k].m_duration, m_buffList[k].m_duration);
    }
  }

  List<BuffAddData> m_buffList;
  List<Values> m_summands;
};

using DisplayBuffAdjustData = BuffAdjustData<CSkill>;
using DamageBuffAdjustData = BuffAdjustData<CDamageInfo>;

}  // namespace brelm
