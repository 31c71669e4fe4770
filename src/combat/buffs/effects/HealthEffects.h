#pragma once
#include <optional>

#include "Ground.h"
#include "combat/buffs/effects/AttributeEffects.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "math/VInt.h"

namespace brelm {

class BuffDamageAdd;
struct ActorShieldBrokenEvent;

/// Takes health, past guard and shields. With the `interval` of its buff it is damage over time.
///
/// Types: what the hurt is a share of (1 to 3 the source's attack, health or defence, 4 the carrier's health, 5 an
/// attribute of the source, else the carrier's attack); 1 if defence lowers it; for 5 the current value (0) or the
/// whole (1), and the attribute; the sign before the number that rises. Values: the share; for 4 also the most, as a
/// share of the source's attack. A row for 5 needs three values, of which only the first counts.
class BuffHurtAttack : public SourcedEffect {
 protected:
  void Execute() override;

 private:
  /// For one stack; none for a row that deals nothing.
  std::optional<VInt> BaseHurt() const;
  VInt GetBuffDamageAdd(VInt hurt) const;
  void ShowHurt(int64_t hurt, bool isAtMinimum) const;
  void RecordHurt(int64_t trueDamage) const;
};

/// Types: 0 for a share of an attribute of the source, with the current value (0) or the whole (1), and the attribute;
/// else for a share of the carrier's health. Values: the share; for health also the most, as a share of the source's
/// attack, without which nothing is healed.
class BuffHealing : public SourcedEffect {
 protected:
  void Execute() override;

 private:
  VInt HealingValue() const;
};

/// The carrier takes more from BuffHurtAttack. Types: from which buffs (0 all, up to 999 those of a type, else of an
/// id); 1 for those of the own source only. Value: a share of the hurt, or so much.
class BuffAddDamageByBuffAttack : public BaseBuff {
 public:
  void Release() override;

 protected:
  void Execute() override;
  void LoseStacks() override { Execute(); }
  void EndExecute() override;

 private:
  List<Ptr<BuffDamageAdd>> m_buffDamageAdds;
};

/// The source strikes the carrier. Type: the row of `ResDamageList`.
class BuffDamageAndHard : public BaseBuff {
 protected:
  void Execute() override;
};

/// Everybody within the radius, the first number of the buff's `area`, staggers, the carrier too. Nobody is hurt.
class BuffExplode : public BaseBuff {
 protected:
  void Execute() override;
};

/// A shield for each execution. When the last one breaks the buff ends; that and running out each bring a buff. Types:
/// the attribute of which it has a share; 1 for its current value; the buff when it breaks, and the one when it runs
/// out. Values: the share or the amount, and the super armour that it gives.
class BuffChangeShield : public BaseBuff {
 public:
  void OnShieldBroken(const ActorShieldBrokenEvent& event) override;
  void Release() override;

 protected:
  void Execute() override;
  void LoseStacks() override;
  void EndExecute() override;

 private:
  std::optional<VInt> Amount() const;

  List<int> m_shieldIDs;
  bool m_broken = false;
};

/// The fallen carrier gets up. Value: the share of its health.
class BuffActorRelive : public BaseBuff {
 protected:
  void Execute() override;
};

}  // namespace brelm
