#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class Transform;
}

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
  DamagePopupInfo() = default;
  DamagePopupInfo(int damage, int64_t blockValueReduce, bool isCrit, bool isBlock, std::string tipStr, bool addBlood,
                  int shieldDamage, bool isBuff, int resId, DamagePopupType labelType, List<std::string> colours)
      : mDamage(damage),
        mBlockValueReduce(blockValueReduce),
        m_shieldDamage(shieldDamage),
        mIsCrit(isCrit),
        mIsBlock(isBlock),
        m_addBlood(addBlood),
        m_buffer(isBuff),
        m_tipStr(std::move(tipStr)),
        buffPopColor(std::move(colours)),
        damageLabelType(labelType),
        resId(resId) {}

  int mDamage = 0;
  /// What the guard and the shields have lost.
  int64_t mBlockValueReduce = 0;
  int m_shieldDamage = 0;
  bool mIsCrit = false, mIsBlock = false, m_isKnockOff = false;
  /// It heals; it comes from a buff.
  bool m_addBlood = false, m_buffer = false;
  int m_nAntiSkill = 0;
  /// 1 to 3 put words before the number.
  int m_prefix = 0;
  /// Shown in place of a number.
  std::string m_tipStr;
  /// For the texts of buffs: top, bottom and outline, in hexadecimal without "#".
  List<std::string> buffPopColor;
  /// Only `extraAtk` can be asked for; it becomes the kind that is shown.
  DamagePopupType damageLabelType = DamagePopupType::Normal;

  // ---- Filled in when it is shown

  /// 2 over the hero, else 1.
  int damageType = 0;
  /// The number of its label, and the label.
  int resId = 0;
  Ptr<Transform> mTrans;
  double mStartTime = 0;
};

}  // namespace brelm
