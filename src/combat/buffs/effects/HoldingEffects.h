#pragma once
#include <optional>

#include "Ground.h"
#include "actors/components/EActorControllState.h"
#include "combat/buffs/SharedHolds.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "math/VInt.h"

namespace brelm {

class SceneActor;

/// An effect that holds something on its carrier. Every execution takes another hold; a lost stack lets go of one, and
/// the end of them all.
class HoldingEffect : public BaseBuff {
 public:
  void InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) override;

 protected:
  void Execute() override { m_holdCount += Hold(); }
  void LoseStacks() override;
  void EndExecute() override;
  /// Tells whether it has got one.
  virtual bool Hold() = 0;
  virtual void LetGo() = 0;

  /// See SharedHolds.
  bool TakeShared(HeldValue value, VInt present = VInt::zero) const;
  std::optional<VInt> LetGoShared(HeldValue value) const;
  /// Under the id of the effect's row.
  void SetControl(EActorControllState control, bool isHeld) const;

 private:
  int m_holdCount = 0;
};

/// The carrier's state machine decides whether it takes hold; one that does not shows nothing. Value: the strength,
/// which the carrier's super armour must not exceed.
class BuffDizziness : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override { SetControl(Control(), false); }
  virtual EActorControllState Control() const { return EActorControllState::C_Dizziness; }
};

/// Heeds no super armour.
class BuffFrozen : public BuffDizziness {
 protected:
  EActorControllState Control() const override { return EActorControllState::C_Frozen; }
};

/// The slow.
class BuffFreezing : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Type: the priority of the skills that cannot be cast.
class BuffSilence : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// The player's stick is mirrored.
class BuffChaos : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Every hit counts three times in the chain.
class BuffWild : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

class BuffInvincible : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override { SetControl(EActorControllState::C_Invincible, false); }
};

/// Removes buffs and keeps them away. Type: up to 9 those of a kind, up to 999 of a type, else of an id.
class BuffImmune : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

class BuffSuperArmor : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// No super armour counts.
class BuffDefenseBreak : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// The last point of health cannot be taken.
class BuffNearDeath : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Value: by how much the carrier grows, 200 for a fifth.
class BuffZoom : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Whoever hits the carrier may get a buff. Type: the buff. Value: the chance.
class BuffAddBuffByAttacked : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Shortens the later cooldowns of the key in `effecttext`. Value: the share, or milliseconds.
class BuffCoolingReduction : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override { Change(m_effectValue); }

 private:
  void Change(VInt amount) const;
};

}  // namespace brelm
