#pragma once
#include "Ground.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/HoldingEffects.h"

namespace brelm {

class SkillAdjustData;

// Effects on the carrier's skills, weapon, mount and wits, and on the screen.

/// The carrier fights with his super weapon.
class BuffChangeSuperWeapon : public HoldingEffect {
 protected:
  bool Hold() override;
  void LetGo() override;
};

/// Casts a skill. Negative numbers switch the weapon instead, for good or as the super weapon's own effect does, or
/// fade it.
class BuffCastSkill : public BuffChangeSuperWeapon {
 protected:
  bool Hold() override;
};

/// Shortens the cooldown that runs.
class BuffSkillCDReduce : public BaseBuff {
 protected:
  void Execute() override;
};

/// For cards: an adjustment of skills for each stack.
class BuffSkillAdjust : public BaseBuff {
 public:
  List<NestedBuff> NestedBuffs() const override;
  void Release() override;

 protected:
  void Execute() override;
  void LoseStacks() override;
  void EndExecute() override;

 private:
  Ptr<SkillAdjustData> Adjustments() const;

  int m_appliedCount = 0;
};

/// Strikes look for it, and widen their scope by its ratio.
class BuffAttackRange : public BaseBuff {};

class BuffWeaponFadeOut : public BaseBuff {
 protected:
  void Execute() override;
};

/// The scripts change the card's mount.
class BuffChangeRideAttribute : public BaseBuff {
 protected:
  void Execute() override;
};

/// How much the carrier's AI minds the source.
class BuffChangeThreat : public BaseBuff {
 protected:
  void Execute() override;
};

/// A look of the screen, for every player who has the carrier on the field.
class BuffScreenEffect : public BaseBuff {
 public:
  enum class ScreenEffectType { GrayEffect = 1, CorrectEffect = 2, CameraRadialBlur = 3 };

 protected:
  void Execute() override;

 private:
  void Show(bool isOn) const;
  void ShowGray(bool isOn) const;
  void ShowCorrection(bool isOn) const;
  void ShowBlur(bool isOn) const;
  float Part(int index, float whole = 1000) const;
};

}  // namespace brelm
