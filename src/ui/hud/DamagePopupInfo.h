#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

enum class DamagePopupType {
  Normal = 0,
  Shield = 1,
  Crit = 2,
  BuffTip = 3,
  Add = 4,
  Block = 5,
  Buff = 6,
  KnockOff = 7,
  Prefix = 8,
  extraAtk = 9,
  Max = 10,
};

/// Asks for a number or a word over an actor; it comes with `UI_Msg_UpdateDamagePopup`.
class DamagePopupInfo : public Object {
 public:
  int mDamage = 0;
  /// What the guard and the shields have lost.
  int64_t mBlockValueReduce = 0;
  int m_shieldDamage = 0;
  bool mIsCrit = false, mIsBlock = false, m_isKnockOff = false;
  /// It heals; it comes from a buff.
  bool m_addBlood = false, m_buffer = false;
  int m_nAntiSkill = 0, damageType = 0, resId = 0, m_prefix = 0;
  float mStartTime = 0;
  DamagePopupType damageLabelType = DamagePopupType::Normal;
  std::string m_tipStr;
  List<std::string> buffPopColor;
};

}  // namespace brelm
