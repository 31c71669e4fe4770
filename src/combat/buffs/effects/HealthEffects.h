#pragma once
#include <optional>

#include "Ground.h"
#include "combat/buffs/effects/AttributeEffects.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "math/VInt.h"

namespace brelm {

class BuffDamageAdd;
struct ActorShieldBrokenEvent;

/// Takes health, past guard and shields. With the buff's interval it is damage over time.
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

class BuffHealing : public SourcedEffect {
 protected:
  void Execute() override;

 private:
  VInt HealingValue() const;
};

/// The carrier takes more from BuffHurtAttack.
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

/// The source strikes the carrier with a damage row.
class BuffDamageAndHard : public BaseBuff {
 protected:
  void Execute() override;
};

/// Everybody within the buff's radius staggers, the carrier too. Nobody is hurt.
class BuffExplode : public BaseBuff {
 protected:
  void Execute() override;
};

/// A shield for each execution. When the last one breaks the buff ends; that and running out each bring a buff.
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

class BuffActorRelive : public BaseBuff {
 protected:
  void Execute() override;
};

}  // namespace brelm
