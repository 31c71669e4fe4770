#pragma once
#include <map>

#include "core/systems/TCoreSystem.h"

namespace brelm {

class CCombo;
class CardActor;
class SkillAdjustData;

/// Writes a card's adjustments into its combos, once for each set of them that concerns a combo. Nothing is ever taken
/// back: with other adjustments the card gets another combo. Stacks and luck stay as they were at that one time.
class SkillAdjustorMgr : public TCoreSystem<SkillAdjustorMgr> {
 public:
  /// The actor's own combo in place of this fresh one. None when it needs none; none too when it has none yet, and then
  /// with `mayAdjust` the given one becomes it.
  Ptr<CCombo> GetAdjustedCombo(CardActor* actor, const Ptr<CCombo>& origCombo, bool mayAdjust = true);
  /// A bit for each adjustment that could concern the combo, and its skill; 0 when the card has none of them.
  static int64_t GetAdjustUID(SkillAdjustData& data, const CCombo& combo);
  void Clear() { m_playerAdjustComboDic.clear(); }

  void Init() override {}

 private:
  /// Types and ids.
  using Present = List<std::pair<int, int>>;
  struct Adjusted {
    /// Different sets can have the same bits.
    Present present;
    Ptr<CCombo> combo;
  };

  static int64_t GetAdjustUID(SkillAdjustData& data, const CCombo& combo, Present& present);
  static void Adjust(SkillAdjustData& data, CCombo& combo);

  /// By the actor's serial id and the number above.
  std::map<std::pair<int64_t, int64_t>, List<Adjusted>> m_playerAdjustComboDic;
};

}  // namespace brelm
