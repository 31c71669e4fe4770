#pragma once
#include <compare>
#include <map>

#include "core/systems/TSingleton.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCombo;
}  // namespace brelm_resource

namespace brelm {

class CCombo;
class SceneActor;

/// Lends out combos, which are costly to build. Whoever takes one gives it back with `Store`.
class AttackComboMgr : public TSingleton<AttackComboMgr> {
 public:
  /// A card with adjustments gets its own adjusted combo. The AI may have a longer input window than players.
  ///
  /// Adjusting draws chances, which on lockstep maps all players must do at the same moment: who asks outside of the
  /// common logic says `mayAdjust` false, and gets an adjusted combo only if it is there already.
  Ptr<CCombo> GetComobo(SceneActor* actor, int skillID, int id, int comboIndex, int level, int cardID, bool fromAI,
                        bool mayAdjust = true);
  /// None does nothing. An adjusted combo that its actor is playing is left alone.
  void Store(const Ptr<CCombo>& combo);
  /// Builds a combo ahead of its first use, unless one is waiting and no other is asked for.
  void PrepareCCombo(SceneActor* actor, const Ptr<ResCombo>& row, int skillID, int level, int cardID, bool forceAdd);
  /// How many wait to be taken.
  int FreeCount() const;

  /// Drops the combos and what cards have changed in skills.
  void Clear();
  /// For developers: reads the tables of skills anew, and rebuilds the skill sets of all actors.
  void ReloadSkillTables();

 private:
  struct AttComboID {
    int m_skillId, m_id, m_comboIndex, m_level;
    /// Damage is corrected by card, so two cards with the same weapons must not share a combo.
    int m_cardID;
    auto operator<=>(const AttComboID&) const = default;
  };
  std::map<AttComboID, List<Ptr<CCombo>>> m_comboDic;
};

}  // namespace brelm
