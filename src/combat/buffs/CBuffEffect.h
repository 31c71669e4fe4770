#pragma once
#include <string>

#include "Ground.h"
#include "engine/math/Color.h"
#include "math/VInt.h"

namespace brelm_resource {
struct ResBuffEffect;
}

namespace brelm {

/// A row of the effect table in seconds and fixed point, for who wants to look at an effect without giving its buff.
/// A running effect reads its row itself: its values depend on its carrier.
struct CBuffEffect {
  explicit CBuffEffect(const brelm_resource::ResBuffEffect& row);

  int m_ID;
  std::string m_describe;
  int m_effectKind;
  List<int> m_effectType;
  int m_effectChangeType, m_effectCondition;
  /// The first value as a whole number and as thousandths; all values as whole numbers.
  VInt m_effectValue, m_effectRadio;
  List<VInt> m_effectValueList;

  VInt m_intervalTime, m_delayTime, m_effectStartTime;
  /// The greatest number is for ever.
  VInt m_duration;
  int m_effectInterrelateBuffTime;

  // ---- What it shows
  VInt m_lightTime;
  std::string m_lightColor;
  int m_specialEffectType, m_matLevel;
  Color m_customMaterialColor;
  float m_customMaterialScale, m_customMaterialPower;

  // The two conversions that a running effect shares.
  static VInt DurationOf(const brelm_resource::ResBuffEffect& row);
  static Color MaterialColorOf(const brelm_resource::ResBuffEffect& row);
};

}  // namespace brelm
