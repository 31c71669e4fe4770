#pragma once
#include "combat/skills/SkillTiming.h"

namespace brelm {

class CSkill;
class SceneActor;

/// One step of a combo as it is played: a row of the combo table with its own instance of the skill. It tells in which
/// of the skill's windows its actor is. Borrow it from AttackComboMgr.
class CCombo : public Object {
 public:
  /// Without such a row the combo has no skill, and cannot be played.
  CCombo(int skillID, int id, int comboIndex, int level, int cardID);
  /// The play is over.
  void Clear();

  /// Seconds since the play began, at the speed of the skill.
  VInt m_framePassTime() const;
  bool DuringTrueInputTime() const;
  bool IsPassInputTime() const;
  bool IsPassClearTime() const;
  /// Keys wait.
  bool DuringSkillHardTime() const;
  bool PassSkillHardTime() const;
  /// A key that has waited is played.
  bool DuringNoSkillHardTime() const;
  bool IsPassAllHardTime() const;
  bool IsInProtectTime() const;
  bool IsDuringParticalHitTime() const;
  bool IsAPMFightTime() const;
  /// The first window of vibration that holds the present, in milliseconds.
  bool CheckIsInVibrateTime(int& start, int& end, int& intensity) const;

  bool IsChargeSkill() const { return false; }
  bool IsCurChargeSkill() const { return false; }
  SkillInterruptType InterruptType() const;

  /// The row.
  int m_id = 0, m_comboIndex = 0;
  int m_skillID = 0, m_level = 0;
  /// The begin id: the slot of the card that it belongs to.
  int m_skillBeigin = 0;
  std::string m_triggerKey;
  /// The keys that must have come before.
  std::string m_strKeyChain;
  /// 1 hides the weapon during the play.
  int m_isHideWeapon = 0;
  bool m_disableDeathCamera = false;
  /// A card's adjustments are written into it: it serves that one actor and never goes back among the others.
  bool m_isAdjusted = false;
  Ptr<CSkill> m_skill;

  /// Who took it last.
  LifePtr<SceneActor> m_actor;
  /// When the play began: on the actor clock, and as a frame.
  VInt m_comboBeginTime;
  int m_initFrame = -1;
};

}  // namespace brelm
