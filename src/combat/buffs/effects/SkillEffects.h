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

/// Types: the skill; 1 to cast it beside what the carrier is doing. In place of a skill, -1 brings the super weapon for
/// the effect's time, -2 for good, -3 the normal one, and -4 fades the weapon out.
class BuffCastSkill : public BuffChangeSuperWeapon {
 protected:
  bool Hold() override;
};

/// Shortens the running cooldown of the key in `effecttext`. Value: milliseconds.
class BuffSkillCDReduce : public BaseBuff {
 protected:
  void Execute() override;
};

/// For cards: an adjustment for each stack. Type: 1 for one of `ResSkillDisplayAdjustList`, else of
/// `ResDamageAdjustList`. Value: its id.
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

/// Strikes look for it. Value: by which share their scope is wider.
class BuffAttackRange : public BaseBuff {};

class BuffWeaponFadeOut : public BaseBuff {
 protected:
  void Execute() override;
};

/// The scripts change the card's mount: they get the card, both types, `effectChangeType` and the value.
class BuffChangeRideAttribute : public BaseBuff {
 protected:
  void Execute() override;
};

/// How much the carrier's AI minds the source. Type: 1 to raise it to the top first. Value: the threat that is added.
class BuffChangeThreat : public BaseBuff {
 protected:
  void Execute() override;
};

/// A look of the screen, for every player who has the carrier on the field. `screentype` chooses the effect.
/// `screenValue` has, for grey, red, green and blue up to 255 and the strength; for the correction, red, green, blue
/// and the milliseconds there and back; for the blur, its strength and its distance.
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
